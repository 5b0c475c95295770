/*
 * Checks the helper functions for scene objects, transforms, colliders, cameras and animators
 * against small scenes built in each test. Expected places and sizes are worked out by hand from
 * the parent's position and scale, so changing a number in the setup changes the results further
 * down. Steps within a test build on each other. Only the tests of destruction by name and of the
 * transform's flows need simulated frames; the animator test sets Clock::dt itself.
 */
#include "GameFrames.hpp"
#include "core/AnimatorExtensions.hpp"
#include "core/BoundsExtensions.hpp"
#include "core/CameraExtensions.hpp"
#include "core/KivUtils.hpp"
#include "core/PhysicsExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/Scene.hpp"
#include <doctest/doctest.h>

TEST_CASE("showing and hiding changes the object's own switch only") {
    const auto parent = SceneObject::Make("parent");
    const auto child = SceneObject::Make("child", parent->transform);
    // SetActiveTo returns whether the object's own switch changed: the child is on already, so
    // this gives false, while switching the parent off below gives true.
    CHECK_FALSE(SetActiveTo(child, true));
    CHECK(SetActiveTo(parent, false));
    CHECK_FALSE(SetActiveTo(child, true));   // still on under a hidden parent
    CHECK(IsActive(child->transform));
    SetChildrenActive(parent->transform, false);
    CHECK_FALSE(IsActive(child->transform));
    SetLayerRecursive(parent, "UI");
    CHECK(child->layer == 1);

    // The transform pointer is kept beyond the object's end on purpose. IsActive, SetEnabledTo and
    // GetComponentSafe accept a destroyed target, while Show throws NoneError.
    const auto gone = child->transform;
    child->DestroyNow();
    CHECK_FALSE(IsActive(gone));
    SetEnabledTo(gone, false);
    CHECK_FALSE(GetComponentSafe<Transform>(child));
    CHECK_THROWS_AS(Show(gone), NoneError);
}

TEST_CASE("changing one axis of a place keeps the others") {
    const auto parent = SceneObject::Make("parent")->transform;
    parent->SetLocalPosition({10, 20, 30});
    const auto t = SceneObject::Make("child", parent)->transform;
    const auto at = [&](float x, float y, float z) {
        return glm::distance(t->LocalPosition(), {x, y, z}) < 1e-5f;
    };
    t->SetLocalPosition({2, 3, 4});
    // Only the sign of the argument counts, and the distance from zero stays: -3 turns x from 2
    // into -2, and 0 counts as positive.
    SetLocalXDirection(t, -3);
    CHECK(at(-2, 3, 4));
    SetLocalXDirection(t, 0);
    CHECK(at(2, 3, 4));
    SetLocalZDirection(t, -1);
    CHECK(at(2, 3, -4));
    // The z of -4 plus 8 gives 4. SetXY then takes world coordinates, so under a parent at (10,
    // 20, 30) the world place (0, 0) becomes (-10, -20) locally, with z untouched.
    IncLocalZ(t, 8);
    SetXY(t, 0, 0);
    CHECK(at(-10, -20, 4));
    ModWorldX(t, 1);
    CHECK(at(-9, -20, 4));
    CHECK(LocalYRelativeTo(t, parent) == 0);
    // The child is now at world (1, 0, 34). Equal lower and upper corners still contain it, so the
    // edges belong to the box, and z is ignored.
    CHECK((InBounds2D(t, {1, 0, 99}, {1, 0, 99}) && !InBounds2D(t, {2, 0, 0}, {3, 1, 99})));

    // A negative scale mirrors the centre but must leave the extents positive: the centre's x
    // becomes 10 - 2 * 1 = 8, and the half width 2 * 1 = 2.
    parent->SetLocalScale({-2, 1, 1});
    const Bounds box{{1, 0, 0}, {1, 2, 3}};
    CHECK(TransformBounds(parent, box) == Bounds{{8, 20, 30}, {2, 2, 3}});
    CHECK(InverseTransformBounds(TransformBounds(parent, box), parent) == box);
    CHECK(InverseTransformBoundsToLocal(TransformBounds(parent, box), parent) == box);
}

TEST_CASE("what lies in a circle or a polygon") {
    const auto t = SceneObject::Make("shapes")->transform;
    t->SetLocalPosition({10, 0, 5});
    t->SetLocalScale({2, 2, 1});
    const auto circle = t->object->AddComponent<CircleCollider2D>();
    // Radius and offset are local: with scale 2 and position (10, 0) the circle has its centre at
    // (12, 0) and radius 2. The point (13.9, 1.9) lies in its bounding square, but about 2.7 from
    // the centre.
    Set(circle, 1, {1, 0});
    CHECK((circle->Contains({13.9f, 0}) && !circle->Contains({13.9f, 1.9f})));
    const auto arrow = t->object->AddComponent<PolygonCollider2D>();
    // In the world the corners are (10, 0), (14, 4), (10, 2) and (6, 4). At x = 12 the arrow
    // reaches from y = 2 to y = 3, so 2.5 is inside; at x = 10 it ends at y = 2.
    arrow->points = {{0, 0}, {2, 2}, {0, 1}, {-2, 2}};
    CHECK((arrow->Contains({12, 2.5f}) && !arrow->Contains({10, 2.5f})));   // not in its notch
    CHECK(arrow->WorldBounds() == Bounds{{10, 2, 5}, {4, 2, 0}});
}

TEST_CASE("what a camera sees of the world") {
    const auto camera = SceneObject::Make("camera")->AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->transform->SetPosition({100, 50, -10});
    const Bounds seen = GetWorldBounds(camera);
    // GetWorldBounds puts the centre on the plane z = 0, whereas GetCameraBounds below keeps the
    // camera's own z of -10.
    CHECK(glm::distance(seen.center, Vec3(100, 50, 0)) < 1e-3f);
    CHECK(seen.extents == Vec3(5 * camera->Aspect(), 5, 0));
    CHECK(ToWorldMaxX(camera) == doctest::Approx(seen.Max().x));
    CHECK(GetScreenUnitsPerWorldUnit(camera) ==
          doctest::Approx(float(Screen::Height()) / WorldHeight(camera)));
    CHECK(glm::distance(GetCameraBounds(camera, 0).center, {100, 50, -10}) < 1e-3f);
    const auto other = SceneObject::Make("other")->AddComponent<Camera>();
    other->isOrthographic = true;
    // The point's offset from the first camera, (1, 2, 10), is carried over to the second, which
    // stands at the origin.
    CHECK(glm::distance(WorldToCamWorld(camera, other, {101, 52, 0}), {1, 2, 10}) < 1e-3f);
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
    // Open lasts 2 seconds and doesn't loop, so after 3 seconds the rest stops at 0 and isn't
    // negative. Shine loops every 0.5 seconds: after 0.6 it is 0.1 into its second round, with 0.4
    // left.
    const Case cases[] = {{"Open", 0, 2}, {"Open", 1.5f, 0.5f}, {"Open", 3, 0}, {"Shine", 0.6f, 0.4f}};
    for (const Case& c : cases) {
        CAPTURE(c.seconds);
        animator->Play(c.state);
        Clock::dt = c.seconds;
        Animator::UpdateAll();
        CHECK(TimeUntilCurrentStateEnds(animator) == doctest::Approx(c.left));
    }
    CHECK((GetNumTimesPlayed(animator, "Shine") == 1 && GetNumTimesPlayed(animator, "Open") == 0));
    CHECK(TimeSinceStateStarted(animator) == doctest::Approx(0.1f));   // of this round
    Reset(animator);
    // Clock::dt was last set to 0.6, yet the full 2 seconds of Open are left: the update after a
    // Reset enters the first state at its beginning.
    Animator::UpdateAll();
    CHECK(animator->StateName() == "Open");
    CHECK(TimeUntilCurrentStateEnds(animator) == 2);
}

TEST_CASE("finding, making and destroying by name and path") {
    GameFrames frames;
    const auto root = CreateGo("Root"), deep = GetOrAddChildAtPath(root, "A/X"), own = AddChild(root, "X");
    CHECK(GetOrAddChildAtPath(root, "A/X") == deep);
    // The recursive search goes down into A before it looks at the later direct child, so it finds
    // the deeper X. Without recursion only direct children count.
    CHECK((GetChild(root, "X", true) == deep && GetChild(root, "X") == own));
    CHECK_THROWS_WITH(GetChildAtPath(root, "A/Missing"), "child wasn't found at path `A/Missing`");
    CHECK_FALSE(GetChildAtPath(root, "A//X", false));
    // A parent path is read upwards, starting with the nearest parent.
    CHECK(GetParentAtPath(deep, "A/Root") == root);
    GetOrAddParentAtPath(root, "Holder");
    CHECK(GetParentsString(deep->transform) == "Holder.Root.A.X");

    const auto box = CreateGoWithMb<BoxCollider2D>("Box", deep->transform);
    box->object->tag = "Target";
    CHECK(GetChildWithTag(root, "Target") == box->object);
    Hide(deep);
    CHECK_FALSE(GetChildWithTag(root, "Target"));
    CHECK(GetComponentInChildRecursive<Collider2D>(root->transform, "Box") ==
          GetComponentInChild<Collider2D>(root, "A/X/Box"));
    CHECK(FindChildRecursive(root->transform, "ROOT", true) == root->transform);
    EnableComponentsEX<Collider2D>(root->transform, false);
    CHECK_FALSE(box->IsEnabled());
    SetAllActiveTo(std::vector{GetDisabled(GetEnabled(box))}, false);
    const auto twin = InstantiateNew(box, {10, 0, 0});
    // The scale is set before the size, as SetSize works in world units: 2 by 4 gives extents of 1
    // and 2 despite the scale. The offset is local, so 1 becomes 2 and moves the centre from 10 to
    // 12.
    SetScale(twin->transform, 2);
    SetSize(twin, 2, 4);
    twin->offset = {1, 0};
    CHECK(GetWorldBounds(twin) == Bounds{{12, 0, 0}, {1, 2, 0}});

    ClearComponents<Collider2D>(root->transform);
    // Destroy takes the object out of its parent's children immediately, but the object itself
    // ends with the next frame.
    Destroy(own);
    CHECK(GetChildren(root).size() == 1);   // at once
    frames.Run(1);
    CHECK((!own && !box && deep));
    ClearChildren(root);
    frames.Run(1);
    CHECK((root && !deep));
}

TEST_CASE("the transform's own flows run on real time and survive its end") {
    GameFrames frames;
    Clock::timeScale = 0;
    const auto t = KivUtils::NewGO<Camera>("Mover")->transform;
    int calls = 0;
    // With a time scale of 0 the move can only finish on real time. The callback adds 1 only if t
    // is inactive, so the count of 1 shows that t is switched off before the callback runs.
    frames.Until(
        RoutineHost::StartCR(Move(t, Vec3(0), Vec3(3), 0.11f, {}, true, 0, [&] { calls += !IsActive(t); })));
    CHECK((t->LocalPosition() == Vec3(3) && calls == 1));
    LookAtOnY(t, Vec3(5, 3, 3));
    CHECK(t->ToWorldDirection({0, 1, 0}).x == doctest::Approx(1));

    const auto moving = RoutineHost::StartCR(Move(t, Vec3(0), Vec3(3), 10, {}, false, 0, [&] { ++calls; }));
    const auto growing = RoutineHost::StartCR(Scale(t, Vec3(0), Vec3(1), 10));
    // Both flows would last 10 seconds. When their target is gone they end early, and the move
    // still calls its callback, which raises calls from 1 to 2.
    t->object->DestroyNow();
    frames.Run(3);
    CHECK((!moving && !growing && calls == 2));
}
