#pragma once
#include "engine/scene/Component.hpp"

class ParticleSystem;
class SpriteRenderer;

// The sprites and particles at and under one object, as far as they were active when it was made, coloured as one.
class Renderers : public Component {
public:
    float currentAlpha = 1;

    void SetColor(Color color);   // of the sprites
    void SetAlpha(float alpha);
    void OnCreated() override;

private:
    std::vector<Ref<SpriteRenderer>> renderers;
    std::vector<Ref<ParticleSystem>> particleSystems;
};
