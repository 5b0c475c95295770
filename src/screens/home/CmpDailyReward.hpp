#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class CmpRewardIcon;
class Label;
class Sprite;
struct RewardInst;

// A day of a daily bonus. The rarest cards get a larger tile.
class CmpDailyReward : public KivCmp {
public:
    static Ref<CmpDailyReward> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<RewardInst>& reward, int dayIndex, int todayIndex);
    float Width() const;
    void TickOff();

    Ref<Sprite> BG_Sprite;

private:
    void OnFirstSpawn() override;
    void ShowState(bool isToday);

    Ref<Label> DayLabel_Label, Value_Label;
    Ref<Transform> IconContainer_Transform, IsCurrentContainer_Transform, PurchasedIcon_Transform;
    Ref<CmpRewardIcon> icon;
};
