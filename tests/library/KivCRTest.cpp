/*
 * Plays the tweens of KivCR on scene objects and reads positions, scales, angles and callback
 * traces at chosen frames. Each case first creates a GameFrames, which provides the host that
 * StartCR needs, then starts routines and steps time with Run or Until. StartCR already performs
 * the first step, so results can be checked right after it, and half a second of tween is reached
 * one frame earlier than the plain count. A RoutineHandle turns false once its routine has ended,
 * which the loops and checks rely on.
 */
#include "core/KivCR.hpp"
#include "core/KivBezier2.hpp"
#include "core/ShakeParams.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/Widget.hpp"
#include "tests/library/GameFrames.hpp"
#include <doctest/doctest.h>

// The tolerance grows with the value: about 0.1 around 100, but still 0.001 around 0.
static doctest::Approx Near(float value) { return doctest::Approx(value).epsilon(0.001); }

TEST_CASE("an object moves, scales, turns and fades; slow motion slows all of it but the quick jitter") {
    for (const float timeScale : {1.0f, 0.25f}) {
        CAPTURE(timeScale);
        // Created anew for each speed, so the second pass starts with an empty scene and the
        // destructor has put timeScale back to 1.
        GameFrames game;
        Clock::timeScale = timeScale;
        // dt is computed just before a frame. Without this frame the first step inside StartCR
        // would still use the dt of normal speed.
        game.Run(1);
        const auto hero = SceneObject::Make("hero")->transform, other = SceneObject::Make("other")->transform;
        // Neither counter can produce -1, so a callback that never ran would show up.
        float alpha = -1;
        int coins = -1;
        bool jitterEnded = false;
        const RoutineHandle flows[] = {
            RoutineHost::StartCR(KivCR::Move(hero, {0, 0, 0}, {100, 50, 0}, 1)),
            RoutineHost::StartCR(KivCR::Scale(hero, Vec3(1), Vec3(3), 1)),
            RoutineHost::StartCR(KivCR::RotateIt(hero, FromEuler({0, 0, 90}), 1, eSpace::Self)),
            RoutineHost::StartCR(KivCR::Fade([&](float a) { alpha = a; }, 1, 0, 1)),
            RoutineHost::StartCR(KivCR::IntCounter([&](int c) { coins = c; }, 0, 1000, 1)),
        };
        RoutineHost::StartCR(KivCR::ShakeIt(other, 5, 0.5f, [&] { jitterEnded = true; }));

        // One second of game time takes 60 frames at full speed and 240 at a quarter.
        const int second = int(60 / timeScale);
        // With the start this makes 30 steps of 1/60 s or 120 steps of 1/240 s, both exactly 0.5 s
        // and thus the middle of every tween.
        game.Run(second / 2 - 1);   // the start itself was the first step
        CHECK(hero->LocalPosition().x == Near(50));
        CHECK(hero->LocalPosition().y == Near(25));
        CHECK(hero->LocalScale().y == Near(2));
        CHECK(hero->LocalEuler().z == Near(45));
        CHECK(alpha == Near(0.5f));
        CHECK(coins == 500);
        // The jitter lasts 0.5 s of unscaled time, 30 frames. At full speed it is one frame short
        // of its end here; in slow motion 119 frames have gone by and it ended long ago.
        CHECK(jitterEnded == (second > 60));
        game.Run(1);
        CHECK(jitterEnded);
        CHECK(other->LocalPosition() == Vec3(0));

        // The other half plus two spare frames, so that rounding in the summed time can't leave a
        // tween unfinished.
        game.Run(second / 2 + 2);
        CHECK(hero->LocalPosition().x == Near(100));
        CHECK(hero->LocalScale() == Vec3(3));
        CHECK(hero->LocalEuler().z == Near(90));
        CHECK(alpha == 0);
        CHECK(coins == 1000);
        for (const auto& flow : flows) CHECK_FALSE(flow);
    }
}

TEST_CASE("start values, delays, ends and callbacks of tweens") {
    GameFrames game;
    std::string trace;
    // Tenths as whole numbers keep the trace short and exact: 0.2 is written as "2".
    const auto note = [&](float v) { trace += std::to_string(int(v * 10)) + " "; };
    const auto done = [&] { trace += "done "; };
    // Reading also empties the trace, so each check sees only what happened since the one before.
    const auto take = [&] { return std::exchange(trace, {}); };

    // With no duration and no delay the first value, the last value and the callback all come
    // inside StartCR.
    RoutineHost::StartCR(KivCR::Fade(note, 0.2f, 0.8f, 0, {}, 0, done));
    CHECK(take() == "2 8 done ");
    RoutineHost::StartCR(KivCR::Fade(note, 0.2f, 0.8f, 0, {}, 0.1f, done));
    CHECK(take() == "2 ");
    // A delay of 0.1 s is 6 frames; the seventh absorbs rounding.
    game.Run(7);
    CHECK(take() == "8 done ");
    RoutineHost::StartCR(KivCR::FloatCounter(note, 0.2f, 0.8f, 0, {}, 0.1f, done));
    CHECK(take() == "");   // other than all the others it waits with the first value, too
    game.Run(7);
    CHECK(take() == "2 8 done ");

    const auto object = SceneObject::Make("object");
    const auto t = object->transform;
    const Vec3 a{1, 0, 0}, b{11, 0, 0};
    // Unlike a fade, a move without duration stays at its start and doesn't jump to b, but it
    // still reports that it is done.
    RoutineHost::StartCR(KivCR::Move(t, a, b, 0, {}, false, 0, done));
    CHECK(t->LocalPosition() == a);
    CHECK(take() == "done ");

    // The curve ends at 0.8, so the move ends at 1 + 0.8 * 10 = 9. The flag after the curve hides
    // the object at the end.
    const Vec2 points[] = {{0, 0}, {1, 0.8f}};
    game.Until(RoutineHost::StartCR(KivCR::Move(t, a, b, 0.1f, Curve::Smooth(points), true, 0, done)));
    CHECK(t->LocalPosition().x == Near(9));   // 80 % of the way, as the curve says
    CHECK_FALSE(object->IsActive());
    CHECK(take() == "done ");

    CHECK_FALSE(KivCR::Pop(t, 0.1f, 0.1f));   // hidden
    object->SetActive(true);
    t->SetLocalScale({-2, 3, 4});
    const RoutineHandle pop = KivCR::Pop(t, 10, 0.1f);
    // The sign of the old x scale is kept, so a mirrored object stays mirrored, but its size of 2
    // is not.
    CHECK(t->LocalScale().x == Near(-1.1f));
    // Left running for its 10 seconds, it would go on scaling the object during the steps below.
    RoutineHost::StopCR(pop);

    RoutineHost::StartCR(KivCR::Move(t, a, b, 1, {}, false, 0, done, [] { return true; }));
    CHECK(take() == "");   // stopped by its own question
    game.Until(RoutineHost::StartCR(KivCR::MoveAlongBezier(t, {a, b, 0, 5}, 0.1f, {}, 0, done)));
    CHECK(t->LocalPosition() == b);
    take();

    int asked = 0;
    // The target exists for two questions and is gone at the third. The move then ends early where
    // it stands, but still calls done.
    const auto vanishing = [&]() -> std::optional<Vec3> {
        return ++asked < 3 ? std::optional(b) : std::nullopt;
    };
    t->SetPosition(a);
    game.Until(RoutineHost::StartCR(KivCR::MoveItWorld(t, vanishing, 1, 0, {}, done)));
    // 10 units in one second are about 0.17 per frame, so two steps leave x well below 2.
    CHECK(t->Position().x < 2);
    CHECK(take() == "done ");

    RoutineHost::StartCR(KivCR::Move(t, a, b, 1, {}, false, 0, done));
    RoutineHost::StartCR(KivCR::MoveIt(t, b, 1, eSpace::World, {}, [&] { trace += "gone "; }));
    object->DestroyNow();
    game.Run(2);
    CHECK(take() == "gone ");   // only this kind answers for a destroyed object
}

TEST_CASE("a shake stays within its limits and puts the object back") {
    GameFrames game;
    struct Case {
        std::string_view what;
        bool smooth, onZ;
        float move;
    };
    const Case cases[] = {
        {"turn only", false, false, 0},   {"turn and move", false, false, 2},      {"smooth", true, false, 2},
        {"in the plane", false, true, 0}, {"in the plane, smooth", true, true, 0},
    };
    const auto t = SceneObject::Make("shaken")->transform;
    // Neither position nor rotation is zero, so a shake that ended at the origin instead of the
    // old place would be noticed.
    const Vec3 position{3, 4, 5};
    t->SetLocalPosition(position);
    t->SetLocalEuler({10, 20, 30});
    const Quat rotation = t->LocalRotation();
    for (const Case& c : cases) {
        INFO(c.what);
        ShakeParams args;
        args.time = 0.5f;
        args.shakeAmount = 10;
        args.smoothShake = c.smooth;
        args.smoothAmount = 30;
        args.posSmoothTime = 0.1f;
        args.shakeOnZAxis = c.onZ;
        args.posShakeAmount = c.move;
        bool finished = false;
        const auto shake = RoutineHost::StartCR(KivCR::Shake(t, args, 0.5f, false, [&] { finished = true; }));
        // Looks at 20 of about 30 frames, while the shake is in full swing; Until runs the rest.
        for (int frame = 0; shake && frame < 20; ++frame) {
            const Vec3 angles = t->LocalEuler(), moved = t->LocalPosition() - position;
            if (c.onZ) {
                // Angles come back as 0 to 360, so 359 has to count as 1 away from zero. In the
                // plane x and y are held at 0, not at the 10 and 20 the object had.
                CHECK(std::min(angles.x, 360 - angles.x) + std::min(angles.y, 360 - angles.y) < 0.01f);
            } else if (!c.smooth) {
                // An amount of 10 is the whole width, 5 to either side of the object's own angle;
                // 0.01 is left for rounding. The turn around z is 0 meanwhile.
                CHECK(std::abs(angles.x - 10) <= 5.01f);
                CHECK(std::abs(angles.y - 20) <= 5.01f);
                CHECK(std::min(angles.z, 360 - angles.z) < 0.01f);
            }
            CHECK(glm::length(Vec2(moved)) <= c.move);
            // Smooth movement puts z at 0, which is 5 below where it started.
            if (c.smooth && c.move > 0) CHECK(moved.z == -5);
            game.Run(1);
        }
        game.Until(shake);
        CHECK(finished);
        CHECK(t->LocalPosition() == position);
        // Exact comparison is right here, as the stored values are put back rather than computed.
        CHECK(t->LocalRotation() == rotation);
    }
}

TEST_CASE("a group sways around 0 and returns; a flicker alternates and ends on its last value") {
    GameFrames game;
    const auto t = SceneObject::Make("swaying")->transform;
    t->SetLocalPosition({3, 1, 2});
    const auto sway = RoutineHost::StartCR(KivCR::Shake({t}, 1, 20, 0.5f));
    float farthest = 0;
    // The first reading comes right after the start. An object still at x = 3 would be the
    // farthest, so the first step must already place it around 0.
    for (; sway; game.Run(1)) farthest = std::max(farthest, std::abs(t->LocalPosition().x));
    CHECK(farthest == doctest::Approx(2 / PI).epsilon(0.02));
    CHECK(t->LocalPosition() == Vec3(3, 1, 2));
    // The sine is at its top here, so this is the same limit of 2 / PI that the swaying object
    // reaches.
    float phase = PI / 2;
    CHECK(KivCR::ShakeXOffsetCalculation(1, 1, 1, 0, {}, {}, phase) == Near(2 / PI));

    std::string alphas;
    // A length of 4.5 frames falls between two frames, so rounding can't add or drop a value at
    // the end.
    game.Until(RoutineHost::StartCR(
        KivCR::RetroAlphaFlicker([&](float a) { alphas += a > 0 ? '1' : '0'; }, 1, 0, 0, 4.5f / 60)));
    CHECK(alphas == "101010");
}

TEST_CASE("parts of the interface fade and spring, and nobody waits for one that is gone") {
    GameFrames game;
    const auto object = SceneObject::Make("part");
    const auto widget = object->AddComponent<Widget>();
    int finished = 0;
    const auto done = [&] { ++finished; };
    widget->SetAlpha(0.6f);
    const auto fade = RoutineHost::StartCR(KivCR::FadeOutCR(widget, 0.5f, done));
    // With the start this is 15 of 30 steps. The fade begins at the current 0.6 and not at 1, so
    // half of it leaves 0.3.
    game.Run(14);
    CHECK(widget->Alpha() == Near(0.3f));
    game.Until(fade);
    CHECK(widget->Alpha() == 0);
    CHECK(finished == 1);

    const auto spring =
        RoutineHost::StartCR(KivCR::SpringCR(object->transform, {0, 0, 0}, {500, 0, 0}, 14, 20));
    CHECK(game.Until(spring) < 60);
    CHECK(object->transform->LocalPosition() == Vec3(500, 0, 0));
    // Much weaker than the first spring, so it would take longer than a frame by itself. The
    // spring begun next on the same object takes its place, and the waiting routine ends at once.
    const auto replaced =
        RoutineHost::StartCR(KivCR::SpringCR(object->transform, {0, 0, 0}, {500, 0, 0}, 1, 20));
    SpringPosition::Begin(*object, {0, 0, 0}, 1);
    CHECK(game.Until(replaced) == 1);

    RoutineHost::StartCR(KivCR::FadeCR(widget, 1, 0, 1, {}, 0, done));
    RoutineHost::StartCR(KivCR::FadeInCR(widget, 1, 1, done));
    object->DestroyNow();
    game.Run(2);
    CHECK(finished == 2);   // the first of the two answers in every case
}
