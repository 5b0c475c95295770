#include "core/AnimatorExtensions.hpp"
#include "core/BoundsExtensions.hpp"
#include "core/CameraExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Scene.hpp"
#include <doctest/doctest.h>

TEST_CASE("showing and hiding changes the object's own switch only") {
    const auto parent = SceneObject::Make("parent");
    const auto child = SceneObject::Make("child", parent->transform);
    CHECK_FALSE(SetActiveTo(child, true));
    CHECK(SetActiveTo(parent, false));
    CHECK_FALSE(SetActiveTo(child, true));   // still on under a hidden parent
    CHECK(IsActive(child->transform));
    SetChildrenActive(parent->transform, false);
    CHECK_FALSE(IsActive(child->transform));
    SetLayerRecursive(parent, "UI");
    CHECK(child->layer == 1);

    const auto gone = child->transform;
    child->DestroyNow();
    CHECK_FALSE(IsActive(gone));
    SetEnabledTo(gone, false);
    CHECK_FALSE(GetComponentSafe<Transform>(child));
    CHECK_THROWS_AS(Show(gone), NoneError);
    Scene::UnloadAll();
}

TEST_CASE("changing one axis of a place keeps the others") {
    const auto parent = SceneObject::Make("parent")->transform;
    parent->SetLocalPosition({10, 20, 30});
    const auto t = SceneObject::Make("child", parent)->transform;
    const auto at = [&](float x, float y, float z) {
        return glm::distance(t->LocalPosition(), {x, y, z}) < 1e-5f;
    };
    t->SetLocalPosition({2, 3, 4});
    SetLocalXDirection(t, -3);
    CHECK(at(-2, 3, 4));
    SetLocalXDirection(t, 0);
    CHECK(at(2, 3, 4));
    SetXY(t, 0, 0);
    CHECK(at(-10, -20, 4));
    ModWorldX(t, 1);
    CHECK(at(-9, -20, 4));
    CHECK(LocalYRelativeTo(t, parent) == 0);

    parent->SetLocalScale({-2, 1, 1});
    const Bounds box{{1, 0, 0}, {1, 2, 3}};
    CHECK(TransformBounds(parent, box) == Bounds{{8, 20, 30}, {2, 2, 3}});
    CHECK(InverseTransformBounds(TransformBounds(parent, box), parent) == box);
    CHECK(InverseTransformBoundsToLocal(TransformBounds(parent, box), parent) == box);
    Scene::UnloadAll();
}

TEST_CASE("what a camera sees of the world") {
    const auto camera = SceneObject::Make("camera")->AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->transform->SetPosition({100, 50, -10});
    const Bounds seen = GetWorldBounds(camera);
    CHECK(glm::distance(seen.center, Vec3(100, 50, 0)) < 1e-3f);
    CHECK(seen.extents == Vec3(5 * camera->Aspect(), 5, 0));
    Scene::UnloadAll();
}

TEST_CASE("time that is left of an animation") {
    const auto animator = SceneObject::Make("chest")->AddComponent<Animator>();
    animator->clips = {{"Open", 2, {}}, {"Shine", 0.5f, {}}};
    animator->states = {{"Open", "Open", false, "", ""}, {"Shine", "Shine", true, "", ""}};
    CHECK(GetAnimationTime(animator, "Shine") == 0.5f);
    CHECK(GetAnimationTime(animator, "Burn") == 0);
    struct Case {
        const char* state;
        float seconds, left;
    };
    const Case cases[] = {{"Open", 0, 2}, {"Open", 1.5f, 0.5f}, {"Open", 3, 0}, {"Shine", 0.6f, 0.4f}};
    for (const Case& c : cases) {
        CAPTURE(c.seconds);
        animator->Play(c.state);
        Clock::dt = c.seconds;
        Animator::UpdateAll();
        CHECK(TimeUntilCurrentStateEnds(animator) == doctest::Approx(c.left));
    }
    Reset(animator);
    Animator::UpdateAll();
    CHECK(animator->StateName() == "Open");
    CHECK(TimeUntilCurrentStateEnds(animator) == 2);
    Scene::UnloadAll();
}
