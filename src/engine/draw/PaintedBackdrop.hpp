#pragma once
#include "engine/draw/Renderer.hpp"

class RenderTarget;

// One large picture behind everything else. It covers what is below it and so costs no more than a copy; a camera
// that looks beyond its edges sees them drawn out.
class PaintedBackdrop : public Renderer {
public:
    Bounds WorldBounds() const override;

protected:
    void Draw(DrawList& list, const DrawOrder& order, const Camera& camera) override;
    const Material& StandardMaterial() const override;

private:
    void Load();
    const Texture& PictureFor(const Camera& camera);

    // Such pictures are too large to stay among the loaded assets: it is read when first seen, and a hidden
    // backdrop gives it up for the next one's.
    std::string picture;
    Ptr<Texture> texture;
    Vec2 size{1};   // around the object

    std::shared_ptr<RenderTarget> fitted;   // the picture at the size that it has on the screen
    Vec2 lastPixels{0};
};
