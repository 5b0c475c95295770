#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"

class Camera;
class Transform;

// A camera's place and view: the main camera changes between that of the battle and that of the hub.
struct KivCamSettings {
    Vec3 position{0};
    Vec3 rotation{0};   // degrees
    float fieldOfView = 60;
    uint32_t cullingMask = ~0u;
    float nearZ = 0.3f, farZ = 1000;
    float depth = 0;

    // Without a transform it is the camera's own that counts.
    static KivCamSettings Get(const Camera& camera, const Ref<Transform>& transform = {});
    void Apply(Camera& camera, const Ref<Transform>& transform = {}) const;
};
