/*
 * Keeps a list of the enabled lights and gathers from it what falls on a set of layers. Lights
 * join and leave through OnEnabled and OnDisabled, so the list holds bare pointers without owning
 * them, and its order decides who gets one of the few sources.
 */
#include "engine/draw/Light.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Device.hpp"
#include "engine/scene/SceneObject.hpp"

KV_ENUM(eLightKind, Spot, Point)
KV_ENUM(eFogMode, None, Linear, Exponential, ExponentialSquared)
KV_RECORD(Light, Component, kind, color, intensity, range, spotAngle)

static std::vector<Light*> lights;

void Light::OnEnabled() { lights.push_back(this); }
void Light::OnDisabled() { std::erase(lights, this); }

Lighting Light::Falling(uint32_t layerMask) {
    Lighting lighting = scene;
    if (Device::graphicsTier < 2) return lighting;
    size_t count = 0;
    for (const Light* light : lights) {
        // Layer 3 is bit 3 of the mask. Once all sources are taken, the remaining lights are
        // passed over.
        if (!(layerMask >> light->object->layer & 1) || light->intensity <= 0 ||
            count == lighting.sources.size())
            continue;
        const Color c = light->color;
        const float strength = light->intensity;
        lighting.sources[count++] = {light->transform->Position(),
                                     light->range,
                                     {c.r * strength, c.g * strength, c.b * strength, 1},
                                     glm::normalize(light->transform->Rotation() * Vec3(0, 0, 1)),
                                     light->kind == eLightKind::Spot ? light->spotAngle / 2 : 180};
    }
    return lighting;
}
