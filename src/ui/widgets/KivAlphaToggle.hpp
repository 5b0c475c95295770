#pragma once
#include "engine/core/Object.hpp"
#include <vector>

class Collider2D;
class UIRect;

// Fades a part of a screen in and out. What takes touches in it is only there while it is on.
class KivAlphaToggle {
public:
    KivAlphaToggle(const Ref<UIRect>& rect, float smoothingTime) : rect(rect), smoothingTime(smoothingTime) {}

    void Init();                         // off
    void SetActiveState(bool enabled);   // every frame

private:
    void SwitchColliders(bool on);

    Ref<UIRect> rect;
    std::vector<Ref<Collider2D>> colliders;
    float smoothingTime, currentAlphaV = 0;
    bool collidersActive = false;
};
