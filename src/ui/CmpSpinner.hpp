#pragma once
#include "ui/KivCmp.hpp"

class Sprite;

// Shows that something is awaited.
class CmpSpinner : public KivCmp {
public:
    static Ref<CmpSpinner> Spawn(const Ref<Transform>& parent);   // hidden at first
    void SetActiveTo(bool show) { sceneObject->SetActive(show); }
    bool IsActive() const { return sceneObject->IsActive(); }
    void SetDepth(int depth);

    Ref<Sprite> CmpSpinner_Sprite;
};
