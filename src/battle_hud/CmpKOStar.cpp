/*
 * Flies a star along a curve from a unit to a point of the interface and reports when it is gone.
 * Spawn starts the routine, which moves the star until its time is up and then calls Destroy. The
 * callback is made there, so it also comes when the star is removed in mid-flight.
 */
#include "battle_hud/CmpKOStar.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivBezier2.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "tuning/BattleTuning.hpp"
#include "ui/KivUICoordinates.hpp"

KV_RECORD(CmpKOStar, KivCmp, KOTracer_ParticleSystem)

// It lies in the overlay, and so below the warning of a bad connection whenever that shows.
Ref<CmpKOStar> CmpKOStar::Spawn(const KOStarArgs* args, const Ref<Transform>& worldParent, Vec2 end,
                                std::function<void()> onDeath) {
    const auto star = ObjFromPrefab<CmpKOStar>(BattleOverlay::Center());
    if (!star || !args) return star;
    star->onDeath = std::move(onDeath);
    star->KOTracer_ParticleSystem->colorOverLife = {.mode = eColorRange::OneGradient,
                                                    .gradient = args->gradient};
    star->flight = RoutineHost::StartCR(star->FlyToCR(args, worldParent, end));
    return star;
}

Routine CmpKOStar::FlyToCR(const KOStarArgs* args, Ref<Transform> worldParent, Vec2 end) {
    const auto start = [&] {
        return KivUICoordinates::WorldToUI(worldParent->Position() + Vec3(args->spawnOffset, 0));
    };
    KivCR::Pop(transform, args->popTime, args->popAmount);
    const float offset = RandFlip(Random::shared.Range(args->offsetMin, args->offsetMax));
    const float rotation = Random::shared.Range(args->rotationMin, args->rotationMax);
    KivBezier2 path(start(), {MidPointRandOffset(start(), end, offset, rotation), 0}, {end, 0});
    for (float since = RoutineHost::dt;; since += RoutineHost::dt) {
        // Only the start of the curve follows the unit; the bend and the end stay as chosen. If
        // the unit goes, the last start remains.
        if (worldParent) path.A = start();
        const bool arrived = since >= args->pathTime;
        // The last step takes the end point itself, whatever the curve gives at 1. A pathTime of 0
        // arrives at once, without the division.
        transform->SetPosition(arrived ? path.C : path.Evaluate(args->pathCurve.At(since / args->pathTime)));
        if (arrived) break;
        co_yield NextFrame{};
    }
    Destroy();
}

void CmpKOStar::Destroy() {
    RoutineHost::StopCR(flight);
    // The member is emptied before the call, so a second Destroy cannot report again.
    SafeInvoke(std::exchange(onDeath, nullptr));
    KivCmp::Destroy();
}
