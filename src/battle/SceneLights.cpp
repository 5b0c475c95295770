/*
 * Makes lights restless in two ways: TorchLight glides in fixed steps between random levels, and
 * FlickerLight goes a share of the way towards a random level, then waits. Both look for their
 * Light when they start and leave things alone without one.
 */
#include "battle/SceneLights.hpp"
#include "core/KivLogger.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Light.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(TorchLight, Component, minLightIntensity, maxLightIntensity, accelerateTime)
KV_RECORD(FlickerLight, Component, maxReduction, maxIncrease, rateDamping, strength, stopFlickering)

constexpr float PHYSICS_STEP = 0.02f;

void TorchLight::OnStarted() {
    light = GetComponent<Light>();
    if (light) last = light->intensity;
}

void TorchLight::PhysicsStep() {
    if (!light) return;
    passed += PHYSICS_STEP;
    // With an accelerateTime of 1 the 25th step has 0.5 seconds passed and stands halfway.
    light->intensity = Lerp(last, target, passed / accelerateTime);
    if (std::abs(light->intensity - target) >= 0.0001f) return;
    last = light->intensity;
    target = Random::shared.Range(minLightIntensity, maxLightIntensity);
    passed = 0;
}

void FlickerLight::OnStarted() {
    light = GetComponent<Light>();
    if (!light) {
        KivLogger::LogError("{0} needs a light to flicker: it stays as it is", object->name);
        stopFlickering = true;
        return;
    }
    baseIntensity = light->intensity;
}

void FlickerLight::Update() {
    // The flag allows one routine at a time; a new one starts when stopFlickering is taken back.
    if (!stopFlickering && !flickering && light) StartRoutine(FlickerCR());
}

Routine FlickerLight::FlickerCR() {
    flickering = true;
    while (!stopFlickering && light) {
        const float next = Random::shared.Range(baseIntensity - maxReduction, baseIntensity + maxIncrease);
        // A strength of 10 at a dt of 0.02 goes a fifth of the way.
        light->intensity = Lerp(light->intensity, next, strength * Clock::dt);
        co_yield Seconds{rateDamping};
    }
    flickering = false;
}
