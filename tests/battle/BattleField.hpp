#pragma once
#include "battle/Arena.hpp"
#include "battle/BattleStage.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/draw/Camera.hpp"
#include "tests/library/GameFrames.hpp"

class SkeletonAnimation;

// A unit as battles show it, without a match behind it.
class FieldUnit : public ISpawnOwner {
public:
    int teamId = 0;
    bool isDisposed = false, isFlipped = false;
    Ref<SkeletonAnimation> skeleton;
    std::unique_ptr<KivRiridArivationInst> animations;

    bool SPN_IsDisposed() const override { return isDisposed; }
    int SPN_TeamId() const override { return teamId; }
    int SPN_SortOrder() const override;
    bool SPN_IsFlipped() const override { return isFlipped; }
    Ref<SkeletonAnimation> SPN_Skeleton() const override { return skeleton; }
};

// The game's own definitions, effects and battlefield.
struct BattleField : GameFrames {
    BattleField();
    ~BattleField();

    // Team 1 is ours here, and on the left. Places are on the ground.
    Ref<FieldUnit> Place(const Ptr<UnitDef>& def, const UnitSizeDef& size, int teamId, Vec2 place);

    Ref<Camera> camera;
    Ref<Arena> arena;
};
