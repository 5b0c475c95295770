/*
 * Measures one frame of the idle hub, with its allocations and draw calls. A server of its own and
 * an empty data folder are set up before the scene loads, then frames run until the hub has
 * finished its transition and settled. Only after that are the counters read and the timed loop
 * started.
 */
#include "BenchWindow.hpp"
#include "app/Morvane.hpp"
#include "app/ServerProcess.hpp"
#include "engine/Run.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Settings.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/ui/Panel.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/social/PopupGDPR.hpp"
#include "tests/NewCalls.hpp"
#include "tests/TempFolder.hpp"
#include "ui/KivUI.hpp"
#include <benchmark/benchmark.h>
#include <thread>

constexpr int SETTLING_FRAMES = 400;

static void DrawnFrame() {
    RunFrame();
    Camera::RenderAll();
}

static void Frame() {
    DrawnFrame();
    // The popup would otherwise stay on top of the hub and be measured with it.
    if (KivUI::IsTopUI<PopupGDPR>() && KivUI::GetTopElement()->IsOpen()) KivUI::GetTopElement()->Close();
    std::this_thread::sleep_for(std::chrono::milliseconds(8));
}

// A frame of the hub when nothing happens: up to the point where the graphics driver takes over, or with its work.
static void HubAtRest(benchmark::State& state) {
    const TempFolder folder;
    Files::SetDataFolder(folder.Path());
    ServerProcess server(folder / "server", true);
    Settings::Set("server", server.Url());
    OpenWindow();
    Screen::drawsOnDemand = state.range(0) == 0;
    Camera::drawPanels = Panel::DrawAll;
    Renderer::orderOfPanel = Panel::OrderAround;
    SceneLoader::Load("Game", false);
    while (!ScreenMain::instance || !ScreenMain::instance->NOT_IN_TRANSITION()) Frame();
    // With at least 8 ms of sleep in each, 400 frames give the hub 3.2 seconds or more to settle.
    for (int i = 0; i < SETTLING_FRAMES; ++i) Frame();

    // Both counts are running totals, so their values before the loop are subtracted afterwards
    // and kAvgIterations divides the rest by the number of frames.
    const size_t allocations = NewCalls();
    const int drawCalls = DrawList::drawCalls;
    for (auto _ : state) DrawnFrame();
    using Counter = benchmark::Counter;
    state.counters["allocations"] = Counter(double(NewCalls() - allocations), Counter::kAvgIterations);
    state.counters["draw calls"] = Counter(DrawList::drawCalls - drawCalls, Counter::kAvgIterations);
    Scene::UnloadAll();
    Object::FreeKilled();
}
BENCHMARK(HubAtRest)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);
