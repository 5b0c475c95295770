/*
 * Draws the picture through the glow material into a half-size target, then adds a blurred copy of
 * that onto what the target already shows.
 */
#include "engine/draw/Bloom.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Material.hpp"

KV_RECORD(Bloom, CameraFilter, threshold, strength)

void Bloom::Filter(const Texture& picture, RenderTarget& target) {
    static Material& material = *new Material("Glow");
    static const int glow = PropertyId("_Glow");
    material.properties.Set(glow, Vec4(threshold, strength, 0, 0));
    // At least one pixel each way, even for a target one pixel high.
    const int width = std::max(1, target.Width() / 2), height = std::max(1, target.Height() / 2);
    if (!bright || bright->Width() != width || bright->Height() != height) {
        bright = std::make_unique<RenderTarget>(width, height);
    }
    DrawFilter(*bright, picture, &material);
    DrawFilter(target, blur.Of(*bright, 3), nullptr, eFilterMode::Add);
}
