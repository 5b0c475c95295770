/*
 * Fades a veil and rays in and out, and lets the rays glide towards the colour last asked for.
 * Enter and Leave only set the goal; Update does the fading and switches the object off when it
 * ends.
 */
#include "screens/rewards/ChestStage.hpp"
#include "core/ColorExtensions.hpp"
#include "core/RendererExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/SpriteRenderer.hpp"

KV_RECORD(ChestStage, Component, Veil_SpriteRenderer, Rays_SpriteRenderer)

constexpr float FADE_SECONDS = 0.3f, COLOR_RATE = 6, RAYS_ALPHA = 0.5f;

void ChestStage::Enter(Vec3 place, Color light) {
    transform->SetPosition(place);
    current = wanted = light;
    shown = true;
    SetActiveTo(object, true);
}

void ChestStage::Update() {
    // Goes on from the present value, so an Enter during a fade-out does not jump.
    alpha = Clamp01(alpha + (shown ? Clock::dt : -Clock::dt) / FADE_SECONDS);
    current = Lerp(current, wanted, Clock::dt * COLOR_RATE);
    Veil_SpriteRenderer->color.a = alpha;
    Rays_SpriteRenderer->color = SetAlpha(current, alpha * RAYS_ALPHA);
    if (alpha == 0 && !shown) SetActiveTo(object, false);
}
