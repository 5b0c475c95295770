/*
 * Draws one day of a bonus as a past, present or coming tile. SetContent fills the tile and its
 * reward icon, then leaves what depends on today to ShowState; TickOff reuses ShowState to turn
 * today's tile into a claimed one without filling it again.
 */
#include "screens/home/CmpDailyReward.hpp"
#include "account/records/RewardRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpDailyReward, KivCmp, BG_Sprite, DayLabel_Label, Value_Label, IconContainer_Transform,
          IsCurrentContainer_Transform, PurchasedIcon_Transform)

constexpr float LARGE_SCALE = 1.36f, TICK_SECONDS = 0.3f;
constexpr Color OTHER_DAY_TEXT{0.86f, 0.84f, 0.94f, 1};

Ref<CmpDailyReward> CmpDailyReward::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpDailyReward>(parent);
}

void CmpDailyReward::OnFirstSpawn() {
    // One above the background, so that the reward is drawn over it.
    icon = CmpRewardIcon::Spawn(IconContainer_Transform, BG_Sprite->Depth() + 1);
}

void CmpDailyReward::SetContent(const Ptr<RewardInst>& reward, int dayIndex, int todayIndex) {
    const bool isSmall = reward->IsSmallReward(), isPast = dayIndex < todayIndex,
               isToday = dayIndex == todayIndex;
    transform->SetLocalScale(Vec3(isSmall ? 1 : LARGE_SCALE));
    // The order decides: past beats large, and large beats today. A large tile for today therefore
    // stands out by its marker and text colour, not by its background.
    BG_Sprite->SetSprite(isPast     ? "DayTile_Past"
                         : !isSmall ? "DayTile_Large"
                         : isToday  ? "DayTile_Today"
                                    : "DayTile");
    // Days count from 0 inside and from 1 on screen.
    DayLabel_Label->SetText(TextWith("ui_common_day_number", "{NUMBER}", std::to_string(dayIndex + 1)));
    icon->SetContent(reward, {.infoPopupOnClick = true});
    SetActiveTo(PurchasedIcon_Transform, isPast);
    ShowState(isToday);
}

void CmpDailyReward::ShowState(bool isToday) {
    // Nothing here enables the icon again, so SetContent fills it first. The line below also needs
    // icon->inst to be set.
    if (!isToday) icon->SetFinalIconDisabled();
    CmpRewardIcon::SetValueLabel(Value_Label, *icon->inst, !isToday);
    DayLabel_Label->SetColor(isToday ? Color{1, 1, 1, 1} : OTHER_DAY_TEXT);
    SetActiveTo(IsCurrentContainer_Transform, isToday);
}

// Includes the scale set by SetContent: a 200 wide background on a large tile gives 272.
float CmpDailyReward::Width() const { return float(BG_Sprite->Width()) * transform->LocalScale().x; }

void CmpDailyReward::TickOff() {
    ShowState(false);
    SetActiveTo(PurchasedIcon_Transform, true);
    GAME::RunCR(
        KivCR::Scale(PurchasedIcon_Transform, Vec3(0), Vec3(1), TICK_SECONDS, KivUI::curves().hugeOverShoot));
}
