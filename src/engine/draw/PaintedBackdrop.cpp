#include "engine/draw/PaintedBackdrop.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(PaintedBackdrop, Renderer, picture, size)

constexpr float REACH = 1.5f;   // from its middle, in sizes of the picture

Bounds PaintedBackdrop::WorldBounds() const {
    return TransformBounds(transform->Matrix(), {Vec3(0), Vec3(size * REACH, 0)});
}

void PaintedBackdrop::Draw(DrawList& list, const DrawOrder& order, const Camera&) {
    if (!texture) Load();
    Vertex* vertex = list.AddQuads(order, Style(texture.get()), 1).data();
    for (const Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)}) {
        const Vec2 at = corner * REACH;
        const Vec3 place(transform->Matrix() * Vec4(at * size, 0, 1));
        *vertex++ = {place, {0.5f + at.x, 0.5f - at.y}, PackColor(Color()), {0, 0}};
    }
}

const Material& PaintedBackdrop::StandardMaterial() const {
    static const Material& opaque = *[] {
        auto* material = new Material;
        material->SetKeyword("_OPAQUE", true);
        return material;
    }();
    return opaque;
}

// Without smaller copies: it is never shown much smaller than it is, and reading them costs as much again.
void PaintedBackdrop::Load() {
    static Ref<PaintedBackdrop> loadedLast;
    if (loadedLast && !loadedLast->IsActiveAndEnabled()) loadedLast->texture = nullptr;
    loadedLast = Ref(this);

    const std::string path = Files::ResourceFolder() + '/' + picture + ".png";
    Bytes file = Files::Exists(path) ? Files::ReadBytes(path) : Bytes();
    const auto pixels = Image::SizeOfPng(file);
    if (!pixels) Log::Error(picture + ": there is no such picture, the backdrop stays black");
    const auto [width, height] = pixels.value_or(std::pair(1, 1));
    texture =
        Ptr<Texture>::Make(width, height, Prepared<Texture::Sizes>([file = std::move(file), width, height] {
                               Texture::Sizes sizes(1);
                               sizes[0] = Image::Decode(file);
                               if (!sizes[0]) sizes[0] = Image(width, height);
                               return sizes;
                           }));
}
