#include "engine/Run.hpp"
#include "engine/Engine.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/core/Worker.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/ComponentEvents.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Panel.hpp"
#include <glm/ext/matrix_clip_space.hpp>

constexpr float PHYSICS_STEP = 0.02f;   // scaled seconds
constexpr int MOST_PHYSICS_STEPS = 8;   // per frame; time beyond that is dropped

static void RunPhysics() {
    static float pending = 0;
    pending = std::min(pending + Clock::dt, PHYSICS_STEP * MOST_PHYSICS_STEPS);
    for (; pending >= PHYSICS_STEP; pending -= PHYSICS_STEP) ComponentEvents::PhysicsStep();
}

static void DrawPicture() {
    static DrawList list;
    RenderTarget& picture = Screen::Begin();
    list.Begin();
    Panel::DrawAll(list, 1u << int(eLayer::UI));
    list.Draw(picture, {0, 0, float(picture.Width()), float(picture.Height())},
              glm::ortho(-Screen::Aspect(), Screen::Aspect(), -1.0f, 1.0f, -10.0f, 10.0f), nullptr);
    Screen::Finish();
}

void RunFrame() {
    Clock::BeginFrame();
    Engine::TakeWindowEvents();
    Input::BeginFrame();
    Log::DeliverFromOtherThreads();
    WebRequest::Deliver();
    Worker::Deliver();
    SceneLoader::Continue();
    RunPhysics();
    ComponentEvents::Start();
    ComponentEvents::Update();
    Routines::Tick();
    ComponentEvents::Start();
    ComponentEvents::LateUpdate();
    UIRect::UpdateAllAnchors();
    Audio::Update(Clock::unscaledDt);
    if (Engine::MainWindow()) DrawPicture();

    Routines::TickEndOfFrame();
    SceneObject::DestroyPending();
    SceneLoader::FinishFrame();
    Object::FreeKilled();
}
