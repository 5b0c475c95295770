/*
 * Moves a progress value between 0 and 1 while enabled, bends it by the curve and hands it to
 * Apply, where the subclasses blend their two ends. Play sets the direction and enables the
 * component, and ResetToBeginning picks its end by that direction, so a change of direction has to
 * come before the reset.
 */
#include "engine/ui/Tween.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/UIRect.hpp"

KV_ENUM(eTweenStyle, Once, Loop, PingPong)
KV_RECORD(Tween, Component, duration, delay, style, curve, unscaled)
KV_RECORD(TweenPosition, Tween, from, to)
KV_RECORD(TweenScale, Tween, from, to)
KV_RECORD(TweenAlpha, Tween, from, to)

void Tween::Play(bool forward) {
    direction = forward ? 1 : -1;
    SetEnabled(true);
}

void Tween::ResetToBeginning() {
    progress = direction > 0 ? 0 : 1;
    waited = 0;
    Sample(progress);
}

void Tween::Sample(float at) { Apply(curve.HasKeys() ? curve.At(at) : at); }

void Tween::OnStarted() { Sample(progress); }

void Tween::Update() {
    const float dt = unscaled ? Clock::unscaledDt : Clock::dt;
    // The surplus of the last waiting frame is dropped: a delay of 0.5 at 0.2 a frame waits three
    // frames and moves in the fourth.
    if (waited < delay) {
        waited += dt;
        return;
    }
    progress = duration > 0 ? progress + direction * dt / duration : direction > 0 ? 1 : 0;
    const bool over = direction > 0 ? progress >= 1 : progress <= 0;   // a frame without time ends nothing
    // Keeps the surplus: 1.25 becomes 0.25, and -0.25 becomes 0.75 when played back.
    if (over && style == eTweenStyle::Loop) progress -= std::floor(progress);
    if (over && style == eTweenStyle::PingPong) {
        progress = Clamp01(progress > 1 ? 2 - progress : -progress);
        direction = -direction;
    }
    if (over && style == eTweenStyle::Once) progress = Clamp01(progress);
    Sample(progress);
    if (!over || style != eTweenStyle::Once) return;
    // Disabled before the callback, so that onFinished can call Play without being undone.
    SetEnabled(false);
    if (onFinished) onFinished();
}

void TweenPosition::Apply(float share) { transform->SetLocalPosition(LerpUnclamped(from, to, share)); }
void TweenScale::Apply(float share) { transform->SetLocalScale(LerpUnclamped(from, to, share)); }

void TweenAlpha::Apply(float share) {
    if (const auto rect = GetComponent<UIRect>()) rect->SetAlpha(LerpUnclamped(from, to, share));
}
