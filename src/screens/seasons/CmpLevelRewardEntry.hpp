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

    void SetState(bool isCurrent, bool isReached, bool isTaken);
    void ShowCollectedCheck(float timeMult);
    void ShowRewardJuice();

private:
    void SetPotentialReward(bool isTaken);
    void CheckChestSparkle(bool isReached);

    Ref<CmpRewardIcon> rewardIcon;
};

struct LevelRewardContent {
    Ptr<SeasonRewardSchemaDef> schema;
};

// One level of the track: its reward for everybody above, that for the pass below.
class CmpLevelRewardEntry : public KivCmp {
public:
    Ptr<SeasonRewardSchemaDef> schema;

    void SetContent(const LevelRewardContent& content);   // as far as the season's page has come
    void SetStateRegular();
    void SetStatePremium();
    LevelRewardTile& Basic() const { return *RegularTrack_LevelRewardTile; }
    LevelRewardTile& Premium() const { return *SeasonTrack_LevelRewardTile; }

    void ShowCollectedCheck(float timeMult);

private:
    Ref<LevelRewardTile> RegularTrack_LevelRewardTile, SeasonTrack_LevelRewardTile;
    Ref<Label> R_LevelLabel_Label;
    Ref<Sprite> Rail_Sprite;
    Ref<Transform> S_NoPass_Transform, Current_Transform, Reached_Transform;
};

struct LevelRewardPageContent {
    std::vector<Ptr<SeasonRewardSchemaDef>> pageRewards;
};

// Levels side by side, as many as the strip shows at once.
class CmpLevelRewardPage : public KivCmp {
public:
    static constexpr int MAX_CMPS_PER_PAGE = 7;
    std::vector<Ref<CmpLevelRewardEntry>> cmps;

    void SetContent(const LevelRewardPageContent& content);
    void Destroy() override;
};
