#include "engine/Run.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/core/Worker.hpp"
#include "engine/scene/ComponentEvents.hpp"
#include "engine/scene/SceneObject.hpp"

constexpr float PHYSICS_STEP = 0.02f;   // scaled seconds
constexpr int MOST_PHYSICS_STEPS = 8;   // per frame; time beyond that is dropped

static void RunPhysics() {
    static float pending = 0;
    pending = std::min(pending + Clock::dt, PHYSICS_STEP * MOST_PHYSICS_STEPS);
    for (; pending >= PHYSICS_STEP; pending -= PHYSICS_STEP) ComponentEvents::PhysicsStep();
}

void RunFrame() {
    Clock::BeginFrame();
    Log::DeliverFromOtherThreads();
    WebRequest::Deliver();
    Worker::Deliver();
    RunPhysics();
    ComponentEvents::Start();
    ComponentEvents::Update();
    Routines::Tick();
    ComponentEvents::Start();
    ComponentEvents::LateUpdate();
    Audio::Update(Clock::unscaledDt);
    Routines::TickEndOfFrame();
    SceneObject::DestroyPending();
    Object::FreeKilled();
}
