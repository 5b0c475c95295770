/*
 * Reads atlas descriptions from JSON and finds sprites in them by name. AtlasReader turns pixel
 * positions into shares of the picture and sizes into screen units. The texture is loaded when
 * Picture is first called, while CutOut decodes the image file itself. Holding searches the
 * packaged atlases for a name, and AtlasLookup remembers the result to spare that search in each
 * frame.
 */
#include "engine/draw/Atlas.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Texture.hpp"
#include <filesystem>
#include <rapidjson/document.h>

KV_RECORD(Insets, void, left, bottom, right, top)
KV_RECORD(Atlas, Asset)

using JsonValue = rapidjson::Value;

static float Number(const JsonValue& object, const char* key, float standard = 0) {
    const auto found = object.FindMember(key);
    return found != object.MemberEnd() && found->value.IsNumber() ? found->value.GetFloat() : standard;
}

static Insets FourNumbers(const JsonValue& object, const char* key, float scale) {
    const auto found = object.FindMember(key);
    // All four sides are zero unless the array has exactly four entries, in the order left,
    // bottom, right, top.
    if (found == object.MemberEnd() || !found->value.IsArray() || found->value.Size() != 4) return {};
    const auto side = [&](rapidjson::SizeType i) {
        return found->value[i].IsNumber() ? found->value[i].GetFloat() / scale : 0;
    };
    return {side(0), side(1), side(2), side(3)};
}

struct AtlasReader {
    static Ptr<Atlas> Read(const Bytes& file, const std::string& path) {
        rapidjson::Document json;
        json.Parse(reinterpret_cast<const char*>(file.data()), file.size());
        // Text that cannot be parsed leaves no object behind, so it ends here too.
        if (!json.IsObject() || !json.HasMember("sprites") || !json["sprites"].IsObject()) return nullptr;
        // At least 1, as the positions are divided by them; the scale below has a lower limit for
        // the same reason.
        const float width = std::max(1.0f, Number(json, "width")),
                    height = std::max(1.0f, Number(json, "height"));
        const float scale = std::max(0.01f, Number(json, "scale", 1));

        auto atlas = Ptr<Atlas>::Make();
        atlas->picturePath = path;
        for (const auto& [name, s] : json["sprites"].GetObject()) {
            if (!s.IsObject()) continue;
            // In a picture 1024 wide with scale 2, x = 256 and w = 128 give a uv from 0.25 with
            // width 0.125, and a drawn width of 64.
            const float w = Number(s, "w"), h = Number(s, "h");
            atlas->sprites[name.GetString()] = {
                {Number(s, "x") / width, Number(s, "y") / height, w / width, h / height},
                Vec2(w, h) / scale,
                FourNumbers(s, "border", scale),
                FourNumbers(s, "padding", scale),
                s.HasMember("hollow")};
        }
        return atlas;
    }
};

static const AssetLoader<Atlas> loader({".atlas"}, AtlasReader::Read);

const AtlasSprite* Atlas::Find(std::string_view name) const {
    const auto found = sprites.find(name);
    return found == sprites.end() ? nullptr : &found->second;
}

const Texture& Atlas::Picture() const {
    // A texture that failed to load is tried again at the next call, with white in its place.
    if (!texture) {
        texture = Assets::Load<Texture>(picturePath);
        if (texture) texture->KeepSizesTogether();
    }
    return texture ? *texture : Texture::White();
}

Image Atlas::CutOut(std::string_view name) const {
    const AtlasSprite* sprite = Find(name);
    if (!sprite) return {};
    const std::string file = Files::FindResource(picturePath, {".png"});
    if (file.empty()) return {};
    // The whole picture is decoded for each call, which is too slow for every frame.
    const Image whole = Image::Decode(Files::ReadBytes(file));
    const auto pixel = [](float share, int size) {
        return std::clamp(RoundToInt(share * float(size)), 0, size);
    };
    const int left = pixel(sprite->uv.x, whole.width), top = pixel(sprite->uv.y, whole.height);
    // Both edges are rounded and then subtracted, rather than rounding the width, so sprites that
    // touch neither overlap nor leave a gap.
    Image part(pixel(sprite->uv.x + sprite->uv.width, whole.width) - left,
               pixel(sprite->uv.y + sprite->uv.height, whole.height) - top);
    if (part.pixels.empty()) return {};
    // Copied row by row, four bytes to a pixel, as the rows of the part are not adjacent in the
    // whole.
    for (int y = 0; y < part.height; ++y) std::copy_n(whole.At(left, top + y), part.width * 4, part.At(0, y));
    return part;
}

Ptr<Atlas> Atlas::Holding(std::string_view name) {
    // Never destroyed: textures may outlive the window.
    static const auto& packaged = *new std::vector<Ptr<Atlas>>([] {
        std::vector<Ptr<Atlas>> all;
        // With this argument a missing folder gives an empty list instead of an exception.
        std::error_code missing;
        for (const auto& file :
             std::filesystem::directory_iterator(Files::ResourceFolder() + "/Atlases", missing))
            if (file.path().extension() == ".atlas")
                all.push_back(Assets::Load<Atlas>("Atlases/" + file.path().stem().string()));
        return all;
    }());
    // Atlases that could not be loaded are null in the list and passed over.
    for (const auto& atlas : packaged)
        if (atlas && atlas->Find(name)) return atlas;
    return {};
}

const AtlasSprite* AtlasLookup::Find(const Ptr<Atlas>& atlas, const std::string& name) {
    if (name.empty()) return nullptr;
    if (atlas) {
        // An atlas that is given is used even if it lacks the name; the packaged ones are not
        // searched then.
        found = atlas;
    } else if (!found || lastName != name) {
        // Runs for a new name, and again at each call while no atlas has it.
        found = Atlas::Holding(name);
    }
    lastName = name;
    // Picture uses found without a test, so it may follow only a Find that gave a sprite.
    return found ? found->Find(name) : nullptr;
}
