/*
 * Shows what a player earns in a season's overdrive: a basic reward with its progress bar, and a
 * row of premium steps with a bar for the current one. SetContent builds the row for a season, and
 * the two Refresh methods update either half later, each ending in ShowProgress so that the bars
 * match the icons. Whether the premium half is locked depends on the live season's pass, the rest
 * on the season passed in.
 */
#include "screens/seasons/CmpOverdrivePage.hpp"
#include "account/records/SeasonRecords.hpp"
#include "content/KivDefinition.hpp"
#include "core/KivMath.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "ui/KivCmp.hpp"

KV_RECORD(CmpOverdrivePage, KivCmp, OverdriveRewardIcon_Transform, OverdriveSeasonRewardIcon_Transform,
          SeasonPassLockedContainer_Transform, OverdriveRewardFill_Sprite, OverdriveSeasonRewardFill_Sprite,
          OverdriveRewardProgressLabel_Label, OverdriveSeasonRewardProgressLabel_Label,
          OverdriveSeasonRewardGrid_Grid)

constexpr int ICON_DEPTH = 10;

// These two icons are made once and only refilled afterwards, unlike the grid's icons, which
// SetContent rebuilds.
void CmpOverdrivePage::OnFirstSpawn() {
    basicIcon = CmpRewardIcon::Spawn(OverdriveRewardIcon_Transform, ICON_DEPTH);
    premIcon = CmpRewardIcon::Spawn(OverdriveSeasonRewardIcon_Transform, ICON_DEPTH);
}

void CmpOverdrivePage::SetContent(const PlayerSeasonInst& season) {
    RefreshBasicContent(season);
    CleanupKivCmpList(cmpRewards);
    // One icon for each premium step. RefreshPremContent uses the same index for both lists, so a
    // season with another set of steps has to go through SetContent first.
    for (size_t i = 0; i < season.Def()->premiumRewards.size(); ++i)
        cmpRewards.push_back(CmpRewardIcon::Spawn(OverdriveSeasonRewardGrid_Grid->transform, ICON_DEPTH));
    OverdriveSeasonRewardGrid_Grid->Reposition();
    // The first drawing plays no collect effect, even for steps collected before.
    RefreshPremContent(season, false);
}

void CmpOverdrivePage::RefreshBasicContent(const PlayerSeasonInst& season) {
    basicReward = KivDefinition::LookupDefinition<SeasonRewardDef>(season.Def()->overdriveBasicRewardDefId);
    basicIcon->SetContent(basicReward, {.useLabel = true, .infoPopupOnClick = true});
    ShowProgress(season);
}

// Without a pass nothing is ticked off: the steps that were passed are still to be had.
void CmpOverdrivePage::RefreshPremContent(const PlayerSeasonInst& season, bool playCollectEffect) {
    const auto& steps = season.Def()->premiumRewards;
    const bool locked = !LiveSeason().HasPass();
    SetActiveTo(SeasonPassLockedContainer_Transform, locked);
    // With no steps there is no element to pick, so the reward is null. ShowProgress picks its
    // step by the same level, which keeps icon and bar on the same one.
    currentReward = steps.empty() ? nullptr : ClampedElement(steps, season.overdrivePremLevel).RewardDef();
    premIcon->SetContent(currentReward, {.useLabel = true, .infoPopupOnClick = true});
    // Follows SetContent, so that the greying applies to the reward just set.
    if (locked) premIcon->SetFinalIconDisabled();
    for (int i = 0; i < int(cmpRewards.size()); ++i) {
        const auto& icon = cmpRewards[size_t(i)];
        icon->SetContent(steps[size_t(i)].RewardDef(),
                         {.useLabel = true, .infoPopupOnClick = true, .useTriangleTop = true});
        // Locked steps are all greyed and none is collected. With a pass and 3 steps collected,
        // icons 0, 1 and 2 are marked, and only icon 2, the newest, plays the effect when it is
        // asked for.
        if (locked)
            icon->SetFinalIconDisabled();
        else if (i < season.collectedOverdrivePremRewardLevel)
            icon->Collect(playCollectEffect && i == season.collectedOverdrivePremRewardLevel - 1);
    }
    ShowProgress(season);
}

void CmpOverdrivePage::ShowProgress(const PlayerSeasonInst& season) {
    const auto def = season.Def();
    OverdriveRewardFill_Sprite->SetFillAmount(
        KivMath::Share(float(season.overdriveBasicSP), 0, float(def->overdriveBasicSpRequired)));
    OverdriveRewardProgressLabel_Label->SetText(ToCommaString(season.overdriveBasicSP) + "/" +
                                                ToCommaString(def->overdriveBasicSpRequired));
    // Only the basic bar can be drawn without premium steps, as there is no requirement to measure
    // the other against.
    if (def->premiumRewards.empty()) return;
    const int required = ClampedElement(def->premiumRewards, season.overdrivePremLevel).spRequired;
    OverdriveSeasonRewardFill_Sprite->SetFillAmount(
        KivMath::Share(float(season.overdrivePremSP), 0, float(required)));
    OverdriveSeasonRewardProgressLabel_Label->SetText(ToCommaString(season.overdrivePremSP) + "/" +
                                                      ToCommaString(required));
}

void CmpOverdrivePage::Destroy() {
    // Only the grid's icons are given back; the two large ones stay with the page for its next
    // use.
    CleanupKivCmpList(cmpRewards);
    KivCmp::Destroy();
}
