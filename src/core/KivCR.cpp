/*
 * Moves, scales, turns, fades and counts things over time, as coroutines that change a value a
 * little and then yield until the next frame. The common course is to apply the start, wait for
 * the delay, step with Advance until the time is used up, and finish with an exact end value or a
 * callback. MoveCR, CountCR and FadeRectCR carry that course for several public methods, which
 * differ in what they pass. A target can be destroyed while a flow waits, so it is tested again
 * before it is touched. Parameters are taken by value because a coroutine outlives the statement
 * that made it.
 */
#include "core/KivCR.hpp"
#include "core/KivBezier2.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/UIRect.hpp"
#include <glm/gtc/quaternion.hpp>

// Lets a frame's time pass and answers the shaped progress.
static float Advance(float& elapsed, float time, const Curve& curve) {
    // Held at time, so the last step reaches a progress of exactly 1: with 0.49 elapsed of 0.5 and
    // a frame of 0.02, elapsed becomes 0.5, not 0.51. Callers come here only while elapsed < time,
    // so time is above 0 in the division.
    elapsed = std::min(elapsed + Clock::dt, time);
    return curve.At(elapsed / time);
}

RoutineHandle KivCR::Pop(const Ref<Transform>& transform, float popTime, float growth,
                         bool hideWhenFinished) {
    if (!transform->object->IsActiveInHierarchy()) return {};
    // Keeps only the sign of x. With a growth of 0.2 a mirrored object goes from {-1.2, 1.2, 1} to
    // {-1, 1, 1}; a previous size other than 1 is not restored.
    const float side = transform->LocalScale().x < 0 ? -1.0f : 1.0f;
    return RoutineHost::StartCR(
        Scale(transform, {(1 + growth) * side, 1 + growth, 1}, {side, 1, 1}, popTime, {}, hideWhenFinished));
}

Routine KivCR::Scale(Ref<Transform> trans, Vec3 startScale, Vec3 endScale, float time, Curve animCurve,
                     bool hideWhenFinished, float startDelay) {
    if (trans) trans->SetLocalScale(startScale);
    if (startDelay > 0) co_yield Seconds{startDelay};
    for (float elapsed = 0; trans && elapsed < time;) {
        trans->SetLocalScale(LerpUnclamped(startScale, endScale, Advance(elapsed, time, animCurve)));
        // No yield after the last step, so that step and the exact endScale below fall into the
        // same frame.
        if (elapsed < time) co_yield NextFrame{};
    }
    if (!trans) co_return;
    // Needed when the curve does not end at 1, and for a time of 0, where the loop never runs.
    trans->SetLocalScale(endScale);
    if (hideWhenFinished) SetActiveTo(trans, false);
    co_yield NextFrame{};   // whoever waits for this goes on once the end has been seen
}

Routine KivCR::Bulge(Ref<Transform> trans, Vec3 min, Vec3 max, float time, Curve animCurveOut,
                     Curve animCurveIn, float startDelay) {
    if (trans) trans->SetLocalScale(min);
    if (startDelay > 0) co_yield Seconds{startDelay};
    const float half = time / 2;
    float elapsed = 0;
    while (trans && elapsed < half) {
        elapsed += Clock::dt;
        trans->SetLocalScale(LerpUnclamped(min, max, animCurveOut.At(elapsed / half)));
        co_yield NextFrame{};
    }
    // The same clock runs backwards, so animCurveIn is read from its end to its start: with a time
    // of 1, an elapsed of 0.4 on the way back reads it at 0.8. The last step can fall below 0,
    // which is why min is set once more afterwards.
    while (trans && elapsed > 0) {
        elapsed -= Clock::dt;
        trans->SetLocalScale(LerpUnclamped(min, max, animCurveIn.At(elapsed / half)));
        co_yield NextFrame{};
    }
    if (trans) trans->SetLocalScale(min);
    co_yield NextFrame{};
}

Routine KivCR::ScaleFromCurve(Ref<Transform> trans, float time, Curve animCurve) {
    for (float elapsed = 0; trans && elapsed < time;) {
        const float scale = Advance(elapsed, time, animCurve);
        trans->SetLocalScale({scale, scale, trans->LocalScale().z});
        co_yield NextFrame{};
    }
}

// The course of every Move. `place` takes the shaped progress; it answers false once the target is gone.
template <class Begin, class Place, class End>
static Routine MoveCR(Begin begin, Place place, End end, float time, Curve animCurve, float startDelay,
                      KivCR::Callback finishAction, KivCR::Predicate stopMovePredicate,
                      bool pauseOnGamePause) {
    begin();
    if (startDelay > 0) co_yield Seconds{startDelay};
    for (float elapsed = 0; elapsed < time;) {
        // A false answer means the target is gone: the flow ends before the predicate, the hiding
        // and the callback.
        if (!place(Advance(elapsed, time, animCurve))) co_return;
        if (stopMovePredicate && stopMovePredicate()) co_return;
        co_yield NextFrame{};
        // Comes after the frame's yield, so that a pause that began in between holds back the next
        // step, and elapsed with it.
        if (pauseOnGamePause) co_yield KeepWaiting{RoutineHost::IsPaused};
    }
    // The target may have gone during the last yield, so end() reports that as well as hiding. No
    // end position is set here: the last step, at the curve's value at 1, decides it.
    if (!end()) co_return;
    if (finishAction) finishAction();
    co_yield NextFrame{};
}

static bool PlaceLocally(const Ref<Transform>& trans, Vec3 position) {
    if (trans) trans->SetLocalPosition(position);
    return bool(trans);
}

static bool HideIf(bool wanted, const Ref<Transform>& trans) {
    if (trans && wanted) SetActiveTo(trans, false);
    return bool(trans);
}

Routine KivCR::Move(Ref<Transform> trans, Vec3 startPos, Vec3 endPos, float time, Curve animCurve,
                    bool hideWhenFinished, float startDelay, Callback finishAction,
                    Predicate stopMovePredicate, bool pauseOnGamePause) {
    return MoveCR([=] { PlaceLocally(trans, startPos); },
                  [=](float t) { return PlaceLocally(trans, LerpUnclamped(startPos, endPos, t)); },
                  [=] { return HideIf(hideWhenFinished, trans); }, time, std::move(animCurve), startDelay,
                  std::move(finishAction), std::move(stopMovePredicate), pauseOnGamePause);
}

Routine KivCR::Move(Ref<Transform> trans, std::function<Vec3()> startPos, std::function<Vec3()> endPos,
                    float time, Curve animCurve, bool hideWhenFinished, float startDelay,
                    Callback finishAction, Predicate stopMovePredicate, bool pauseOnGamePause) {
    // Both places are asked for again at each step, so the path follows them. The first placement
    // takes z from startPos() too; the steps write 0.
    return MoveCR(
        [=] { PlaceLocally(trans, startPos()); },
        [=](float t) { return PlaceLocally(trans, Vec3(Lerp(Vec2(startPos()), Vec2(endPos()), t), 0)); },
        [=] { return HideIf(hideWhenFinished, trans); }, time, std::move(animCurve), startDelay,
        std::move(finishAction), std::move(stopMovePredicate), pauseOnGamePause);
}

Routine KivCR::Move(std::function<void(Vec3)> action, Vec3 startPos, Vec3 endPos, float time, Curve animCurve,
                    float startDelay, Callback finishAction, Predicate stopMovePredicate,
                    bool pauseOnGamePause) {
    const auto place = [=](float t) {
        if (action) action(LerpUnclamped(startPos, endPos, t));
        return true;
    };
    return MoveCR([=] { place(0); }, place, [] { return true; }, time, std::move(animCurve), startDelay,
                  std::move(finishAction), std::move(stopMovePredicate), pauseOnGamePause);
}

Routine KivCR::MoveAlongBezier(Ref<Transform> trans, KivBezier2 bez, float time, Curve animCurve,
                               float startDelay, Callback finishAction, Predicate stopMovePredicate,
                               bool pauseOnGamePause, bool useWorldTransform) {
    const eSpace space = useWorldTransform ? eSpace::World : eSpace::Self;
    if (trans) SetPosition(trans, bez.A, space);
    if (startDelay > 0) co_yield Seconds{startDelay};
    for (float elapsed = 0; trans && elapsed < time;) {
        SetPosition(trans, bez.Evaluate(Advance(elapsed, time, animCurve)), space);
        if (stopMovePredicate && stopMovePredicate()) co_return;
        // After a pause one more frame passes before the next step. Without one, the last step
        // does not yield, and bez.C and the callback follow in the same frame.
        if (pauseOnGamePause && RoutineHost::IsPaused()) {
            co_yield KeepWaiting{RoutineHost::IsPaused};
            co_yield NextFrame{};
        } else if (elapsed < time) {
            co_yield NextFrame{};
        }
    }
    if (!trans) co_return;
    SetPosition(trans, bez.C, space);
    if (finishAction) finishAction();
}

Routine KivCR::MoveIt(Ref<Transform> it, Vec3 toPosition, float duration, eSpace relativeTo, Curve curve,
                      Callback onFinished) {
    if (it && duration > 0) {
        const Vec3 from = GetPosition(it, relativeTo);
        for (float progress = 0; it && progress < 1;) {
            // Progress is a share of the duration: a frame of 0.02 in 0.5 adds 0.04. It is not
            // held at 1, so the last step can read the curve beyond 1; the exact place is set
            // after the loop.
            progress += Clock::dt / duration;
            SetPosition(it, LerpUnclamped(from, toPosition, curve.At(progress)), relativeTo);
            co_yield NextFrame{};
        }
    }
    if (it) SetPosition(it, toPosition, relativeTo);
    if (onFinished) onFinished();
}

Routine KivCR::RotateIt(Ref<Transform> it, Quat toRotation, float duration, eSpace relativeTo, Curve curve,
                        Callback onFinished) {
    if (it && duration > 0) {
        const Quat from = GetRotation(it, relativeTo);
        for (float progress = 0; it && progress < 1;) {
            progress += Clock::dt / duration;
            // Clamped, so a curve that overshoots cannot turn past toRotation, unlike the position
            // in MoveIt.
            SetRotation(it, glm::slerp(from, toRotation, Clamp01(curve.At(progress))), relativeTo);
            co_yield NextFrame{};
        }
    }
    if (it) SetRotation(it, toRotation, relativeTo);
    if (onFinished) onFinished();
}

Routine KivCR::MoveItWorld(Ref<Transform> it, std::function<std::optional<Vec3>()> getPos, float duration,
                           float delay, Curve curve, Callback onFinished) {
    // An object gone before the start ends the flow without onFinished; one that goes later still
    // leads to the call.
    if (!it) co_return;
    if (delay > 0) co_yield Seconds{delay};
    if (it && duration > 0) {
        const Vec3 from = it->Position();
        for (float progress = 0; it && progress < 1;) {
            progress += Clock::dt / duration;
            const auto target = getPos();
            // Leaves the loop, not the flow, so onFinished is still called. Below, getPos is asked
            // once more, and the object stays put if it again gives nothing.
            if (!target) break;
            it->SetPosition(LerpUnclamped(from, *target, curve.At(progress)));
            co_yield NextFrame{};
        }
    }
    if (it)
        if (const auto target = getPos()) it->SetPosition(*target);
    if (onFinished) onFinished();
}

// The course of every count. `between` gives the value at the shaped progress.
template <class T> static Routine CountCR(std::function<void(T)> setter, T start, T end,
                                          T (*between)(T, T, float), bool startBeforeDelay, float time,
                                          Curve animCurve, float startDelay, KivCR::Callback finishedAction) {
    const auto set = [&](T value) {
        if (setter) setter(value);
    };
    // Fade and IntCounter show their start during the delay; FloatCounter leaves the old value up
    // until the delay is over.
    if (startBeforeDelay) set(start);
    if (startDelay > 0) co_yield Seconds{startDelay};
    if (!startBeforeDelay) set(start);
    for (float elapsed = 0; elapsed < time;) {
        set(between(start, end, Advance(elapsed, time, animCurve)));
        // The last step and the exact end share a frame, so the setter runs twice in it.
        if (elapsed < time) co_yield NextFrame{};
    }
    set(end);
    if (finishedAction) finishedAction();
}

static float Between(float start, float end, float t) { return LerpUnclamped(start, end, t); }
static float RoundedBetween(float start, float end, float t) {
    return std::nearbyint(Between(start, end, t));
}
// Works in double because a float cannot hold every int above 16777216, so large counts would skip
// values.
static int IntBetween(int start, int end, float t) {
    return int(std::nearbyint(LerpUnclamped(double(start), double(end), t)));
}

Routine KivCR::Fade(std::function<void(float)> alphaSetter, float startAlpha, float endAlpha, float time,
                    Curve animCurve, float startDelay, Callback finishedAction) {
    return CountCR(std::move(alphaSetter), startAlpha, endAlpha, Between, true, time, std::move(animCurve),
                   startDelay, std::move(finishedAction));
}

Routine KivCR::IntCounter(std::function<void(int)> intSetter, int startInt, int endInt, float time,
                          Curve animCurve, float startDelay, Callback finishedAction) {
    return CountCR(std::move(intSetter), startInt, endInt, IntBetween, true, time, std::move(animCurve),
                   startDelay, std::move(finishedAction));
}

Routine KivCR::FloatCounter(std::function<void(float)> floatSetter, float startFloat, float endFloat,
                            float time, Curve animCurve, float startDelay, Callback finishedAction,
                            bool roundToInt) {
    // Rounding applies to the steps between; startFloat and endFloat reach the setter as given.
    return CountCR(std::move(floatSetter), startFloat, endFloat, roundToInt ? RoundedBetween : Between, false,
                   time, std::move(animCurve), startDelay, std::move(finishedAction));
}

// From the present alpha when there is no other start.
static Routine FadeRectCR(Ref<UIRect> target, std::optional<float> startAlpha, float endAlpha, float time,
                          Curve animCurve, float startDelay, KivCR::Callback onFinished, bool alsoWhenGone) {
    // A given start wins. Otherwise the present alpha is read, but only from a live target; with
    // neither it is 0.
    const float start = startAlpha || !target ? startAlpha.value_or(0) : target->Alpha();
    if (target) target->SetAlpha(start);
    if (startDelay > 0) co_yield Seconds{startDelay};
    for (float elapsed = 0; target && elapsed < time;) {
        target->SetAlpha(LerpUnclamped(start, endAlpha, Advance(elapsed, time, animCurve)));
        if (elapsed < time) co_yield NextFrame{};
    }
    if (target) target->SetAlpha(endAlpha);
    if (onFinished && (target || alsoWhenGone)) onFinished();
}

Routine KivCR::FadeCR(Ref<UIRect> target, float startAlpha, float endAlpha, float time, Curve animCurve,
                      float startDelay, Callback finishedAction) {
    return FadeRectCR(target, startAlpha, endAlpha, time, std::move(animCurve), startDelay,
                      std::move(finishedAction), true);
}

Routine KivCR::FadeInCR(Ref<UIRect> widget, float finalAlpha, float duration, Callback onFinished) {
    return FadeRectCR(widget, 0, finalAlpha, duration, {}, 0, std::move(onFinished), false);
}

Routine KivCR::FadeOutCR(Ref<UIRect> widget, float duration, Callback onFinished) {
    // The first {} means no start value, so a widget at 0.4 fades from there and still takes the
    // full duration.
    return FadeRectCR(widget, {}, 0, duration, {}, 0, std::move(onFinished), false);
}

Routine KivCR::Tint(Ref<SpriteRenderer> sprite, Color startColor, Color endColor, float time, Curve animCurve,
                    float startDelay) {
    if (sprite) sprite->color = startColor;
    if (startDelay > 0) co_yield Seconds{startDelay};
    for (float elapsed = 0; sprite && elapsed < time;) {
        // The curve's value at 1 decides the final color; with a time of 0 startColor stays.
        sprite->color = LerpUnclamped(startColor, endColor, Advance(elapsed, time, animCurve));
        co_yield NextFrame{};
    }
}

Routine KivCR::SpringCR(Ref<Transform> target, Vec3 startP, Vec3 endP, float strength, float threshold) {
    if (!target) co_return;
    target->SetLocalPosition(startP);
    const Ref<SpringPosition> spring = SpringPosition::Begin(*target->object, endP, strength);
    spring->threshold = threshold;
    // The spring holds the flag, too, until it is destroyed or sent to another place.
    const auto arrived = std::make_shared<bool>(false);
    // The copy in the callback makes two owners. If the spring drops the callback without calling
    // it, the count falls to 1 and the loop below ends just as on arrival.
    spring->onFinished = [arrived] { *arrived = true; };
    while (!*arrived && arrived.use_count() > 1) co_yield NextFrame{};
}
