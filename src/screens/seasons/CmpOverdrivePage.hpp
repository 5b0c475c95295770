#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpRewardIcon;
class Grid;
class Label;
class SeasonRewardDef;
class Sprite;
struct PlayerSeasonInst;

// The last page of the track: one reward again and again for everybody, and steps for those with a pass.
class CmpOverdrivePage : public KivCmp {
public:
    Ref<CmpRewardIcon> basicIcon, premIcon;
    Ptr<SeasonRewardDef> basicReward, currentReward;   // what the two bars lead to

    void SetContent(const PlayerSeasonInst& season);
    void RefreshBasicContent(const PlayerSeasonInst& season);
    void RefreshPremContent(const PlayerSeasonInst& season, bool playCollectEffect);
    void ShowProgress(const PlayerSeasonInst& season);   // the bars alone
    void Destroy() override;

private:
    void OnFirstSpawn() override;

    Ref<Transform> OverdriveRewardIcon_Transform, OverdriveSeasonRewardIcon_Transform,
        SeasonPassLockedContainer_Transform;
    Ref<Sprite> OverdriveRewardFill_Sprite, OverdriveSeasonRewardFill_Sprite;
    Ref<Label> OverdriveRewardProgressLabel_Label, OverdriveSeasonRewardProgressLabel_Label;
    Ref<Grid> OverdriveSeasonRewardGrid_Grid;
    std::vector<Ref<CmpRewardIcon>> cmpRewards;
};
