/*
 * Draws the season's reward track: a page lays out level entries, and each entry drives two tiles,
 * one for the basic reward and one for the pass reward. The entry compares its level with the
 * season and tells each tile whether it is current, reached or taken; the tile turns that into
 * icon, amount, check mark, sparkle and tooltip. Progress is mostly read from the season copy
 * cached by the Events page, while pass ownership and the conversion of rewards go by the live
 * season.
 */
#include "screens/seasons/CmpLevelRewardEntry.hpp"
#include "account/records/RewardRecords.hpp"
#include "account/records/SeasonRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "screens/rewards/PopupRewardInfo.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/KivUITools.hpp"
#include "ui/UITooltip.hpp"
#include "ui/widgets/RaritySparkles.hpp"

KV_RECORD(LevelRewardTile, Component, backing, icon, currentBacking, completeBacking, checkMark, amountLabel)
KV_RECORD(CmpLevelRewardEntry, KivCmp, RegularTrack_LevelRewardTile, SeasonTrack_LevelRewardTile,
          R_LevelLabel_Label, Rail_Sprite, S_NoPass_Transform, Current_Transform, Reached_Transform)
KV_RECORD(CmpLevelRewardPage, KivCmp)

constexpr float ENTRY_WIDTH = 114;

// Currencies show the reward's own value and profile icons a fixed word; the rest use the text
// that comes with the look.
static std::string AmountText(const SeasonRewardDef& reward, const RewardLook& look) {
    switch (reward.rewardType) {
    case eRewardType::HardCurrency:
    case eRewardType::SoftCurrency: return PlusMinusString(reward.value);
    case eRewardType::ProfileIcon: return KivLoc::GetText("ui_common_icon");
    default: return look.amountText;
    }
}

// The tooltip of a reward; one without a picture has none.
static UITooltipContent GetInfo(const SeasonRewardDef& reward) {
    constexpr Color GEMS{1, 0, 1, 1}, COINS{1, 235 / 255.0f, 4 / 255.0f, 1};
    const RewardLook look = RewardLook::Of(reward);
    const std::string amount = PlusMinusString(reward.value);
    const auto info = [](Color color, const std::string& name, const std::string& description) {
        return UITooltipContent{eTooltipType::Generic, KivUITools::Colorize(name, color), description};
    };
    if (look.sprite.empty()) return {};
    switch (reward.rewardType) {
    case eRewardType::HardCurrency: return info(GEMS, look.name, amount);
    case eRewardType::SoftCurrency: return info(COINS, look.name, amount);
    // The hint fits the tile's click handler, which opens the reward's info popup.
    case eRewardType::Chest: return info(look.rarityColor, look.name, KivLoc::GetText("ui_click_for_info"));
    case eRewardType::RandomCardOfRarity:
        return info(look.rarityColor,
                    TextWith("tooltip_random_cards", "{RARITY}", LocalizedName(look.rarity)), amount);
    case eRewardType::SeasonSPBoost: return {};
    default: return info(look.rarityColor, look.name, look.description);
    }
}

void LevelRewardTile::SetState(bool isCurrent, bool isReached, bool isTaken) {
    // Spawned on the first call and kept for later ones, two depth steps above the backing.
    if (!rewardIcon) rewardIcon = CmpRewardIcon::Spawn(icon, backing->Depth() + 2);
    rewardIcon->SetContent(reward, {.showNewFlag = true});
    // Comes after the icon has its content, because a taken reward greys that icon.
    SetPotentialReward(isTaken);
    SetActiveTo(currentBacking, isCurrent);
    SetActiveTo(completeBacking, isTaken);
    // A level without a reward still gets the completed backing, but no check mark.
    SetActiveTo(checkMark, isTaken && reward);
    CheckChestSparkle(isReached);
    // Looks at reward when clicked, so the handler fits whatever the tile holds then.
    GetComponent<KivButton>()->clickCallback = [this] {
        if (reward) PopupRewardInfo::ShowInfo(*reward);
    };
    // An empty tile passes empty content rather than skipping the call, so that a tooltip from an
    // earlier reward does not stay.
    if (KivPlatform::IsTooltipON())
        UITooltipReceiverEX::SetTooltipEX(object, reward ? GetInfo(*reward) : UITooltipContent());
}

void LevelRewardTile::SetPotentialReward(bool isTaken) {
    const RewardLook look = reward ? RewardLook::Of(*reward) : RewardLook();
    // An empty tile has to leave here, since the lines below dereference reward.
    if (look.sprite.empty()) return amountLabel->SetText("");
    amountLabel->SetText(AmountText(*reward, look));
    amountLabel->SetColor(reward->rewardType == eRewardType::WildCardOfRarity ? look.rarityColor
                                                                              : look.amountColor);
    if (!isTaken) return;
    rewardIcon->SetFinalIconDisabled();
    // Overrides the color chosen above.
    amountLabel->SetColor(KivUI::Styles().GetLabelColor(eLabelColorType::DisabledTextGrey));
}

void LevelRewardTile::CheckChestSparkle(bool isReached) {
    const auto sparkles = icon->GetComponent<RaritySparkles>();
    // Hidden first, so that a tile whose chest has been reached or replaced stops sparkling.
    sparkles->Hide();
    if (!reward || reward->rewardType != eRewardType::Chest || isReached) return;
    // The condition holds the sparkle back while a popup is open or the page reports the tile as
    // out of view.
    sparkles->Show(RewardLook::Of(*reward).rarity, [this] {
        return !KivUI::IsShowingPopup() && InnerScreenEvents::instance->IsRewardVisible(transform);
    });
}

// The factor scales only the pop's 0.2; the flash keeps its own timing.
void LevelRewardTile::ShowCollectedCheck(float timeMult) {
    KivCR::Pop(checkMark, 0.2f * timeMult, 0.1f);
    FlashAll(checkMark, GameDefinition().buttonClickHighlight);
}

// Needs an earlier SetState, which creates rewardIcon.
void LevelRewardTile::ShowRewardJuice() {
    FlashAll(transform, GameDefinition().fullFlashLongHighlight);
    KivCR::Pop(rewardIcon->transform, 0.2f, 0.2f);
}

void CmpLevelRewardEntry::SetContent(const LevelRewardContent& content) {
    // Without a schema the entry keeps what it showed before.
    if (!content.schema) return;
    schema = content.schema;
    R_LevelLabel_Label->SetNumber(schema->level);
    SetStateRegular();
    SetStatePremium();
}

// Gives the reward as the player gets it. If Rewards::AsBrought returns another type, a new
// definition is filled with the returned type, id and amount, so the season's shared definition
// stays unchanged. With the same type the original is handed back.
static Ptr<SeasonRewardDef> AsBrought(const Ptr<SeasonRewardDef>& reward, bool isTaken) {
    if (!reward) return nullptr;
    const auto brought = Rewards::AsBrought(reward->ToRewardInst(), SEASON_PRIZE, isTaken);
    if (brought->rewardType == reward->rewardType) return reward;
    const auto coins = Ptr<SeasonRewardDef>::Make();
    coins->rewardType = brought->rewardType;
    coins->typeDefId = brought->defId;
    coins->value = brought->amount;
    return coins;
}

// The season as the page displays it, which can differ from LiveSeason. The page and its cached
// season must exist.
static const PlayerSeasonInst& Shown() { return *InnerScreenEvents::instance->cachedSeasonInst; }

void CmpLevelRewardEntry::SetStateRegular() {
    const int reached = Shown().level;
    // With level 4 reached, levels 1 to 4 are reached and have a full rail, level 5 is current
    // with half a rail, and level 6 and above have an empty one.
    const bool isCurrent = schema->level == reached + 1, isReached = schema->level <= reached;
    RegularTrack_LevelRewardTile->reward =
        AsBrought(schema->BasicReward(), schema->level <= LiveSeason().collectedBasicRewardLevel);
    // isReached is passed twice: a basic reward counts as taken as soon as its level is reached.
    RegularTrack_LevelRewardTile->SetState(isCurrent, isReached, isReached);
    Rail_Sprite->SetFillAmount(isReached ? 1 : isCurrent ? 0.5f : 0);
    SetActiveTo(Reached_Transform, isReached);
    SetActiveTo(Current_Transform, isCurrent);
}

// A new pass unlocks one level after the other.
void CmpLevelRewardEntry::SetStatePremium() {
    const bool hasPass = LiveSeason().HasPass();
    // With a pass the track follows the rewards collected, without one the season level. At level
    // 10 with 3 collected, a pass holder sees levels 1 to 3 taken and 4 current; without a pass,
    // levels 1 to 10 are reached, 11 is current and none is taken.
    const int reached = hasPass ? Shown().collectedPremRewardLevel : Shown().level;
    const bool isReached = schema->level <= reached;
    SeasonTrack_LevelRewardTile->reward =
        AsBrought(schema->PremiumReward(), schema->level <= LiveSeason().collectedPremRewardLevel);
    SeasonTrack_LevelRewardTile->SetState(schema->level == reached + 1, isReached, isReached && hasPass);
    SetActiveTo(S_NoPass_Transform, !hasPass);
}

void CmpLevelRewardEntry::ShowCollectedCheck(float timeMult) {
    RegularTrack_LevelRewardTile->ShowCollectedCheck(timeMult);
    SeasonTrack_LevelRewardTile->ShowCollectedCheck(timeMult);
}

void CmpLevelRewardPage::SetContent(const LevelRewardPageContent& content) {
    CleanupKivCmpList(cmps);
    for (const auto& row : content.pageRewards) {
        const auto entry = ObjFromPrefab<CmpLevelRewardEntry>(transform);
        // The list's size before the push is the index of the new entry, and 7 / 2 is 3, so seven
        // entries run from -342 through 0 to 342. The cast to int matters: an unsigned subtraction
        // would wrap for the first three.
        entry->transform->SetLocalPosition(
            {ENTRY_WIDTH * float(int(cmps.size()) - MAX_CMPS_PER_PAGE / 2), 0, 0});
        entry->SetContent({row});
        cmps.push_back(entry);
    }
}

void CmpLevelRewardPage::Destroy() {
    // The entries are handed back before the page itself goes.
    CleanupKivCmpList(cmps);
    KivCmp::Destroy();
}
