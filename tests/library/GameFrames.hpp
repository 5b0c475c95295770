#pragma once
#include "core/RoutineHost.hpp"
#include "engine/Run.hpp"
#include "engine/core/Clock.hpp"
#include "engine/scene/Scene.hpp"

// A running game with nothing but the routine host: frames of 1/60 s, cleaned up at the end of the test.
struct GameFrames {
    GameFrames() {
        Clock::UseFixedStep(0);
        Run(1);
        SceneObject::Make("host")->AddComponent<RoutineHost>();
    }
    ~GameFrames() {
        Clock::timeScale = 1;
        RoutineHost::pauseCheck = nullptr;
        Scene::UnloadAll();
        RunFrame();
    }
    void Run(int frames) {
        for (; frames > 0; --frames) {
            RoutineHost::dt = Clock::STEP * Clock::timeScale;   // what the application does in its update
            RunFrame();
        }
    }
    // Frames until the routine has ended.
    int Until(const RoutineHandle& routine, int most = 1000) {
        int frames = 0;
        for (; routine && frames < most; ++frames) Run(1);
        return frames;
    }
};
