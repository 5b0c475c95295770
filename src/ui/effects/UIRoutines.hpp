#pragma once
#include "engine/core/Curve.hpp"
#include "engine/core/Object.hpp"
#include "engine/core/Routine.hpp"

class Widget;

// Changes of a widget over scaled seconds. Each ends early when its widget is gone.
struct UIRoutines {
    static Routine Tint(Ref<Widget> widget, Color startColor, Color endColor, float time,
                        Curve animCurve = {}, float startDelay = 0);
    // So many fades of that time; every second one goes between the opposite alphas.
    static Routine FlickerAlpha(Ref<Widget> widget, float startAlpha, float endAlpha, float time, int count,
                                std::function<void()> onFinished = nullptr);
    static Routine SizeChange(Ref<Widget> widget, Vec2 start, Vec2 end, float time, Curve animCurve = {},
                              bool hideWhenFinished = false, float startDelay = 0,
                              std::function<void()> finishAction = nullptr);
};
