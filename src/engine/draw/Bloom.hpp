#pragma once
#include "engine/draw/Camera.hpp"

// Lets what is bright glow softly beyond its edges.
class Bloom : public CameraFilter {
public:
    float threshold = 0.75f;   // of brightness
    float strength = 0.8f;

    bool IsNeeded() const override { return strength > 0; }
    void Filter(const Texture& picture, RenderTarget& target) override;
};
