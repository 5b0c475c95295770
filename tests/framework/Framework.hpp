#pragma once
#include "content/KivObjectPooling.hpp"
#include "core/RoutineHost.hpp"
#include "engine/Run.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/Template.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

// The interface without the application.
struct Framework {
    Framework() {
        Clock::UseFixedStep(0);
        SceneObject::Make("RoutineHost")->AddComponent<RoutineHost>();
        // Not the current ones: since their fonts were read, another test may have had all assets forgotten.
        KivUI::Init(Assets::Load<KivUISettings>("Data/KivUISettings"),
                    SceneObject::Make("MainCamera")->AddComponent<Camera>());
    }
    ~Framework() {
        Scene::UnloadAll();
        KivObjectPooling::StaticCleanup();
    }
    void Run(float seconds) {
        for (int i = 0; i < int(seconds * 60); ++i) {
            RunFrame();
            RoutineHost::dt = Clock::dt;
            KivUI::Tick(Clock::dt);
            CmpParticleEffect::TickCurrent();
        }
    }
};
