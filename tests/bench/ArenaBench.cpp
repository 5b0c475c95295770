#include "BenchWindow.hpp"
#include "engine/core/Assets.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Image.hpp"
#include "engine/draw/Light.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/Template.hpp"
#include <benchmark/benchmark.h>

// The ground that every battle stands on, lit. Where no graphics card helps, this is what a frame costs: the time of
// all threads.
static void ArenaWithoutGraphicsCard(benchmark::State& state) {
    OpenWindow();
    for (const char* name : {"Arenas/Arena", "Arenas/Vale", "Arenas/Camera"})
        Assets::Load<Template>(name)->Instantiate()->SetActive(true);
    Light::scene.ambient = {0.8f, 0.8f, 0.8f, 1};
    Camera::RenderAll();
    Screen::Capture();   // the first picture makes the driver ready
    for (auto _ : state) {
        Camera::RenderAll();
        benchmark::DoNotOptimize(Screen::Capture());
    }
    Light::scene = {};
    Scene::UnloadAll();
}
BENCHMARK(ArenaWithoutGraphicsCard)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();
