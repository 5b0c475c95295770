#pragma once
#include "engine/core/Asset.hpp"
#include "engine/core/Math.hpp"
#include <map>
#include <string_view>

class Texture;
struct Image;

// Widths along the sides of a rectangle.
struct Insets {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const Insets&) const = default;
};

// A part of an atlas's picture. Sizes are in units of the 1280 x 720 screen.
struct AtlasSprite {
    Rect uv;         // of the drawn pixels; y grows downwards
    Vec2 drawn{0};   // size of the drawn pixels
    Insets border;   // what a sliced sprite keeps unstretched, counted from the edges of the drawn pixels
    // From the sprite's own edges to the drawn pixels; negative where a shadow reaches beyond.
    Insets padding;
    bool isHollow = false;   // there is nothing within its border

    Vec2 Size() const { return drawn + Vec2(padding.left + padding.right, padding.bottom + padding.top); }
};

// Many small pictures in one texture, which is read when one of them is first drawn.
class Atlas : public Asset {
public:
    // None for an unknown or empty name. It lives as long as the atlas.
    const AtlasSprite* Find(std::string_view name) const;
    const std::map<std::string, AtlasSprite, std::less<>>& Sprites() const { return sprites; }

    const Texture& Picture() const;
    // The pixels of one sprite, from the file; empty for an unknown one.
    Image CutOut(std::string_view name) const;

    // The packaged atlas that has the sprite. Names are unique among them, so a name is enough.
    static Ptr<Atlas> Holding(std::string_view name);

private:
    friend struct AtlasReader;
    std::string picturePath;
    mutable Ptr<Texture> texture;
    std::map<std::string, AtlasSprite, std::less<>> sprites;
};

// Remembers where a sprite was found, for those who draw it in every frame.
class AtlasLookup {
public:
    // Without an atlas, the packaged one that has the name.
    const AtlasSprite* Find(const Ptr<Atlas>& atlas, const std::string& name);
    const Texture& Picture() const { return found->Picture(); }

private:
    Ptr<Atlas> found;
    std::string lastName;
};
