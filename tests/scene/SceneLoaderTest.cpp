/*
 * Loads, moves, unloads and reloads scenes, and watches through Stage::trace when their objects
 * come and go. A load only starts with SceneLoader::Load; frames have to run until isDone is set.
 * Stage notes at its creation whether its link to another object is already usable, which shows
 * whether the scene was complete by then.
 */
#include "engine/scene/SceneLoader.hpp"
#include "engine/Run.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"
#include "tests/NewCalls.hpp"
#include "tests/scene/TestContent.hpp"
#include <doctest/doctest.h>

struct Stage : Component {
    Ref<Stage> other;
    std::vector<Ptr<Template>> props;
    static inline std::string trace;

    void OnCreated() override {
        // A "+" needs the linked Stage and its object to exist already. Host and Gate link to each
        // other, so both get it only if links are set before the first OnCreated.
        trace += object->name + (other && other->object ? "+ " : "- ");
        for (const auto& prop : props) prop->Instantiate(transform);
    }
    void OnDestroyed() override { trace += object->name + " ends "; }
};
KV_RECORD(Stage, Component, other, props)

static const char* HUB = R"(
    <scene>
        <obj name="Host"> <Stage other="#Arena/Gate" props="Prop, Prop"/> </obj>
        <obj name="Arena"> <obj name="Gate"> <Stage other="#Host"/> </obj> </obj>
    </scene>)";

TEST_CASE("a scene appears at once, and hands over its objects") {
    // When a TestContent goes, its destructor unloads the scenes, and their Stages still write to
    // trace after the test has cleared it.
    Stage::trace.clear();
    TestContent content;
    content.Write("Prop.xml", "<obj/>");
    content.Write("Scenes/Hub.xml", HUB);
    content.Write("Scenes/Work.xml", "<scene> <obj name='Kit'> <Stage/> </obj> </scene>");

    const auto hub = SceneLoader::Load("Hub", false);
    CHECK_FALSE(hub->isDone);
    while (!hub->isDone) RunFrame();
    CHECK(std::exchange(Stage::trace, {}) == "Host+ Gate+ ");
    CHECK(&Scene::Active() == hub->scene);

    const auto work = SceneLoader::Load("Work", true);
    const auto missing = SceneLoader::Load("Missing", true);
    while (!missing->isDone) RunFrame();
    // A load that fails still gets done, but without a scene, so waiting on isDone ends either
    // way.
    CHECK_FALSE(missing->scene);
    REQUIRE(work->scene == Scene::Find("Work"));
    CHECK(&Scene::Active() == hub->scene);
    const Ref<SceneObject> kit = work->scene->Roots()[0];
    // Kit has to move before Work is unloaded, or it would be destroyed with it.
    hub->scene->MoveHere(*kit);
    SceneLoader::Unload(*work->scene);
    RunFrame();
    CHECK_FALSE(Scene::Find("Work"));
    CHECK(kit);

    SceneLoader::ReloadActive();
    CHECK(std::exchange(Stage::trace, {}) == "Kit- ");
    RunFrame();
    // The old scene ends completely before the new one is created, last root first. Kit had joined
    // last, and it does not come back because Hub.xml lacks it.
    CHECK(Stage::trace == "Kit ends Gate ends Host ends Host+ Gate+ ");
    Stage::trace.clear();
}

TEST_CASE("twenty reloads end with the same objects and bytes") {
    TestContent content;
    content.Write("Prop.xml", "<obj> <obj name='Leaf'> <Stage/> </obj> </obj>");
    content.Write("Scenes/Hub.xml", HUB);
    SceneLoader::Load("Hub", false);
    RunFrame();
    int objects = 0;
    size_t bytes = 0;
    // The first rounds let buffers such as trace reach their full capacity. Round 1 then gives the
    // baseline for the rest.
    for (int round = 0; round < 20; ++round) {
        SceneLoader::ReloadActive();
        Assets::UnloadUnused();
        RunFrame();
        RunFrame();
        Stage::trace.clear();
        if (round == 1)
            objects = Object::LivingCount(), bytes = AllocatedBytes();   // lists have grown by now
    }
    CHECK(Object::LivingCount() == objects);
    CHECK(AllocatedBytes() <=
          bytes + 64);   // the heap may hand out a slightly larger block for the same wish
}
