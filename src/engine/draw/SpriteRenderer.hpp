#pragma once
#include "engine/draw/Atlas.hpp"
#include "engine/draw/Renderer.hpp"

constexpr float SCREEN_UNITS_PER_WORLD_UNIT = 100;   // of sprites in the world

// A picture of an atlas, or a whole texture, standing in the world.
class SpriteRenderer : public Renderer {
public:
    Color color;
    bool flipX = false, flipY = false;

    void SetSprite(std::string_view name);        // an unknown or empty name shows nothing
    void SetTexture(const Ptr<Texture>& value);   // shown when there is no sprite name

    Rect LocalBox() const;   // of the picture's own edges, around the object
    Bounds WorldBounds() const override;

protected:
    void Draw(DrawList& list, const DrawOrder& order, const Camera& camera) override;

private:
    Ptr<Atlas> atlas;   // none: whichever packaged atlas has the name
    Ptr<Texture> texture;
    std::string spriteName;
    Vec2 pivot{0.5f};   // the object's place within the picture
    mutable AtlasLookup lookup;
};
