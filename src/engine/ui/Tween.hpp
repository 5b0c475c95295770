#pragma once
#include "engine/core/Curve.hpp"
#include "engine/scene/Component.hpp"

enum class eTweenStyle { Once, Loop, PingPong };

// Plays a change of something from 0 to 1 over time, forward or back.
class Tween : public Component {
public:
    float duration = 1, delay = 0;   // seconds
    eTweenStyle style = eTweenStyle::Once;
    Curve curve;   // shapes the way; none: straight
    bool unscaled = true;
    std::function<void()> onFinished;

    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Play(bool forward);   // from where it is
    void ResetToBeginning();   // 0 when it plays forward, 1 when it plays back
    void Sample(float at);     // shows that moment

    void OnStarted() override;
    void Update() override;

protected:
    virtual void Apply(float share) = 0;   // may lie beyond 0..1 when the curve overshoots

private:
    float progress = 0, direction = 1, waited = 0;
};

class TweenPosition : public Tween {
public:
    Vec3 from{0}, to{0};   // local

protected:
    void Apply(float share) override;
};

class TweenScale : public Tween {
public:
    Vec3 from{1}, to{1};

protected:
    void Apply(float share) override;
};

class TweenAlpha : public Tween {
public:
    float from = 1, to = 1;

protected:
    void Apply(float share) override;
};
