/*
 * Reports the network's library as started one frame after Init, and logs activation.
 */
#include "engine/core/Log.hpp"
#include "engine/core/Routine.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/SocialKit.hpp"

static bool hasStarted = false;

static Routine InitCR(std::function<void()> onEnded) {
    co_yield NextFrame();
    // Set before the call, so onEnded already sees the result in IsInitialized. With "broken" it
    // is called too, but finds false.
    hasStarted = true;
    onEnded();
}

bool SocialKit::IsInitialized() { return hasStarted && !Settings::Is("socialKit", "broken"); }
void SocialKit::Init(std::function<void()> onEnded) { Routines::Start(InitCR(std::move(onEnded))); }
void SocialKit::ActivateApp() { Log::Info("Social network: the game is active"); }
