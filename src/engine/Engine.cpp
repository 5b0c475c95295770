#include "engine/Engine.hpp"
#include "engine/Run.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/scene/ComponentEvents.hpp"
#include "engine/scene/Scene.hpp"
#include <chrono>
#include <ctime>
#include <thread>

constexpr int MOST_LAST_FRAMES = 60;

// The system has worked since then, loading the libraries.
static const auto programStart = std::chrono::steady_clock::now() - std::chrono::microseconds(std::clock());
static std::unique_ptr<Window> window;
static bool quitting = false;
static int quitStatus = 0;

Window* Engine::MainWindow() { return window.get(); }
double Engine::SecondsSinceStart() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - programStart).count();
}
int Engine::QuitStatus() { return quitStatus; }

void Engine::Quit(int status) {
    if (!quitting) quitStatus = status;
    quitting = true;
}

void Engine::TakeWindowEvents() {
    if (!window) return;
    window->Poll();
    if (beforeInput) beforeInput();
    // Components hear of a change once, and of both when the program resumes.
    static bool wasPaused = false, wasFocused = true;
    const bool resumed = wasPaused && !window->paused;
    if (window->paused != wasPaused) {
        Audio::Pause(window->paused);
        ComponentEvents::Pause(wasPaused = window->paused);
    }
    if (window->focused != wasFocused || resumed) ComponentEvents::Focus(wasFocused = window->focused);
}

// Who closes the window turns away first: the game hears of that, and what it then sends is answered.
static void TakeLeave() {
    window->focused = false;
    for (int frames = 0; frames < MOST_LAST_FRAMES; ++frames) {
        RunFrame();
        if (WebRequest::AreAllDone()) return;
        WebRequest::Wait(1000 / 60);
    }
}

void Engine::Run(const WindowOptions& options, const std::function<void()>& start) {
    window = std::make_unique<Window>(options);
    start();
    using namespace std::chrono;
    constexpr auto FRAME = nanoseconds(1'000'000'000 / 60);
    auto next = steady_clock::now();
    while (!quitting) {
        RunFrame();
        if (afterFrame) afterFrame();
        if (window->quitAsked) {
            TakeLeave();
            Quit();
        }
        window->Show();
        if (firstPictureSeconds == 0) {
            firstPictureSeconds = SecondsSinceStart();
            if (afterFirstPicture) afterFirstPicture();
        }
        if (Clock::IsFixedStep()) continue;
        // Never more than 60 frames a second, whatever the display does: some movements count frames.
        next = std::max(next + FRAME, steady_clock::now() - FRAME);
        std::this_thread::sleep_until(next);
    }
    Scene::UnloadAll();
    window.reset();
}
