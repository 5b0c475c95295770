/*
 * Checks that KivObjectPooling reuses objects made from a template, with pools reached by template
 * or by a name. PoolGame writes the template, loads it and supplies the frames in which delayed
 * calls and destruction take effect. The pools are static, so each fixture clears them when it
 * ends.
 */
#include "content/KivObjectPooling.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"
#include "tests/library/GameFrames.hpp"
#include "tests/scene/TestContent.hpp"
#include "ui/KivCmp.hpp"
#include <doctest/doctest.h>

struct Ball : Component {};
struct CmpBall : KivCmp {};
KV_RECORD(Ball, Component)
KV_RECORD(CmpBall, KivCmp)

struct PoolGame : GameFrames {
    PoolGame() {
        content.Write("UI/Ball.xml", "<obj><Ball/></obj>");
        ball = Assets::Load<Template>("UI/Ball");
    }
    // Runs before the members and the base are destroyed, so the pooled objects go while the
    // template and the game still exist.
    ~PoolGame() { KivObjectPooling::StaticCleanup(); }
    TestContent content;
    Ptr<Template> ball;
};

TEST_CASE("what is handed back is used again, the one that waited longest first") {
    PoolGame game;
    std::vector<Ref<Ball>> balls =
        KivObjectPooling::SpawnFill<Ball>(game.ball, Vec3(0), Quat(1, 0, 0, 0), 3, false);
    CHECK_FALSE(balls[0]->object->IsActive());
    CHECK(balls[0]->object->name == "Ball");
    // Handing back an object that already waits must not queue it twice, or the third spawn below
    // would return balls[0] again. The destroyed balls[1] is passed over.
    KivObjectPooling::Despawn(balls[0]);   // is there already
    balls[1]->object->DestroyNow();

    CHECK(KivObjectPooling::Spawn<Ball>(game.ball, {1, 2, 3}) == balls[0]);
    CHECK(balls[0]->object->IsActive());
    CHECK(balls[0]->transform->Position() == Vec3(1, 2, 3));
    CHECK(KivObjectPooling::Spawn<Ball>(game.ball) == balls[2]);
    const auto made = KivObjectPooling::Spawn<Ball>(game.ball);
    CHECK(made);
    CHECK(made != balls[0]);
    CHECK_FALSE(KivObjectPooling::Spawn<Ball>(nullptr));

    KivObjectPooling::DespawnDelay(made, 0.1f);
    KivObjectPooling::DespawnDelay(balls[0], 0.1f);
    KivObjectPooling::Despawn(made);
    // This takes made, the one object waiting. The delay set earlier still holds for it, so it is
    // inactive again after ten frames.
    KivObjectPooling::Spawn<Ball>(game.ball);   // taken again before the delay is over
    game.Run(10);
    CHECK_FALSE(made->object->IsActive());
    KivObjectPooling::DestroyAll([](Component&) { return true; });
    game.Run(1);
    CHECK_FALSE(made);
    // DestroyAll reaches waiting objects; this one was spawned and not handed back, so it
    // survives.
    CHECK(balls[2]);
}

TEST_CASE("opening and closing a hundred times makes the objects once") {
    PoolGame game;
    int living = 0;
    for (int i = 0; i < 100; ++i) {
        const auto object = KivObjectPooling::Spawn(game.ball, "ball", Vec3(0), Quat(1, 0, 0, 0));
        const auto part = KivObjectPooling::Spawn<CmpBall>("CmpBall", game.ball);
        game.Run(1);
        KivObjectPooling::Despawn(object, "ball");
        KivObjectPooling::Despawn(part, "CmpBall");
        // The first round has to create the objects, so its count is the level that the other 99
        // must keep.
        if (i == 0) living = Object::LivingCount();
    }
    CHECK(Object::LivingCount() == living);
    Ref<SceneObject> pooled;
    CHECK(KivObjectPooling::TrySpawnPooled("ball", pooled));
    // Takes from the pool without ever creating, so the second call finds it empty.
    CHECK_FALSE(KivObjectPooling::TrySpawnPooled("ball", pooled));
    KivObjectPooling::Despawn(pooled);
    KivObjectPooling::StaticCleanup();
    CHECK_FALSE(KivObjectPooling::TrySpawnPooled("ball", pooled));
}
