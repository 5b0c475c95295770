#pragma once
#include "engine/scene/Component.hpp"

class Light;

// Glides from one brightness to the next, like a torch in a draught.
class TorchLight : public Component {
public:
    float minLightIntensity = 0.6f, maxLightIntensity = 1;
    float accelerateTime = 0.15f;   // seconds from one to the next

    void OnStarted() override;
    void PhysicsStep() override;

private:
    Ref<Light> light;
    float target = 1, last = 1, passed = 0;
};

// Jumps about the light's own brightness, like a bad lamp.
class FlickerLight : public Component {
public:
    float maxReduction = 0.2f, maxIncrease = 0.2f;
    float rateDamping = 0.1f;   // seconds between two changes
    float strength = 300;       // share of the way per second
    bool stopFlickering = false;

    void OnStarted() override;
    void Update() override;

private:
    Routine FlickerCR();

    Ref<Light> light;
    float baseIntensity = 0;
    bool flickering = false;
};
