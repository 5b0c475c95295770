#pragma once
#include "engine/core/Math.hpp"
#include <optional>
#include <rapidjson/document.h>
#include <string>

// The pictures that the content tool has put into one texture.
class SpriteSheet {
public:
    struct Sprite {
        float left, top, right, bottom;   // what is drawn, in the drawing it belongs to, y downwards
        Vec2 uvMin, uvMax;
        Vec2 size;   // of that drawing
    };

    explicit SpriteSheet(const std::string& path);
    std::optional<Sprite> Find(const std::string& name) const;

private:
    rapidjson::Document json;
};
