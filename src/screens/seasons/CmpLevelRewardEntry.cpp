#include "screens/seasons/CmpLevelRewardEntry.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/anim/SkeletonData.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(LevelRewardTile, Component, backing, icon, currentBacking, completeBacking, checkMark, amountLabel)
KV_RECORD(CmpLevelRewardEntry, KivCmp, RegularTrack_LevelRewardTile, SeasonTrack_LevelRewardTile,
          R_LevelLabel_Label, LevelDisc_Sprite, Rail_Sprite, S_NoPass_Transform, Current_Transform)
KV_RECORD(CmpLevelRewardPage, KivCmp)

constexpr float ENTRY_WIDTH = 114;

static std::string AmountText(const SeasonRewardDef& reward, const RewardLook& look) {
    switch (reward.rewardType) {
    case eRewardType::Skin:
    case eRewardType::Emote:
    case eRewardType::ProfileIcon: return look.amountText;
    case eRewardType::Chest: return KivLoc::GetText("ui_chest_title");
    case eRewardType::SeasonSPBoost: return Formatted("+{0}%", reward.value);
    default: return Formatted("+{0}", reward.value);
    }
}

void LevelRewardTile::Show(const Ptr<SeasonRewardDef>& value, bool isCurrent, bool isTaken) {
    reward = value;
    if (!rewardIcon) rewardIcon = CmpRewardIcon::Spawn(icon, backing->Depth() + 2);
    SetActiveTo(icon, bool(reward));
    SetActiveTo(currentBacking, isCurrent);
    SetActiveTo(completeBacking, isTaken);
    SetActiveTo(checkMark, isTaken && reward);
    amountLabel->SetText("");
    const auto sparkles = icon->GetComponent<RaritySparkles>();
    sparkles->Hide();
    GetComponent<KivButton>()->clickCallback = [this] {
        if (reward) PopupRewardInfo::ShowInfo(*reward);
    };
    if (!reward) return;

    const RewardLook look = RewardLook::Of(*reward);
    rewardIcon->SetContent(reward, {.showNewFlag = !isTaken});
    if (isTaken) rewardIcon->SetFinalIconDisabled();
    amountLabel->SetText(AmountText(*reward, look));
    amountLabel->SetColor(isTaken ? Color{0.72f, 0.72f, 0.8f, 1} : look.amountColor);
    if (reward->rewardType == eRewardType::Chest && !isTaken)
        sparkles->Show(look.rarity, [this] {
            return !KivUI::IsShowingPopup() && InnerScreenEvents::instance->IsRewardVisible(transform);
        });
}

void CmpLevelRewardEntry::ShowFor(int reachedLevel, bool hasSeasonPass) {
    const bool collected = reachedLevel >= schema->level;
    isCurrent = schema->level == reachedLevel + 1;
    RegularTrack_LevelRewardTile->Show(schema->BasicReward(), isCurrent, collected);
    SeasonTrack_LevelRewardTile->Show(schema->PremiumReward(), isCurrent, collected && hasSeasonPass);
    R_LevelLabel_Label->SetNumber(schema->level);
    LevelDisc_Sprite->SetSprite(collected ? "SeasonDisc_Yellow" : "SeasonDisc_Violet");
    Rail_Sprite->SetFillAmount(collected ? 1 : isCurrent ? 0.5f : 0);
    SetActiveTo(Current_Transform, isCurrent);
    SetActiveTo(S_NoPass_Transform, !hasSeasonPass);
}

void CmpLevelRewardPage::SetContent(std::span<const Ptr<SeasonRewardSchemaDef>> pageRewards) {
    CleanupKivCmpList(cmps);
    for (const auto& row : pageRewards) {
        const auto entry = ObjFromPrefab<CmpLevelRewardEntry>(transform);
        entry->transform->SetLocalPosition(
            {ENTRY_WIDTH * float(int(cmps.size()) - MAX_CMPS_PER_PAGE / 2), 0, 0});
        entry->schema = row;
        cmps.push_back(entry);
    }
}

void CmpLevelRewardPage::Destroy() {
    CleanupKivCmpList(cmps);
    KivCmp::Destroy();
}
