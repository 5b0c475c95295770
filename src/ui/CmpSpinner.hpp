#pragma once
#include "ui/KivCmp.hpp"

class Sprite;

// Shows that something is awaited. Its owner ticks it.
class CmpSpinner : public KivCmp {
public:
    static Ref<CmpSpinner> Spawn(const Ref<Transform>& parent);   // hidden at first
    void SetActiveTo(bool show);
    bool IsActive() const { return active; }
    void SetDepth(int depth);
    void Tick(float dt);

    Ref<Sprite> CmpSpinner_Sprite;

private:
    bool active = false;
    float spinTime = 0;
    int frame = 1;
};
