#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"
#include "ui/KivCmp.hpp"

class CmpRewardIcon;
class Label;
class SeasonRewardDef;
class Sprite;
struct SeasonRewardSchemaDef;

// The snippet LevelRewardTile: one of the two rewards of a season's level.
class LevelRewardTile : public Component {
public:
    Ref<Sprite> backing;
    Ref<Transform> icon, currentBacking, completeBacking, checkMark;
    Ref<Label> amountLabel;
    Ptr<SeasonRewardDef> reward;   // none: an empty tile

    void Show(const Ptr<SeasonRewardDef>& value, bool isCurrent, bool isTaken);

private:
    Ref<CmpRewardIcon> rewardIcon;
};

// One level of the track: its reward for everybody above, that for the pass below.
class CmpLevelRewardEntry : public KivCmp {
public:
    Ptr<SeasonRewardSchemaDef> schema;
    bool isCurrent = false;   // the level that is being filled
    Ref<LevelRewardTile> RegularTrack_LevelRewardTile, SeasonTrack_LevelRewardTile;

    void ShowFor(int reachedLevel, bool hasSeasonPass);

private:
    Ref<Label> R_LevelLabel_Label;
    Ref<Sprite> LevelDisc_Sprite, Rail_Sprite;
    Ref<Transform> S_NoPass_Transform, Current_Transform;
};

// Levels side by side, as many as the strip shows at once.
class CmpLevelRewardPage : public KivCmp {
public:
    static constexpr int MAX_CMPS_PER_PAGE = 7;
    std::vector<Ref<CmpLevelRewardEntry>> cmps;

    void SetContent(std::span<const Ptr<SeasonRewardSchemaDef>> pageRewards);
    void Destroy() override;
};
