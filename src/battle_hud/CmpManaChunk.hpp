#pragma once
#include "core/RoutineHost.hpp"
#include "ui/KivCmp.hpp"

class Sprite;

// The part of the mana bar that stands for one point.
class CmpManaChunk : public KivCmp {
public:
    static Ref<CmpManaChunk> Spawn(const Ref<Transform>& parent);
    void Place(const Bounds& division, bool isFirst);   // the first has no line before it
    void Flash();
    void SetGlow(Color color, float alpha);
    void Destroy() override;

private:
    Ref<Sprite> BG_Sprite, Glow_Sprite;
    RoutineHandle flashCr;
};
