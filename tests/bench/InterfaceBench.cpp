/*
 * Measures the drawing of a large interface in which a tenth of the widgets change in every frame,
 * first alone and then above a crowd of animated skeletons. Both benchmarks build the same
 * widgets, and call Change before drawing so that there is new work each time. The second goes
 * through the camera, which draws the panels by way of a hook, and also reports allocations and
 * draw calls.
 */
#include "BenchWindow.hpp"
#include "SkeletonBench.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/text/Font.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "tests/NewCalls.hpp"
#include <benchmark/benchmark.h>

constexpr int PANELS = 10, WIDGETS = 2000, CHANGING = 200;

// Half of the widgets are labels.
struct BusyInterface {
    std::vector<Ref<Label>> labels;
    std::vector<Ref<Sprite>> sprites;
    int frame = 0;

    BusyInterface() {
        const auto font = Assets::Load<Font>("Fonts/Bitmap");
        Ref<Transform> panel;
        for (int i = 0; i < WIDGETS; ++i) {
            // A new panel starts at every 200th widget (2000 / 10), so widget 0 makes the first
            // one before any widget needs a parent.
            if (i % (WIDGETS / PANELS) == 0)
                panel = SceneObject::Make("Panel")->AddComponent<Panel>()->transform;
            const auto object = SceneObject::Make("Widget", panel);
            // A grid of 40 columns and 50 rows: widget 41 stands in column 1 of row 1, at x = -570
            // and y = -336.
            object->transform->SetLocalPosition({float(i % 40) * 30 - 600, float(i / 40) * 14 - 350, 0});
            if (i % 2 == 0) {
                labels.push_back(object->AddComponent<Label>());
                labels.back()->SetFont(font);
                labels.back()->SetEffect(eTextEffect::Outline, Color::BLACK, {2, 2});
                labels.back()->SetDepth(1);
                labels.back()->SetNumber(i);
            } else {
                sprites.push_back(object->AddComponent<Sprite>());
                sprites.back()->SetSprite("Currency_Coin_Icon");
            }
        }
    }
    ~BusyInterface() {
        // The objects belong to the scene and would outlive the vectors of references; unloading
        // and freeing them keeps them out of the next run.
        Scene::UnloadAll();
        Object::FreeKilled();
    }
    void Change() {
        ++frame;
        for (int i = 0; i < CHANGING / 2; ++i) {
            // Each list holds 1000 widgets, so the steps of 10 reach from index 0 to 990. The
            // number depends on the frame, so no label gets the same text twice in a row.
            labels[size_t(i * 10)]->SetNumber(frame * 7 + i);
            sprites[size_t(i * 10)]->transform->SetLocalPosition({float(frame % 100), float(i), 0});
        }
    }
};

// In every frame 100 numbers change and 100 sprites move; the graphics card's part is not in it.
static void InterfaceOf2000Widgets(benchmark::State& state) {
    // The interface is built outside the loop, so only changing and drawing it is timed.
    BusyInterface interface;
    DrawList list;
    for (auto _ : state) {
        interface.Change();
        list.Begin();
        Panel::DrawAll(list, ~0u);
    }
}
BENCHMARK(InterfaceOf2000Widgets)->Unit(benchmark::kMicrosecond);

// The same interface, and all characters of a battle below it, up to the point where the graphics card takes over.
static void InterfaceOverSkeletons(benchmark::State& state) {
    OpenWindow();
    BusyInterface interface;
    const auto camera = SceneObject::Make("Camera")->AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 360;
    camera->nearPlane = -10;
    const Ptr<SkeletonData> data = BusySkeleton();
    for (int i = 0; i < SKELETONS; ++i) {
        const auto skeleton = SceneObject::Make("Character")->AddComponent<SkeletonAnimation>();
        skeleton->data = data;
        skeleton->animation = "Dance";
        skeleton->Initialize();
    }
    // The clock moves on first, so that the animations advance before the camera draws them.
    const auto draw = [&] {
        Clock::BeginFrame();
        interface.Change();
        SkeletonAnimation::UpdateAll();
        Camera::RenderAll();
    };
    Camera::drawPanels = Panel::DrawAll;
    for (int i = 0; i < 200; ++i) draw();   // every letter has been seen, and every list has grown
    // Taken after the warm-up, so that the allocations of first use do not count as a cost of each
    // frame.
    const size_t newCalls = NewCalls();
    for (auto _ : state) draw();
    state.counters["allocations"] = double(NewCalls() - newCalls) / double(state.iterations());
    const int drawCalls = DrawList::drawCalls;
    // The draw calls come from this one capture after the timed loop, so they need no division by
    // the number of frames.
    Screen::Capture();
    state.counters["drawCalls"] = DrawList::drawCalls - drawCalls;
}
BENCHMARK(InterfaceOverSkeletons)->Unit(benchmark::kMicrosecond);
