#include "screens/seasons/CmpOverdrivePage.hpp"
#include "account/records/SeasonRecords.hpp"
#include "content/KivDefinition.hpp"
#include "core/Formatted.hpp"
#include "core/KivMath.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "ui/KivCmp.hpp"

KV_RECORD(CmpOverdrivePage, KivCmp, OverdriveRewardIcon_Transform, OverdriveSeasonRewardIcon_Transform,
          SeasonPassLockedContainer_Transform, OverdriveRewardFill_Sprite, OverdriveSeasonRewardFill_Sprite,
          OverdriveRewardProgressLabel_Label, OverdriveSeasonRewardProgressLabel_Label,
          OverdriveSeasonRewardGrid_Grid)

constexpr int ICON_DEPTH = 10;

void CmpOverdrivePage::OnFirstSpawn() {
    basicIcon = CmpRewardIcon::Spawn(OverdriveRewardIcon_Transform, ICON_DEPTH);
    premIcon = CmpRewardIcon::Spawn(OverdriveSeasonRewardIcon_Transform, ICON_DEPTH);
}

void CmpOverdrivePage::SetContent(const PlayerSeasonInst& season) {
    const Ptr<SeasonDef> def = season.Def();
    const auto show = [](const Ref<CmpRewardIcon>& icon, const Ptr<SeasonRewardDef>& reward, bool locked) {
        if (!reward) return;
        icon->SetContent(reward, {.useLabel = true, .infoPopupOnClick = true});
        if (locked) icon->SetFinalIconDisabled();
    };
    const bool locked = !season.HasPass();
    ShowProgress(season);
    SetActiveTo(SeasonPassLockedContainer_Transform, locked);
    show(basicIcon, KivDefinition::LookupDefinition<SeasonRewardDef>(def->overdriveBasicRewardDefId), false);
    CleanupKivCmpList(cmpRewards);
    if (def->premiumRewards.empty()) return;
    show(premIcon, ClampedElement(def->premiumRewards, season.overdrivePremLevel).RewardDef(), locked);
    for (const auto& step : def->premiumRewards) {
        const auto icon = CmpRewardIcon::Spawn(OverdriveSeasonRewardGrid_Grid->transform, ICON_DEPTH);
        show(icon, step.RewardDef(), locked);
        if (!locked && int(cmpRewards.size()) < season.overdrivePremLevel) icon->Collect(false);
        cmpRewards.push_back(icon);
    }
    OverdriveSeasonRewardGrid_Grid->Reposition();
}

void CmpOverdrivePage::ShowProgress(const PlayerSeasonInst& season) {
    const auto def = season.Def();
    OverdriveRewardFill_Sprite->SetFillAmount(
        KivMath::Share(float(season.overdriveBasicSP), 0, float(def->overdriveBasicSpRequired)));
    OverdriveRewardProgressLabel_Label->SetText(
        Formatted("{0}/{1}", season.overdriveBasicSP, def->overdriveBasicSpRequired));
    if (def->premiumRewards.empty()) return;
    const int required = ClampedElement(def->premiumRewards, season.overdrivePremLevel).spRequired;
    OverdriveSeasonRewardFill_Sprite->SetFillAmount(
        KivMath::Share(float(season.overdrivePremSP), 0, float(required)));
    OverdriveSeasonRewardProgressLabel_Label->SetText(Formatted("{0}/{1}", season.overdrivePremSP, required));
}

void CmpOverdrivePage::Destroy() {
    CleanupKivCmpList(cmpRewards);
    KivCmp::Destroy();
}
