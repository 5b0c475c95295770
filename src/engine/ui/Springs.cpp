/*
 * Moves an object towards a target a little each frame and switches itself off on arrival. Begin
 * reuses the object's spring or adds one, Update works out the next place, and MoveTo applies it,
 * for panels together with the clip offset and the scroll bars.
 */
#include "engine/ui/Springs.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"

KV_RECORD(Spring, Component, target, strength, threshold)
KV_RECORD(SpringPosition, Spring)
KV_RECORD(SpringPanel, Spring)

constexpr float SMALL_SHARE = 0.00001f;   // of the squared way

template <class T> static Ref<T> BeginSpring(SceneObject& object, Vec3 target, float strength) {
    Ref<T> spring = object.GetComponent<T>();
    if (!spring) spring = object.AddComponent<T>();
    spring->SetEnabled(false);   // what it was told before is over
    spring->target = target;
    spring->strength = strength;
    spring->threshold = 0;
    spring->onFinished = nullptr;
    spring->SetEnabled(true);
    return spring;
}

Ref<SpringPosition> SpringPosition::Begin(SceneObject& object, Vec3 target, float strength) {
    return BeginSpring<SpringPosition>(object, target, strength);
}

Ref<SpringPanel> SpringPanel::Begin(SceneObject& object, Vec3 target, float strength) {
    return BeginSpring<SpringPanel>(object, target, strength);
}

void Spring::Update() {
    const Vec3 from = transform->LocalPosition(), way = target - from;
    // Measured on the first step only, as the way shrinks later: 100 units give 10000 * 0.00001 =
    // 0.1, so it snaps from about 0.3 units away.
    if (threshold > 0)
        arrived = threshold;
    else if (arrived == 0)
        arrived = glm::dot(way, way) * SMALL_SHARE;
    const Vec3 left = way * (1 - SpringShare(strength, Clock::unscaledDt));
    // Far from the origin a step can be too small for a float, and the rest of the way would stay for ever.
    const bool isStuck = Clock::unscaledDt > 0 && target - left == from;
    if (glm::dot(left, left) > arrived && !isStuck) {
        MoveTo(target - left);
        return;
    }
    MoveTo(target);
    // Both the switching off and the emptying of onFinished come before the call, so the callback
    // can begin a new spring on this object without having it stopped or its own callback wiped.
    SetEnabled(false);
    if (const auto finished = std::exchange(onFinished, nullptr)) finished();
}

void SpringPosition::MoveTo(Vec3 place) { transform->SetLocalPosition(place); }

void SpringPanel::MoveTo(Vec3 place) {
    // Has to be taken before the position changes, or the window would not move back.
    const Vec3 moved = place - transform->LocalPosition();
    transform->SetLocalPosition(place);
    if (const auto panel = GetComponent<Panel>()) panel->SetClipOffset(panel->ClipOffset() - Vec2(moved));
    if (const auto view = GetComponent<ScrollView>()) view->UpdateScrollBars();
}
