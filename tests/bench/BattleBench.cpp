#include "BenchWindow.hpp"
#include "app/Morvane.hpp"
#include "app/ServerProcess.hpp"
#include "battle/Game.hpp"
#include "devtools/Script.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/LockStep.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Settings.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Renderer.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/ui/Panel.hpp"
#include "tests/NewCalls.hpp"
#include "tests/TempFolder.hpp"
#include <benchmark/benchmark.h>

constexpr int SECOND = 60;   // frames
constexpr int CARDS_IN_HAND = 3;

// A frame of a real battle against the local server's computer, up to the point where the graphics driver takes over. The
// player tries to play a card each second. CPU time is the game's: the rest is waiting for the server.
static void RealBattle(benchmark::State& state) {
    const TempFolder folder;
    Files::SetDataFolder(folder.Path());
    Files::Write(folder / "script", std::string_view("account 3 cards=5\ntap PlayButton\n"));
    ServerProcess server(folder / "server", true);
    Settings::Set("server", server.Url());
    Clock::UseFixedStep(1767225600000);
    Random::shared.Seed(1);
    OpenWindow();
    Camera::drawPanels = Panel::DrawAll;
    Renderer::orderOfPanel = Panel::OrderAround;
    LockStep lockStep(server.Url(), 1, Clock::UnixMs());
    static std::optional<Script> script;   // it listens to the log for good
    script.emplace(folder / "script", "");
    const auto isInBattle = [] {
        return Morvane::instance && Morvane::instance->InBattle() && Game::instance;
    };
    const auto frame = [&] {
        script->BeforeInput();
        if (isInBattle() && Clock::frame % SECOND == 0)
            Game::instance->SendSummonData(int(Clock::frame / SECOND % CARDS_IN_HAND));
        RunFrame();
        Camera::RenderAll();
        lockStep.EndFrame(&WebRequest::Move);
    };
    SceneLoader::Load("Game", false);
    for (int i = 0; i < 60 * SECOND && !isInBattle(); ++i) frame();
    for (int i = 0; i < 20 * SECOND; ++i) frame();   // until the field has filled

    const size_t allocations = NewCalls();
    for (auto _ : state) frame();
    state.counters["allocations"] = {double(NewCalls() - allocations), benchmark::Counter::kAvgIterations};
    if (!isInBattle()) state.SkipWithError("there is no battle");
    Scene::UnloadAll();
    Object::FreeKilled();
    Game::instance = nullptr;
}
BENCHMARK(RealBattle)->Iterations(20 * SECOND)->Unit(benchmark::kMicrosecond);
