/*
 * Drives one frame in a fixed order and measures what it cost. The clock goes first because
 * physics and sound use its times, and results from elsewhere arrive before the updates that may
 * want them. The picture is drawn once everything has moved, and what was destroyed is cleared
 * away after it. The costs are left in FrameCost.
 */
#include "engine/Run.hpp"
#include "engine/Engine.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/anim/Timeline.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/WebRequest.hpp"
#include "engine/core/Worker.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/draw/TrailRenderer.hpp"
#include "engine/query/Body2D.hpp"
#include "engine/scene/ComponentEvents.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Panel.hpp"
#include <ctime>

constexpr float PHYSICS_STEP = 0.02f;   // scaled seconds
constexpr int MOST_PHYSICS_STEPS = 8;   // per frame; time beyond that is dropped

static void RunPhysics() {
    static float pending = 0;
    // Less than one step is left over for the next frame: 0.05 s gives two steps and keeps 0.01 s.
    // A frame of a whole second is cut to 0.02 * 8 = 0.16 s, so a slow frame cannot pile up ever
    // more steps.
    pending = std::min(pending + Clock::dt, PHYSICS_STEP * MOST_PHYSICS_STEPS);
    for (; pending >= PHYSICS_STEP; pending -= PHYSICS_STEP) {
        ComponentEvents::PhysicsStep();
        Body2D::StepAll(PHYSICS_STEP);
    }
}

static void DrawPicture() {
    // Drawing knows nothing of the interface; panels and renderers still share one order.
    Camera::drawPanels = Panel::DrawAll;
    Renderer::orderOfPanel = Panel::OrderAround;
    Camera::RenderAll();
}

// Time spent asleep or waiting does not count, nor does the work of other threads.
static double ThreadMs() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1000 + double(now.tv_nsec) / 1e6;
}

static size_t Allocations() { return FrameCost::countAllocations ? FrameCost::countAllocations() : 0; }

void RunFrame() {
    const size_t allocationsBefore = Allocations();
    const double start = ThreadMs();
    Clock::BeginFrame();
    // Before Input::BeginFrame, so that what the beforeInput hook feeds in counts in this same
    // frame.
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
    Timeline::UpdateAll();   // may start what follows
    Animator::UpdateAll();
    SkeletonAnimation::UpdateAll();
    ParticleSystem::UpdateAll();
    TrailRenderer::UpdateAll();
    // Once more, for components that came up during the updates, so that they start before
    // LateUpdate.
    ComponentEvents::Start();
    ComponentEvents::LateUpdate();
    UIRect::UpdateAllAnchors();
    Audio::Update(Clock::unscaledDt);
    const double updated = ThreadMs();
    if (const Window* window = Engine::MainWindow(); window && !window->paused) DrawPicture();
    const double drawn = ThreadMs();

    Routines::TickEndOfFrame();
    SceneObject::DestroyPending();
    SceneLoader::FinishFrame();
    Object::FreeKilled();
    FrameCost::pictureMs = drawn - updated;
    // Includes the clearing up after the picture. With start 100, updated 108, drawn 113 and now
    // 114, the picture took 5 and the game 14 - 5 = 9.
    FrameCost::gameMs = ThreadMs() - start - FrameCost::pictureMs;
    FrameCost::longestGameMs = std::max(FrameCost::longestGameMs, FrameCost::gameMs);
    FrameCost::allocations = int(Allocations() - allocationsBefore);
}
