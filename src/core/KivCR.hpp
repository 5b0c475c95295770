#pragma once
#include "engine/core/Curve.hpp"
#include "engine/core/Routine.hpp"
#include <optional>

class KivBezier2;
class SpriteRenderer;
class Transform;
class UIRect;
enum class eSpace : uint8_t;
struct ShakeParams;

// Animations that every screen uses. Each operation but Pop returns a flow that is not yet running: start it
// on RoutineHost, or co_yield it. They run on scaled time and apply their start value before the delay.
//
// A curve shapes the progress and may overshoot. A flow whose target is destroyed ends without its callback,
// unless it says otherwise; one that is stopped applies nothing more.
struct KivCR {
    using Callback = std::function<void()>;
    using Predicate = std::function<bool()>;

    // From a scale of 1 + growth back to 1; an object mirrored in x stays so. Started at
    // once; an inactive object is left alone.
    static RoutineHandle Pop(const Ref<Transform>& transform, float popTime, float growth,
                             bool hideWhenFinished = false);
    static Routine Scale(Ref<Transform> trans, Vec3 startScale, Vec3 endScale, float time,
                         Curve animCurve = {}, bool hideWhenFinished = false, float startDelay = 0);
    static Routine Bulge(Ref<Transform> trans, Vec3 min, Vec3 max, float time, Curve animCurveOut = {},
                         Curve animCurveIn = {}, float startDelay = 0);
    static Routine ScaleFromCurve(Ref<Transform> trans, float time, Curve animCurve);   // x and y

    // Local positions. A true answer of stopMovePredicate ends the flow without hiding or callback. With a time of 0
    // the thing stays at startPos.
    static Routine Move(Ref<Transform> trans, Vec3 startPos, Vec3 endPos, float time, Curve animCurve = {},
                        bool hideWhenFinished = false, float startDelay = 0, Callback finishAction = nullptr,
                        Predicate stopMovePredicate = nullptr, bool pauseOnGamePause = false);
    // Between two places that may themselves move; z becomes 0.
    static Routine Move(Ref<Transform> trans, std::function<Vec3()> startPos, std::function<Vec3()> endPos,
                        float time, Curve animCurve = {}, bool hideWhenFinished = false, float startDelay = 0,
                        Callback finishAction = nullptr, Predicate stopMovePredicate = nullptr,
                        bool pauseOnGamePause = false);
    static Routine Move(std::function<void(Vec3)> action, Vec3 startPos, Vec3 endPos, float time,
                        Curve animCurve = {}, float startDelay = 0, Callback finishAction = nullptr,
                        Predicate stopMovePredicate = nullptr, bool pauseOnGamePause = false);
    static Routine MoveAlongBezier(Ref<Transform> trans, KivBezier2 bez, float time, Curve animCurve = {},
                                   float startDelay = 0, Callback finishAction = nullptr,
                                   Predicate stopMovePredicate = nullptr, bool pauseOnGamePause = false,
                                   bool useWorldTransform = false);

    // From where the object is now. These three call onFinished also when the object is gone on the way.
    static Routine MoveIt(Ref<Transform> it, Vec3 toPosition, float duration, eSpace relativeTo,
                          Curve curve = {}, Callback onFinished = nullptr);
    static Routine RotateIt(Ref<Transform> it, Quat toRotation, float duration, eSpace relativeTo,
                            Curve curve = {}, Callback onFinished = nullptr);
    // To a place that is asked for in every frame; the object stays where it is once there is none.
    static Routine MoveItWorld(Ref<Transform> it, std::function<std::optional<Vec3>()> getPos, float duration,
                               float delay = 0, Curve curve = {}, Callback onFinished = nullptr);

    static Routine Fade(std::function<void(float)> alphaSetter, float startAlpha, float endAlpha, float time,
                        Curve animCurve = {}, float startDelay = 0, Callback finishedAction = nullptr);
    static Routine IntCounter(std::function<void(int)> intSetter, int startInt, int endInt, float time,
                              Curve animCurve = {}, float startDelay = 0, Callback finishedAction = nullptr);
    // Applies its start value after the delay.
    static Routine FloatCounter(std::function<void(float)> floatSetter, float startFloat, float endFloat,
                                float time, Curve animCurve = {}, float startDelay = 0,
                                Callback finishedAction = nullptr, bool roundToInt = false);

    // Of a widget or panel. Only FadeCR calls its callback also when that is gone on the way.
    static Routine FadeCR(Ref<UIRect> target, float startAlpha, float endAlpha, float time,
                          Curve animCurve = {}, float startDelay = 0, Callback finishedAction = nullptr);
    static Routine FadeInCR(Ref<UIRect> widget, float finalAlpha, float duration,
                            Callback onFinished = nullptr);
    static Routine FadeOutCR(Ref<UIRect> widget, float duration, Callback onFinished = nullptr);

    static Routine Tint(Ref<SpriteRenderer> sprite, Color startColor, Color endColor, float time,
                        Curve animCurve = {}, float startDelay = 0);

    // Lets the toolkit's spring draw the object from one local place to another. The threshold is a squared distance.
    static Routine SpringCR(Ref<Transform> target, Vec3 startP, Vec3 endP, float strength, float threshold);

    static Seconds Wait(float seconds) { return {seconds}; }

    // Turns and moves the object at random around the pose it had after the delay, and puts it back.
    static Routine Shake(Ref<Transform> transform, ShakeParams args, float shakeModifier = 1,
                         bool useWorldRot = false, Callback onFinished = nullptr);
    // Sways a group sideways around a local x of 0.
    static Routine Shake(std::vector<Ref<Transform>> transforms, float magnitude, float frequency, float time,
                         Curve magnitudeCurve = {}, Curve frequencyCurve = {}, float startDelay = 0);
    static float ShakeXOffsetCalculation(float elapsed, float time, float magnitude, float frequency,
                                         const Curve& magnitudeCurve, const Curve& frequencyCurve,
                                         float& phase);
    // A quick jitter in unscaled time. Calls onFinished also when the object is gone on the way.
    static Routine ShakeIt(Ref<Transform> it, Vec2 amount, float duration, Callback onFinished = nullptr);
    static Routine ShakeIt(Ref<Transform> it, float amount, float duration, Callback onFinished = nullptr);
    // Alternates between both values, slower and slower, and ends with endAlpha.
    static Routine RetroAlphaFlicker(std::function<void(float)> setAlphaCallback, float startAlpha,
                                     float endAlpha, float maxFlickerTime, float time, Curve animCurve = {},
                                     Callback onFinished = nullptr, float startDelay = 0);
};
