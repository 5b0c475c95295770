#pragma once
#include "engine/core/Math.hpp"
#include "ui/KivCmp.hpp"

class SkeletonAnimation;

// Shows where the player touched.
class CmpTapEffect : public KivCmp {
public:
    static Ref<CmpTapEffect> Spawn(const Ref<Transform>& parent);
    void SetContent(Vec2 worldPos);   // plays once and goes

    Ref<SkeletonAnimation> Tap_SkeletonAnimation;
};
