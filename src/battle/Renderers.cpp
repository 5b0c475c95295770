/*
 * Gathers the sprites and particle systems of an object once, in OnCreated, and then colours or
 * fades them together, passing over those that are gone since.
 */
#include "battle/Renderers.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(Renderers, Component)

void Renderers::OnCreated() {
    renderers = object->GetComponentsInChildren<SpriteRenderer>();
    particleSystems = object->GetComponentsInChildren<ParticleSystem>();
}

// Replaces the alpha too, so a fade has to be set after the colour.
void Renderers::SetColor(Color color) {
    for (const auto& sprite : renderers)
        if (sprite) sprite->color = color;
}

void Renderers::SetAlpha(float alpha) {
    currentAlpha = alpha;
    for (const auto& sprite : renderers)
        if (sprite) sprite->color.a = alpha;
    for (const auto& particles : particleSystems)
        if (particles) particles->startColor.color.a = particles->startColor.otherColor.a = alpha;
}
