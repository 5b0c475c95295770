/*
 * Records component callbacks as text and compares it, to pin down in which order and in which
 * frame they come. Tracer appends to the shared trace, and TakeTrace hands the text over and
 * empties it. Creation and enabling happen inside SetActive, while start, update and the effect of
 * Destroy wait for RunFrame. Because trace outlives a test case, what a test leaves in it would
 * show up in the next comparison.
 */
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"
#include "tests/LoggedLines.hpp"
#include "tests/scene/TestContent.hpp"
#include <doctest/doctest.h>

static std::string trace;

static std::string TakeTrace() { return std::exchange(trace, {}); }

struct Tracer : Component {
    void Note(const char* what) { trace += object->name + what + " "; }
    void OnCreated() override { Note("+"); }
    void OnEnabled() override { Note(" on"); }
    void OnDisabled() override { Note(" off"); }
    void OnStarted() override { Note(" start"); }
    void Update() override { Note(" update"); }
    void OnDestroyed() override { Note("-"); }
};
KV_RECORD(Tracer, Component)

TEST_CASE("components hear of their life in a fixed order") {
    TestContent content;
    content.Write("A.xml", R"(
        <obj active="0"> <Tracer/>
            <obj name="b"> <Tracer enabled="0"/> </obj>
            <obj name="c" active="0"> <Tracer/> </obj>
        </obj>)");
    auto root = Assets::Load<Template>("A")->Instantiate();
    root->name = "a";
    auto hidden = root->transform->Find("c")->object;
    auto tracer = root->GetComponent<Tracer>();
    CHECK(TakeTrace() == "");

    // The Tracer of b is switched off, so b is created but not enabled. c is inactive itself and
    // hears nothing until it is activated below.
    root->SetActive(true);
    CHECK(TakeTrace() == "a+ b+ a on ");
    RunFrame();
    CHECK(TakeTrace() == "a start a update ");
    hidden->SetActive(true);
    CHECK(TakeTrace() == "c+ c on ");
    // c leaves the tree before root is destroyed, which is why it lives on until UnloadAll.
    hidden->transform->SetParent({});
    CHECK(TakeTrace() == "");

    // Destroy takes effect late in the next frame: a still updates once, and the Ref is empty only
    // afterwards. b gets no "off", since it was never on.
    root->Destroy();
    CHECK(tracer);
    RunFrame();
    CHECK(TakeTrace() == "c start a update c update a off a- b- ");
    CHECK_FALSE(tracer);
    CHECK_THROWS_AS(tracer->Note("?"), NoneError);
    Scene::UnloadAll();
    CHECK(TakeTrace() == "c off c- ");
}

struct LastWords : Component {
    static inline int steps = 0;
    void OnDestroyed() override {
        object->AddComponent<Tracer>();
        SceneObject::Make("smoke", transform)->AddComponent<Tracer>();
        StartRoutine(CountCR());
    }
    Routine CountCR() {
        // The first pass yields before ++steps, so steps counts resumptions and stays 0 as long as
        // the routine is never resumed.
        for (;; ++steps) co_yield NextFrame{};
    }
};
KV_RECORD(LastWords, Component)

TEST_CASE("what is made in somebody's last words stays idle") {
    const auto object = SceneObject::Make("object");
    const auto component = object->AddComponent<LastWords>();
    // doctest runs the test case anew for each SUBCASE. steps is not reset in between, so its
    // check covers both runs.
    SUBCASE("of an object") { object->Destroy(); }
    SUBCASE("of a component") {
        component->Destroy();
        RunFrame();
        TakeTrace();
        object->Destroy();
    }
    RunFrame();
    TakeTrace();
    for (int i = 0; i < 3; ++i) RunFrame();
    CHECK(TakeTrace() == "");
    CHECK(LastWords::steps == 0);
    Scene::UnloadAll();
}

struct Breaking : Component {
    void Update() override { Ref<Component>()->Destroy(); }
};
KV_RECORD(Breaking, Component)

TEST_CASE("an error ends one call alone, also when it cannot be reported") {
    // This hook is added before the one of LoggedLines, so the test also shows that a throwing
    // hook does not keep the line from later ones.
    const int broken = Log::AddMainThreadHook([](auto&&...) { throw std::runtime_error("no room"); });
    LoggedLines lines;
    SceneObject::Make("a")->AddComponent<Breaking>();
    for (int i = 0; i < 2; ++i) {
        RunFrame();
        CHECK(lines.Take() == std::vector<std::string>{"Update: There is no Component"});
    }
    Log::RemoveHook(broken);
    Scene::UnloadAll();
}

TEST_CASE("a world pose survives a new parent, and a scale of 0 gives 0 on the way back") {
    auto parent = SceneObject::Make("parent")->transform;
    parent->SetLocalPosition({1, 2, 3});
    parent->SetLocalEuler({0, 0, 90});
    parent->SetLocalScale({2, 2, 2});
    auto child = SceneObject::Make("child")->transform;
    child->SetLocalPosition({1, 4, 3});
    // The offset (0, 2, 0) turned back by 90 degrees is (2, 0, 0), and divided by the scale 2 it
    // is (1, 0, 0).
    child->SetParent(parent);
    CHECK(glm::distance(child->Position(), Vec3(1, 4, 3)) < 1e-5f);
    CHECK(glm::distance(child->LocalPosition(), Vec3(1, 0, 0)) < 1e-5f);
    CHECK(child->LocalScale().x == doctest::Approx(0.5f));

    parent->SetLocalScale({0, 1, 1});
    // Turned back, the offset has x = 3, and a plain 3 / 0 would be infinite.
    CHECK(parent->ToLocal({5, 5, 5}).x == 0);
}

TEST_CASE("twenty rounds of building and destroying leave nothing behind") {
    // Objects left by earlier tests are counted in, so only growth fails the check.
    const int before = Object::LivingCount();
    for (int round = 0; round < 20; ++round) {
        auto root = SceneObject::Make("root");
        for (int i = 0; i < 10; ++i) SceneObject::Make("leaf", root->transform)->AddComponent<Tracer>();
        RunFrame();
        root->Destroy();
        RunFrame();
        CHECK(Object::LivingCount() == before);
    }
    Scene::UnloadAll();
    TakeTrace();
}
