#pragma once
#include "definitions/SharedEnums.hpp"
#include "ui/WidgetEffects.hpp"

class TrailRenderer;

// The burst with which a reward's pip leaves its place, before it flies. Ranges are picked from at random.
struct VisualExplodeArgs {
    float lifeTimeMin = 0, lifeTimeMax = 0;   // seconds
    Vec2 spawnOffsetMin{0}, spawnOffsetMax{0};
    float heightMin = 1, heightMax = 1;   // above the way, as the curve goes from 0 to 1
    float scaleMin = 1, scaleMax = 1;
    bool randomFlipDirX = false;
    Vec2 dirMin{0}, dirMax{0};
    float distanceMin = 0, distanceMax = 0;
    Curve heightCurve, distanceCurve;

    // Takes a pip through it, from that point of the world. The start of a trail is as wide as the pip is large.
    Routine ProcessCR(Ref<Transform> pip, Vec2 startPos, float trailRendererStartWidth = 0,
                      Ref<TrailRenderer> trail = {}, float scaleMult = 1, float timeMult = 1) const;
};

// The flight of a reward's pip to where it is counted.
struct ChestPipArgs {
    Vec2 spawnOffset{0}, endOffset{0};
    bool ignoreFollowParent = false;            // starts where its parent was
    float offsetMin = 1, offsetMax = 1;         // how far the way bends
    float rotationMin = 90, rotationMax = 90;   // and where to, degrees
    Curve pathCurve;
    float pathTime = 1;
    float scaleMin = 1, scaleMax = 2;   // at the start and at the end
    Curve scaleCurve;
    bool useOutterBG = false;
    VisualExplodeArgs visualExplodeStart;   // used when its time is above 0

    // The item that a pip becomes when a chest is opened.
    Curve itemPathCurve;
    Vec3 itemStartScale{1.5f, 1.5f, 0}, itemBulgeToScale{2, 2, 0}, itemBulgeToFinishedScale{1.4f, 1.4f, 0};
    float itemPathTime = 0, itemWaitTime = 2, itemShowBulgeTime = 0;
    Curve itemShowBulgeCurveOut, itemShowBulgeCurveIn;
    UIHighlightArgs itemShowHighlight, itemFinalShowHighlight;
    Curve slamDownStartCurve;
    float slamDownStartAmount = 0, slamDownStartTime = 0;
};

struct SpawnCountRatio {
    float ratioNumerator = 1, ratioDenominator = 1;
    int maxAmount = 10;   // up to this amount
};

// How many pips fly for an amount.
struct SpawnCountRatios {
    int minSpawnAmount = 1, maxSpawnAmount = 50;
    std::vector<SpawnCountRatio> ratios;   // by rising maxAmount; beyond it the last one counts

    int GetFinalAmount(int currentValue) const;
};

struct RewardIconSizing {
    eRewardType type = eRewardType::None;
    float size = 1;
};
