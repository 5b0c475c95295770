/*
 * Drives timed changes of a widget as coroutines that a caller runs. Tint and SizeChange hand
 * ChangeCR a function that shows one share of the way, and ChangeCR calls it frame by frame;
 * FlickerAlpha chains fades instead. The finishing callbacks run even when the widget has gone
 * meanwhile.
 */
#include "ui/effects/UIRoutines.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/RoutineHost.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Widget.hpp"

// Shows the start at once, and after the delay each share of the way that the curve gives.
static Routine ChangeCR(Ref<Widget> widget, float time, Curve curve, float delay,
                        std::function<void(float share)> show) {
    show(0);
    if (delay > 0) co_yield Seconds{delay};
    for (float since = 0; widget && since < time;) {
        // Time is added before showing, so the last step lands on the end: with 0.5 seconds and
        // frames of 0.2, the curve is asked at 0.4, 0.8 and 1.
        since += RoutineHost::dt;
        show(curve.At(Clamp01(since / time)));
        co_yield NextFrame{};
    }
}

Routine UIRoutines::Tint(Ref<Widget> widget, Color from, Color to, float time, Curve animCurve,
                         float startDelay) {
    return ChangeCR(widget, time, std::move(animCurve), startDelay, [=](float share) {
        // Unclamped, so a curve may overshoot the end colour and come back.
        widget->SetColor({LerpUnclamped(from.r, to.r, share), LerpUnclamped(from.g, to.g, share),
                          LerpUnclamped(from.b, to.b, share), LerpUnclamped(from.a, to.a, share)});
    });
}

Routine UIRoutines::FlickerAlpha(Ref<Widget> widget, float startAlpha, float endAlpha, float time, int count,
                                 std::function<void()> onFinished) {
    for (int i = 0; widget && i < count; ++i) {
        // From 0.2 to 1, the second fade runs from 0.8 to 0.
        const bool isOpposite = i % 2 == 1;
        co_yield KivCR::FadeCR(widget, isOpposite ? 1 - startAlpha : startAlpha,
                               isOpposite ? 1 - endAlpha : endAlpha, time);
    }
    // An even count ends on the opposite alpha, so the end is set here.
    if (widget) widget->SetAlpha(endAlpha);
    SafeInvoke(onFinished);
}

Routine UIRoutines::SizeChange(Ref<Widget> widget, Vec2 start, Vec2 end, float time, Curve animCurve,
                               bool hideWhenFinished, float startDelay, std::function<void()> finishAction) {
    const auto show = [=](float share) {
        const Vec2 size = start + (end - start) * share;
        // The cast drops fractions: halfway from 10 to 25 gives 17.
        widget->SetSize(int(size.x), int(size.y));
    };
    co_yield ChangeCR(widget, time, animCurve, startDelay, show);
    if (widget && hideWhenFinished) widget->object->SetActive(false);
    SafeInvoke(finishAction);
}
