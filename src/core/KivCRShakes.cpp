/*
 * Coroutines that shake transforms or flicker an alpha value, doing one step per frame and then
 * yielding. Each loop advances its time before using it, so the first step already lies past the
 * start and the last one reaches the end of its curves. The transform shakes remember the starting
 * pose, derive their offsets while they run and put the pose back at the end. A transform can
 * vanish while a routine waits, so it is tested again after the waits. Both Shake routines then
 * stop without restoring the rest; a ShakeIt already running still calls onFinished.
 */
#include "core/KivCR.hpp"
#include "core/RoutineHost.hpp"
#include "core/ShakeParams.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include <glm/gtc/quaternion.hpp>

KV_RECORD(ShakeParams, void, time, shakeAmount, rotateCurve, positionCurve, posShakeAmount, startDelay,
          smoothShake, smoothAmount, posSmoothTime, shakeOnZAxis)

static float Strength(const Curve& curve, float progress) { return curve.HasKeys() ? curve.At(progress) : 1; }

// A share of the shorter way round.
static Quat TurnTowards(const Quat& from, const Quat& to, float share) {
    // q and -q are the same rotation, so a negative dot product means the blend would go the long
    // way round; flipping the sign of one side avoids that. The weighted sum is shorter than a
    // unit quaternion and has to be normalized before it is a rotation again.
    return glm::normalize(from * (1 - share) + (glm::dot(from, to) < 0 ? -to : to) * share);
}

Routine KivCR::Shake(Ref<Transform> transform, ShakeParams args, float shakeModifier, bool useWorldRot,
                     Callback onFinished) {
    if (args.startDelay > 0) co_yield Seconds{args.startDelay};
    // Tested after the delay, because the transform may have gone during it. onFinished is not
    // called in that case.
    if (!transform) co_return;
    const eSpace space = useWorldRot ? eSpace::World : eSpace::Self;
    const Vec3 position = transform->LocalPosition();
    const Quat rotation = GetRotation(transform, space);
    const Vec3 angles = ToEuler(rotation);
    // Lives outside the loop because SmoothDamp carries its speed from one frame to the next.
    Vec2 velocity{0};

    // A time of 0 or less skips the loop, so the division by args.time never sees 0.
    for (float elapsed = 0; elapsed < args.time;) {
        elapsed += Clock::dt;
        const float t = Clamp01(elapsed / args.time);
        // Offsets are drawn anew from the starting angles and position, so they do not add up over
        // the frames. With shakeAmount 10, a curve value of 0.5 and a modifier of 2, turn is 10. A
        // curve without keys counts as 1 throughout.
        const float turn = args.shakeAmount * Strength(args.rotateCurve, t) * shakeModifier;
        const float move = args.posShakeAmount * Strength(args.positionCurve, t);
        Vec3 toAngles = angles + Random::shared.InUnitSphere() * turn;
        const Vec3 toPosition = position + Random::shared.InUnitSphere() * move;

        if (!args.shakeOnZAxis) toAngles.z = 0;
        Quat next = FromEuler(toAngles);
        // Smoothing goes a share of the way from the current rotation: a step of 0.02 s with
        // smoothAmount 10 covers 0.2 of it. The clamp keeps a long frame from overshooting the
        // target.
        if (args.smoothShake)
            next = TurnTowards(GetRotation(transform, space), next, Clamp01(Clock::dt * args.smoothAmount));
        if (args.shakeOnZAxis) next = FromEuler({0, 0, ToEuler(next).z});
        SetRotation(transform, next, space);

        if (args.posShakeAmount > 0) {
            if (args.smoothShake) {
                const Vec3 now = transform->LocalPosition();
                const float smoothTime = args.posSmoothTime, dt = Clock::dt;
                transform->SetLocalPosition({SmoothDamp(now.x, toPosition.x, velocity.x, smoothTime, dt),
                                             SmoothDamp(now.y, toPosition.y, velocity.y, smoothTime, dt), 0});
            } else {
                transform->SetLocalPosition(toPosition);
            }
        }
        co_yield NextFrame{};
        if (!transform) co_return;
    }
    // The position is written back only if the shake moved it, so movement by others survives a
    // shake that merely rotates. The rotation goes back in the space it was read from.
    if (args.posShakeAmount > 0) transform->SetLocalPosition(position);
    SetRotation(transform, rotation, space);
    if (onFinished) onFinished();
}

Routine KivCR::Shake(std::vector<Ref<Transform>> transforms, float magnitude, float frequency, float time,
                     Curve magnitudeCurve, Curve frequencyCurve, float startDelay) {
    if (startDelay > 0) co_yield Seconds{startDelay};
    std::vector<Vec3> positions;
    for (const auto& t : transforms) {
        // One missing transform ends the whole routine before anything has moved.
        if (!t) co_return;
        positions.push_back(t->LocalPosition());
    }
    float phase = 0;
    for (float elapsed = 0; elapsed < time;) {
        elapsed += RoutineHost::dt;
        const float x = ShakeXOffsetCalculation(elapsed, time, magnitude, frequency, magnitudeCurve,
                                                frequencyCurve, phase);
        for (size_t i = 0; i < transforms.size(); ++i) {
            if (!transforms[i]) co_return;
            // y is read afresh, so vertical movement by others goes on during the shake, until the
            // final loop restores the full starting position.
            transforms[i]->SetLocalPosition({x, transforms[i]->LocalPosition().y, positions[i].z});
        }
        co_yield NextFrame{};
    }
    for (size_t i = 0; i < transforms.size(); ++i) {
        if (!transforms[i]) co_return;
        transforms[i]->SetLocalPosition(positions[i]);
    }
}

float KivCR::ShakeXOffsetCalculation(float elapsed, float time, float magnitude, float frequency,
                                     const Curve& magnitudeCurve, const Curve& frequencyCurve, float& phase) {
    const float t = Clamp01(elapsed / time);
    // The phase is summed up step by step instead of computed from elapsed, so a changing
    // frequency alters the speed of the wave without making it jump. The caller keeps phase
    // between frames.
    phase += Strength(frequencyCurve, t) * Clock::dt * frequency;
    // The sine is scaled by 2 / PI, about 0.64: a magnitude of 10 swings to about 6.4 on either
    // side when the curve gives 1.
    return 2 / PI * Strength(magnitudeCurve, t) * magnitude * std::sin(phase);
}

Routine KivCR::ShakeIt(Ref<Transform> it, Vec2 amount, float duration, Callback onFinished) {
    if (!it) co_return;
    const Vec3 position = it->LocalPosition();
    for (float progress = 0; it && progress < 1;) {
        // With a duration of 0 progress becomes infinite, or NaN if the step is 0 too. Both fail
        // the test, so the loop ends after one frame.
        progress += Clock::unscaledDt / duration;
        it->SetLocalPosition(position + Vec3(Random::shared.InUnitCircle() * amount, 0));
        co_yield NextFrame{};
    }
    if (it) it->SetLocalPosition(position);
    if (onFinished) onFinished();
}

Routine KivCR::ShakeIt(Ref<Transform> it, float amount, float duration, Callback onFinished) {
    return ShakeIt(it, Vec2(amount), duration, std::move(onFinished));
}

Routine KivCR::RetroAlphaFlicker(std::function<void(float)> setAlphaCallback, float startAlpha,
                                 float endAlpha, float maxFlickerTime, float time, Curve animCurve,
                                 Callback onFinished, float startDelay) {
    const auto set = [&](float alpha) {
        if (setAlphaCallback) setAlphaCallback(alpha);
    };
    if (startDelay > 0) co_yield WaitUntil(startDelay, RoutineHost::NotPaused);
    // Starting at 0 makes the first frame set startAlpha at once.
    float untilFlip = 0;
    bool atStart = true;
    for (float elapsed = 0; elapsed < time;) {
        elapsed += RoutineHost::dt;
        untilFlip -= RoutineHost::dt;
        if (untilFlip <= 0) {
            // The curve scales the wait until the next flip: 0.5 with a maxFlickerTime of 0.2
            // waits 0.1 s, which steps of 0.04 s use up on the third frame. There is at most one
            // flip per frame, and time overrun is not carried over.
            untilFlip = animCurve.At(Clamp01(elapsed / time)) * maxFlickerTime;
            set(atStart ? startAlpha : endAlpha);
            atStart = !atStart;
        }
        co_yield NextFrame{};
    }
    set(endAlpha);
    if (onFinished) onFinished();
}
