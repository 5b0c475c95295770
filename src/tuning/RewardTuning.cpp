#include "tuning/RewardTuning.hpp"
#include "engine/core/Record.hpp"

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

int SpawnCountRatios::GetFinalAmount(int currentValue) const {
    int count = 1;
    if (!ratios.empty()) {
        auto ratio = std::ranges::find_if(
            ratios, [&](const SpawnCountRatio& r) { return r.maxAmount >= currentValue; });
        if (ratio == ratios.end()) --ratio;
        count = RoundToInt(float(currentValue) * ratio->ratioNumerator / ratio->ratioDenominator);
    }
    return std::clamp(count, minSpawnAmount, maxSpawnAmount);
}
