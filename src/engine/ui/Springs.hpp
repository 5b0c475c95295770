#pragma once
#include "engine/scene/Component.hpp"

// Moves its object to a place by shares of the way that is left: fast, then slow, the same at any frame rate.
class Spring : public Component {
public:
    Vec3 target{0};   // local
    float strength = 10;
    float threshold = 0;   // squared distance that counts as arrived; 0: a small share of the whole way
    std::function<void()> onFinished;   // once

    void OnEnabled() override { arrived = 0; }
    void Update() override;

protected:
    virtual void MoveTo(Vec3 place) = 0;

private:
    float arrived = 0;   // threshold in use
};

class SpringPosition : public Spring {
public:
    // Replaces all that an earlier one on this object was told.
    static Ref<SpringPosition> Begin(SceneObject& object, Vec3 target, float strength);

protected:
    void MoveTo(Vec3 place) override;
};

// Moves a panel, and its window the other way: what it shows scrolls.
class SpringPanel : public Spring {
public:
    static Ref<SpringPanel> Begin(SceneObject& object, Vec3 target, float strength);

protected:
    void MoveTo(Vec3 place) override;
};

// Share of the way that a spring of that strength covers in that time.
inline float SpringShare(float strength, float dt) { return 1 - std::exp(-strength * dt); }
