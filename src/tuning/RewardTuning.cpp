/*
 * Works out how a reward's pips burst from their place and how many of them there are. A burst
 * draws its random values once, then moves and scales the pip frame by frame until its time is up
 * or the pip is gone. The count is a share of the amount, held between two bounds.
 */
#include "tuning/RewardTuning.hpp"
#include "core/KivRandom.hpp"
#include "core/VectorExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/TrailRenderer.hpp"
#include "engine/scene/SceneObject.hpp"

KV_RECORD(VisualExplodeArgs, void, lifeTimeMin, lifeTimeMax, spawnOffsetMin, spawnOffsetMax, heightMin,
          heightMax, scaleMin, scaleMax, randomFlipDirX, dirMin, dirMax, distanceMin, distanceMax,
          heightCurve, distanceCurve)
KV_RECORD(ChestPipArgs, void, spawnOffset, endOffset, ignoreFollowParent, offsetMin, offsetMax, rotationMin,
          rotationMax, pathCurve, pathTime, scaleMin, scaleMax, scaleCurve, useOutterBG, visualExplodeStart,
          itemPathCurve, itemStartScale, itemBulgeToScale, itemBulgeToFinishedScale, itemPathTime,
          itemWaitTime, itemShowBulgeTime, itemShowBulgeCurveOut, itemShowBulgeCurveIn, itemShowHighlight,
          itemFinalShowHighlight, slamDownStartCurve, slamDownStartAmount, slamDownStartTime)
KV_RECORD(SpawnCountRatio, void, ratioNumerator, ratioDenominator, maxAmount)
KV_RECORD(SpawnCountRatios, void, minSpawnAmount, maxSpawnAmount, ratios)
KV_RECORD(RewardIconSizing, void, type, size)

static float Between(float a, float b) { return KivRandom::RangeInclusive(a, b); }
static Vec2 Between(Vec2 a, Vec2 b) { return {Between(a.x, b.x), Between(a.y, b.y)}; }

// The tuning may be gone before the burst has ended.
static Routine BurstCR(VisualExplodeArgs args, Ref<Transform> pip, Vec2 startPos, float trailStartWidth,
                       Ref<TrailRenderer> trail, float scaleMult, float timeMult) {
    const Vec2 start = startPos + Between(args.spawnOffsetMin, args.spawnOffsetMax);
    Vec2 direction = Between(args.dirMin, args.dirMax);
    if (args.randomFlipDirX) direction = RandomFlipX(direction);
    // The direction is not brought to length 1, so its length multiplies the distance: (0, 2) with
    // 30 leads 60 upwards.
    const Vec2 goal = start + direction * Between(args.distanceMin, args.distanceMax);
    const float duration = Between(args.lifeTimeMin, args.lifeTimeMax) * timeMult;
    // A duration of 0 skips the loop, which also keeps the division by it from happening.
    for (float elapsed = 0; pip && elapsed < duration;) {
        elapsed += Clock::dt;
        const float progress = Clamp01(elapsed / duration), rise = Clamp01(args.heightCurve.At(progress));
        const float scale = Lerp(args.scaleMin, args.scaleMax, rise) * scaleMult;
        if (trail) trail->startWidth = scale * trailStartWidth;
        pip->SetLocalScale({scale, scale, 0});
        // Unlike the height, the distance is not clamped, so a curve that rises above 1 carries
        // the pip past its goal for a while.
        const Vec2 place = LerpUnclamped(start, goal, args.distanceCurve.At(progress));
        pip->SetPosition({place.x, place.y + Lerp(args.heightMin, args.heightMax, rise), 0});
        if (elapsed < duration) co_yield NextFrame{};
    }
    // Lands on the goal without the height, whatever values the curves end on.
    if (pip) pip->SetPosition({goal, 0});
}

Routine VisualExplodeArgs::ProcessCR(Ref<Transform> pip, Vec2 startPos, float trailRendererStartWidth,
                                     Ref<TrailRenderer> trail, float scaleMult, float timeMult) const {
    return BurstCR(*this, std::move(pip), startPos, trailRendererStartWidth, std::move(trail), scaleMult,
                   timeMult);
}

int SpawnCountRatios::GetFinalAmount(int currentValue) const {
    int count = 1;
    // Without ratios the count stays 1 before the bounds apply.
    if (!ratios.empty()) {
        auto ratio = std::ranges::find_if(
            ratios, [&](const SpawnCountRatio& r) { return r.maxAmount >= currentValue; });
        if (ratio == ratios.end()) --ratio;
        // With 1/1 up to 10 and 1/10 up to 500, an amount of 250 gives 25. 900 is beyond both,
        // takes the last ratio and gives 90, which a maximum of 50 cuts to 50.
        count = RoundToInt(float(currentValue) * ratio->ratioNumerator / ratio->ratioDenominator);
    }
    // The minimum must not exceed the maximum, or clamp is undefined.
    return std::clamp(count, minSpawnAmount, maxSpawnAmount);
}
