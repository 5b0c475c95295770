#pragma once
#include "engine/draw/Camera.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/RenderTarget.hpp"

// Lets what is bright glow softly beyond its edges.
class Bloom : public CameraFilter {
public:
    float threshold = 0.75f;   // of brightness
    float strength = 0.8f;

    bool IsNeeded() const override { return strength > 0; }
    void Filter(const Texture& picture, RenderTarget& target) override;

private:
    std::unique_ptr<RenderTarget> bright;
    Blur blur;
};
