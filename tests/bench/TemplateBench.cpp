/*
 * Measures how long it takes to make objects from XML templates: a popup whose template must be
 * loaded first, the same popup from a loaded template, and a list of 500 rows. The templates are
 * written as test content before each benchmark. Destroying the objects is kept out of the timing
 * by pausing it.
 */
#include "engine/scene/Template.hpp"
#include "tests/scene/TestContent.hpp"
#include <benchmark/benchmark.h>

// A popup of 150 objects with pictures, texts and touch areas, and the row of a list.
static void WriteTemplates(TestContent& content) {
    const std::string row = R"(
        <obj name="Row" layer="UI"> <Sprite width="300" height="40"/> <BoxCollider2D fit="1"/>
            <obj name="Icon" pos="-100 0"> <Sprite width="32" height="32" depth="2"/> </obj>
            <obj name="Name" pos="20 0"> <Label text="ui_name" width="200" height="30" depth="3"/> </obj>
            <obj name="Button" pos="120 0"> <Sprite width="60" height="30" depth="4"/> <BoxCollider2D fit="1"/> </obj>
            <obj name="Mark" active="0"> <Sprite width="9" height="9"/> </obj>
        </obj>)";
    content.Write("Row.xml", row);
    std::string popup = "<obj name='Popup' layer='UI'> <Panel/>";
    // A row is five objects, itself and four children, so 30 rows give the 150 objects, to which
    // the popup's root is added.
    for (int i = 0; i < 30; ++i) popup += "<use template='Row'/>";
    content.Write("Popup.xml", popup + "</obj>");
}

static void Destroy(const Ref<SceneObject>& object) {
    object->DestroyNow();
    Object::FreeKilled();
}

static void PopupOf150ObjectsFirstTime(benchmark::State& state) {
    TestContent content;
    WriteTemplates(content);
    for (auto _ : state) {
        const auto popup = Assets::Load<Template>("Popup")->Instantiate();
        state.PauseTiming();
        Destroy(popup);
        // Without this the next round would find the template still loaded and measure the same as
        // the benchmark below. The popup goes first, so that it no longer uses what is to be
        // unloaded.
        Assets::UnloadUnused();
        state.ResumeTiming();
    }
}
BENCHMARK(PopupOf150ObjectsFirstTime)->Unit(benchmark::kMillisecond);

static void PopupOf150ObjectsAgain(benchmark::State& state) {
    TestContent content;
    WriteTemplates(content);
    // Holding the template through the loop leaves only the making of objects to be timed.
    const auto popup = Assets::Load<Template>("Popup");
    for (auto _ : state) {
        const auto made = popup->Instantiate();
        state.PauseTiming();
        Destroy(made);
        state.ResumeTiming();
    }
}
BENCHMARK(PopupOf150ObjectsAgain)->Unit(benchmark::kMillisecond);

static void ListOf500Rows(benchmark::State& state) {
    TestContent content;
    WriteTemplates(content);
    const auto row = Assets::Load<Template>("Row");
    for (auto _ : state) {
        const auto list = SceneObject::Make("List");
        // The rows are children of the list, so destroying the list removes all 2500 objects below
        // it.
        for (int i = 0; i < 500; ++i) row->Instantiate(list->transform);
        state.PauseTiming();
        Destroy(list);
        state.ResumeTiming();
    }
}
BENCHMARK(ListOf500Rows)->Unit(benchmark::kMillisecond);
