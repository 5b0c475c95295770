#pragma once
#include <memory>

class Material;
class RenderTarget;
class Texture;

enum class eFilterMode { Replace, Add };

// Fills the target with the picture, as the material's shader changes it; copies it when there is none.
void DrawFilter(RenderTarget& target, const Texture& picture, const Material* material,
                eFilterMode mode = eFilterMode::Replace);

// Stretched to that many pixels, between two black bars.
void DrawIntoWindow(const Texture& picture, int width, int height, int barHeight = 0);

// Makes small, blurred copies of pictures. Who blurs pictures of one size over and over keeps one of these.
class Blur {
public:
    // Holds until the next call. Strength 4 is what popups stand on.
    const Texture& Of(const RenderTarget& picture, float strength);

private:
    std::unique_ptr<RenderTarget> half, sideways, blurred;
};
