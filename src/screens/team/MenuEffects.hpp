#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Routine.hpp"

class SkeletonAnimation;
class Transform;
class Tween;
class UIRect;

// Small effects that the Team page and its popups share.

void Replay(Tween& tween);
// A little too far, and back.
Routine GrowInCR(Ref<Transform> target, std::function<void()> atPeak = nullptr);
Routine ShowOrFadeCR(Ref<UIRect> target, bool show, float seconds);   // 0 seconds: at once

// Of a character that stands between widgets.
void SetSkelAlpha(const Ref<SkeletonAnimation>& character, float alpha);
void VeilSkel(const Ref<SkeletonAnimation>& character, float amount);   // the share of white
Routine FadeSkelBetweenCR(Ref<SkeletonAnimation> character, float from, float to, float seconds);
Routine FadeHighlightCR(Ref<SkeletonAnimation> character, float from, float to, float seconds);
