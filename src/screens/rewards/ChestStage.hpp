#pragma once
#include "engine/scene/Component.hpp"

class SpriteRenderer;

// Lies between the hub's country and a chest that is opened: a dark veil, and rays that take the colour of what comes.
class ChestStage : public Component {
public:
    void Enter(Vec3 place, Color light);
    void SetLight(Color light) { wanted = light; }
    void Leave() { shown = false; }   // fades, and switches itself off
    void Update() override;

private:
    Ref<SpriteRenderer> Veil_SpriteRenderer, Rays_SpriteRenderer;
    Color wanted, current;
    float alpha = 0;
    bool shown = false;
};
