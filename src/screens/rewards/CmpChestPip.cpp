/*
 * Flies a picture with a trail along a bent path and reports its arrival. Spawn lists the pip,
 * dresses it and starts LiveCR, which runs an optional burst, the flight, the onDeath callback and
 * the shrinking, and finally calls Destroy. Others wait for currentChestPips to become empty, so a
 * pip has to leave through Destroy, which takes it off the list. The transform can vanish during a
 * wait and is tested again afterwards.
 */
#include "screens/rewards/CmpChestPip.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivBezier2.hpp"
#include "core/KivCR.hpp"
#include "core/KivRandom.hpp"
#include "core/KivUtils.hpp"
#include "core/RendererExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/draw/TrailRenderer.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/UIBase.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

KV_RECORD(CmpChestPip, KivCmp, MiniIcon_Sprite, MiniIconBG_Sprite, Body_Widget, KOTracer_TrailRenderer,
          Tracer_ParticleSystem)

constexpr int ICON_SIZE = 52, FIRST_DEPTH = 54;
constexpr float POP_OUT_SHARE = 0.45f;   // of the time that its trail lasts

Ref<CmpChestPip> CmpChestPip::Spawn(const ChestPipArgs& args, Flight flight) {
    const auto pip = ObjFromPrefab<CmpChestPip>(KivUI::uiOverlay->transform);
    currentChestPips.push_back(pip);
    pip->args = &args;
    pip->flight = std::move(flight);
    // Dress reads args and flight, and LiveCR starts from the place that Dress sets, so this order
    // matters.
    pip->Dress();
    pip->lifeCR = GAME::RunCR(pip->LiveCR());
    return pip;
}

// Kept from the first spawn, because FlyToCR overwrites the trail's width at every step.
void CmpChestPip::OnFirstSpawn() { startWidth = KOTracer_TrailRenderer->startWidth; }

void CmpChestPip::Dress() {
    Reset(transform);
    transform->SetPosition({StartPoint(), 0});
    // PopOutCR leaves the body at scale 0 and alpha 0, so both are restored for a pip that is used
    // again.
    ResetScale(Body_Widget->transform);
    Body_Widget->SetAlpha(1);
    ShowFitted(MiniIcon_Sprite, flight.atlas, OrDefault(flight.icon, "UnitInfo_CloseButton_Icon"), ICON_SIZE);
    MiniIcon_Sprite->SetColor(flight.iconColor);
    // Each pip takes two depths, the background below its icon: index 0 has 54 and 55, index 3 has
    // 60 and 61.
    MiniIconBG_Sprite->SetDepth(FIRST_DEPTH + 2 * flight.index);
    MiniIcon_Sprite->SetDepth(FIRST_DEPTH + 2 * flight.index + 1);
    MiniIconBG_Sprite->SetColor(flight.gradient.At(0));
    SetActiveTo(MiniIconBG_Sprite, args->useOutterBG);

    Gradient fading = flight.gradient;
    fading.alphas = {{0, 0.8f}, {1, 0}};
    KOTracer_TrailRenderer->colors = fading;
    // Cleared after the move to the start, or a reused trail would draw a streak from its last
    // place.
    KOTracer_TrailRenderer->Clear();
    Tracer_ParticleSystem->colorOverLife = {.mode = eColorRange::OneGradient, .gradient = fading};
    if (flight.tailEffectRarity != eRarityType::Null) AddTailEffect();
}

void CmpChestPip::AddTailEffect() {
    const eRarityType rarity = flight.tailEffectRarity;
    ParticleEffectArgs trail = GameDefinition().rarityTrail;
    trail.useOverrideColor = trail.useOverrideRateOverDist = true;
    trail.overrideColor = GameDefinition().GetRarityColor(rarity);
    trail.overrideRateOverDist = rarity == eRarityType::Legendary ? 20 : rarity == eRarityType::Epic ? 12 : 6;
    // This effect has no end of its own, so Destroy has to end it.
    tailEffect = CmpParticleEffect::Spawn(trail, Vec2(transform->Position()), {.infiniteLife = true});
    if (tailEffect) tailEffect->transform->SetParent(transform);
}

Vec2 CmpChestPip::StartPoint() const {
    if (!flight.worldParent) return flight.end;
    // The offset is added before the conversion, so for a start in the world it counts in world
    // units.
    const Vec3 point =
        flight.worldParent->Position() + Vec3(flight.ignoreSpawnOffset ? Vec2(0) : args->spawnOffset, 0);
    return Vec2(flight.useUIWorldPos ? point : KivUICoordinates::WorldToUI(point));
}

Vec2 CmpChestPip::EndPoint() const {
    return (flight.endTransform ? Vec2(flight.endTransform->Position()) : flight.end) + args->endOffset;
}

Routine CmpChestPip::LiveCR() {
    const bool bursts = args->visualExplodeStart.lifeTimeMin > 0;
    if (bursts)
        co_yield args->visualExplodeStart.ProcessCR(
            transform, StartPoint(), startWidth, KOTracer_TrailRenderer, flight.scaleMult, flight.timeMult);
    if (!transform) co_return;
    // After a burst the flight begins where the burst left the pip. Following the parent then
    // would pull the path's start back to it.
    co_yield FlyToCR(Vec2(transform->Position()),
                     !bursts && !args->ignoreFollowParent && !flight.ignoreFollowParent);
    if (!transform) co_return;
    // A caller that fails must not leave the pip alive, and with it the hub busy.
    Guarded("the arrival of a pip", [this] { SafeInvoke(std::exchange(flight.onDeath, nullptr)); });
    co_yield PopOutCR();
    if (transform) Destroy();
}

Routine CmpChestPip::FlyToCR(Vec2 start, bool follows) {
    const float pathTime = (flight.pathTime > -1 ? flight.pathTime : args->pathTime) * flight.timeMult;
    const Vec2 end = EndPoint();
    const float bend = KivRandom::RangeInclusive(args->offsetMin, args->offsetMax);
    const float turn = KivRandom::RangeInclusive(args->rotationMin, args->rotationMax);
    // The middle point is chosen once, while the ends may move during the flight. For a flight to
    // the left the turn changes its sign.
    KivBezier2 path({start, 0}, {MidPointRandOffset(start, end, bend, start.x > end.x ? -turn : turn), 0},
                    {end, 0});
    // Time is added before the step and progress is clamped, so the last step reaches exactly 1: a
    // path of 0.1 seconds at 0.04 a frame gives 0.4, 0.8 and 1. A time of 0 skips the flight, and
    // the pip arrives where it stands.
    for (float elapsed = 0; transform && elapsed < pathTime;) {
        elapsed += Clock::dt;
        const float progress = Clamp01(elapsed / pathTime);
        if (follows && flight.worldParent) path.A = {StartPoint(), 0};
        if (flight.endTransform) path.C = {EndPoint(), 0};
        const float scale =
            Lerp(args->scaleMin, args->scaleMax, args->scaleCurve.At(progress)) * flight.scaleMult;
        KOTracer_TrailRenderer->startWidth = scale * startWidth;
        SetScale(transform, scale);
        transform->SetPosition(path.Evaluate(args->pathCurve.At(progress)));
        if (elapsed < pathTime) co_yield NextFrame{};
    }
}

// Only the picture shrinks: the trail stays where it is and runs out.
Routine CmpChestPip::PopOutCR() {
    const auto shrink = [body = Body_Widget](float share) {
        if (!body) return;
        body->SetAlpha(share);
        SetScale(body->transform, share);
    };
    // Takes less time than the trail lasts: with a trail of 0.4 seconds the picture is gone after
    // 0.18.
    return KivCR::FloatCounter(shrink, 1, 0, KOTracer_TrailRenderer->lifeTime * POP_OUT_SHARE);
}

void CmpChestPip::Destroy() {
    // A pip that is no longer listed has been destroyed already, so a second call does nothing.
    if (std::erase(currentChestPips, Ref(this)) == 0) return;
    // Stopping the routine keeps a pip that is destroyed in flight from calling onDeath.
    GAME::StopCR(lifeCR);
    if (const auto effect = std::exchange(tailEffect, {})) effect->Destroy();
    flight = Flight();
    KivCmp::Destroy();
}

void CmpChestPip::DestroyAll() {
    // Goes through a copy, since Destroy erases from the list itself.
    for (const auto& pip : std::vector(currentChestPips))
        if (pip) pip->Destroy();
    currentChestPips.clear();
}
