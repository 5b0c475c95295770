/*
 * Draws one large quad with a picture that is read from a PNG at the first draw. Draw loads the
 * texture if it is missing, then lets PictureFor choose between the whole picture and, with a
 * software driver, a copy at the size on the screen. All backdrops share the memory of which one
 * loaded last, so loading one can take the picture from another that is hidden; that one reads it
 * again when next drawn.
 */
#include "engine/draw/PaintedBackdrop.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/GraphicsDriver.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Texture.hpp"
#include "engine/draw/WorldPicture.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(PaintedBackdrop, Renderer, picture, size)

constexpr float REACH = 1.5f;   // from its middle, in sizes of the picture
constexpr float FITS = 0.01f;   // share by which the size on the screen may differ from the fitted picture's

Bounds PaintedBackdrop::WorldBounds() const {
    // Has to match the quad in Draw: a size of 10 reaches 15 to each side of the middle.
    return TransformBounds(transform->Matrix(), {Vec3(0), Vec3(size * REACH, 0)});
}

void PaintedBackdrop::Draw(DrawList& list, const DrawOrder& order, const Camera& camera) {
    if (!texture) Load();
    Vertex* vertex = list.AddQuads(order, Style(&PictureFor(camera)), 1).data();
    for (const Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, 1), Vec2(1, -1)}) {
        // At 1.5 the uvs run from -1 to 2, with the picture itself between 0 and 1. v grows
        // downwards, hence the minus for y below.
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
    // Only a backdrop that is no longer active loses its picture; two that are shown together both
    // keep theirs.
    if (loadedLast && !loadedLast->IsActiveAndEnabled()) {
        loadedLast->texture = nullptr;
        loadedLast->fitted = nullptr;
    }
    loadedLast = Ref(this);

    const std::string path = Files::ResourceFolder() + '/' + picture + ".png";
    Bytes file = Files::Exists(path) ? Files::ReadBytes(path) : Bytes();
    // The texture needs its size before the pixels are decoded. A missing file or one without a
    // readable size gives 1 x 1.
    const auto [width, height] = Image::SizeOfPng(file).value_or(std::pair(1, 1));
    texture = Ptr<Texture>::Make(width, height,
                                 Prepared<Texture::Sizes>([file = std::move(file), path, width, height] {
                                     Texture::Sizes sizes(1);
                                     sizes[0] = Image::DecodeOrEmpty(file, path, width, height);
                                     return sizes;
                                 }));
}

// A software driver reads pixel for pixel in half the time. A camera that zooms gets the whole picture until it rests.
const Texture& PaintedBackdrop::PictureFor(const Camera& camera) {
    if (!GraphicsDriver::isSoftware) return *texture;
    const auto onScreen = [&](Vec2 at) {
        return Vec2(camera.WorldToScreen(Vec3(transform->Matrix() * Vec4(at, 0, 1))));
    };
    // Two opposite corners give the size, whichever way round they land on the screen. Whole
    // pixels keep tiny differences from counting as a zoom.
    const Vec2 pixels =
        glm::round(glm::abs(onScreen(size / 2.0f) - onScreen(-size / 2.0f)) * WorldPicture::Share());
    // Stores the new size and compares it with that of the call before, so it takes two equal
    // sizes in a row to rest.
    const bool rests = std::exchange(lastPixels, pixels) == pixels;
    // Comes before the test for rest, so a small change keeps the copy: for 1000 pixels, widths
    // between 990 and 1010 still fit.
    if (fitted && std::abs(float(fitted->Width()) - pixels.x) < FITS * pixels.x) return *fitted->texture;
    // A target needs at least one pixel each way, and a copy larger than the picture would show
    // nothing more.
    const bool isSmaller = pixels.x >= 1 && pixels.y >= 1 && pixels.x <= float(texture->Width()) &&
                           pixels.y <= float(texture->Height());
    if (!rests || !isSmaller) return *texture;

    fitted = std::make_shared<RenderTarget>(int(pixels.x), int(pixels.y));
    DrawFilter(*fitted, *texture, nullptr);
    glBindTexture(GL_TEXTURE_2D, fitted->texture->Id());
    // The copy has about one texel for each pixel, so nothing needs to be blended between
    // neighbours.
    for (GLenum way : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, way, GL_NEAREST);
    return *fitted->texture;
}
