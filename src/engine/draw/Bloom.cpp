#include "engine/draw/Bloom.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Material.hpp"

KV_RECORD(Bloom, CameraFilter, threshold, strength)

void Bloom::Filter(const Texture&, RenderTarget& target) {
    static Material& material = *new Material("Glow");
    static const int glow = PropertyId("_Glow");
    material.properties.Set(glow, Vec4(threshold, strength, 0, 0));
    DrawFilter(target, BlurredCopy(target, 3), &material, eFilterMode::Add);
}
