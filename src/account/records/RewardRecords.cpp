/*
 * Turns a reward into the icon, name and text that a player sees, and works out what a repeated
 * one is worth in coins. The methods of RewardInst choose by type; where the thing has a
 * definition, About fetches it by defId and answers with an empty string if there is none. IsNew
 * also depends on this device's data in PlayerManager. InCoins builds a new reward and leaves the
 * original as it was.
 */
#include "account/records/RewardRecords.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/RecordLists.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(RewardInst, void, rewardType, defId, amount, tier, iconName, nameLocToken, oldAmount,
          generatedFromRandomCardOfRarity, generatedAmount)
KV_RECORD(RewardData, void, valid, rewards, chestRewards, serverSoftCurrencyBalance,
          serverHardCurrencyBalance, updatedSoftCurrencyBalance, updatedHardCurrencyBalance, updatedCards,
          skins, emotes, profileIcons, prizesInCoins, wildcards, quests, seasonInst)
KV_RECORD(ChestRewardData, void, defId, rewardData)
KV_RECORD(OpenChestData, void, rewardData, chestDefId)
KV_RECORD(EndOfSeasonRewardData, void, seasonDefId, rewardData)

// What `get` answers about the rewarded thing; empty when there is no such definition.
template <class T, class F> static std::string About(int defId, F get) {
    const auto def = KivDefinition::LookupDefinition<T>(defId);
    return def ? std::string(get(*def)) : "";
}

// Currencies and rewards known only by rarity carry their own icon; the other types shown find
// theirs through defId.
std::string RewardInst::ValueIcon() const {
    switch (rewardType) {
    case eRewardType::HardCurrency:
    case eRewardType::SoftCurrency:
    case eRewardType::RandomCardOfRarity:
    case eRewardType::WildCardOfRarity: return iconName;
    case eRewardType::Skin: return About<SkinDef>(defId, [](auto& skin) { return skin.Icon(); });
    case eRewardType::Chest: return About<ChestDef>(defId, [](auto& chest) { return chest.icon; });
    case eRewardType::Card: return About<CardDef>(defId, [](auto& card) { return card.IconName(); });
    case eRewardType::Emote: return About<EmoteDef>(defId, [](auto& emote) { return emote.IconName(); });
    case eRewardType::ProfileIcon:
        return About<PlayerProfileIconDef>(defId, [](auto& icon) { return icon.SpriteName(); });
    default: return "";
    }
}

std::string RewardInst::ValueName() const {
    switch (rewardType) {
    case eRewardType::HardCurrency:
    case eRewardType::SoftCurrency:
    case eRewardType::RandomCardOfRarity:
    case eRewardType::WildCardOfRarity: return KivLoc::GetText(nameLocToken);
    case eRewardType::Skin: return About<SkinDef>(defId, [](auto& skin) { return skin.SkelSkinName(); });
    case eRewardType::Chest:
        return About<ChestDef>(defId, [](auto& chest) { return chest.GetLocalizedName(); });
    case eRewardType::Card: return About<CardDef>(defId, [](auto& card) { return card.Name(); });
    // One name serves for all emotes, so defId plays no part here.
    case eRewardType::Emote: return EmoteDef::Type();
    case eRewardType::ProfileIcon: return KivLoc::GetText("ui_common_icon");
    default: return "";
    }
}

std::string RewardInst::Desc() const {
    // The enumerator's number is part of the text key: a type with the value 3 reads
    // ui_reward_type_3. Renumbering eRewardType would therefore pick other texts.
    const std::string token = "ui_reward_type_" + std::to_string(int(rewardType));
    const auto withAmount = [&] { return TextWith(token, "{AMOUNT}", ToCommaString(amount)); };
    switch (rewardType) {
    case eRewardType::HardCurrency:
    case eRewardType::SoftCurrency: return withAmount();
    case eRewardType::Card:
        // The amount is filled in first and the card's name second; a card without a definition
        // leaves the whole text empty.
        return About<CardDef>(defId,
                              [&](auto& card) { return Replaced(withAmount(), "{NAME}", card.Name()); });
    case eRewardType::Chest: return ValueName();
    case eRewardType::Skin:
    case eRewardType::Emote: return KivLoc::GetText(token);
    default: return "";
    }
}

bool RewardInst::IsNew() const {
    const auto& device = PlayerManager::persistentDeviceData;
    if (!device) return false;
    switch (rewardType) {
    case eRewardType::Skin: return device->IsSkinNew(defId);
    case eRewardType::Card: return device->IsCardNew(defId);
    case eRewardType::Emote: return device->IsEmoteNew(defId);
    case eRewardType::ProfileIcon:
        // An icon counts as new while the account owns it and currentIcons on this device does not
        // list it.
        return PlayerManager::HasProfileIcon(defId) && !Contains(device->currentIcons, defId);
    default: return false;
    }
}

// Only a card that is found and ranks at least Legendary is not small, so the result rests on
// eRarityType running from common to rare.
bool RewardInst::IsSmallReward() const {
    const auto card =
        rewardType == eRewardType::Card ? KivDefinition::LookupDefinition<CardDef>(defId) : nullptr;
    return !card || card->rarity < eRarityType::Legendary;
}

bool RewardInst::CanShowReveal() const {
    switch (rewardType) {
    case eRewardType::Skin:
    case eRewardType::Card:
    case eRewardType::Emote:
    case eRewardType::RandomCardOfRarity:
    case eRewardType::ProfileIcon:
    case eRewardType::WildCardOfRarity: return true;
    default: return false;
    }
}

bool RewardInst::IsOwnedOnce() const {
    return rewardType == eRewardType::Skin || rewardType == eRewardType::Emote ||
           rewardType == eRewardType::ProfileIcon;
}

// Meant for the types that IsOwnedOnce accepts, since whatever is neither skin nor emote is looked
// up as a profile icon. A missing definition counts as Common.
static eRarityType RarityOf(const RewardInst& thing) {
    const auto of = [](const auto& def) { return def ? def->rarity : eRarityType::Common; };
    switch (thing.rewardType) {
    case eRewardType::Skin: return of(KivDefinition::LookupDefinition<SkinDef>(thing.defId));
    case eRewardType::Emote: return of(KivDefinition::LookupDefinition<EmoteDef>(thing.defId));
    default: return of(KivDefinition::LookupDefinition<PlayerProfileIconDef>(thing.defId));
    }
}

// The rarity's number picks the price: 1 gives 500 coins and 2 gives 1200. The braces fill
// rewardType, defId and amount by position, so a field declared before amount would shift them.
RewardInst RewardInst::InCoins() const {
    constexpr std::array BY_RARITY{150, 500, 1200, 2500, 2500};
    return {eRewardType::SoftCurrency, -1, ClampedElement(BY_RARITY, int(RarityOf(*this)))};
}

// For SEASON_PRIZE and defId 12 the note starts with "season: " and ends in 12. PlayerClientData
// holds such notes as plain text, so after a change of layout new notes would no longer equal
// those already held.
std::string RewardInst::NoteOf(const std::string& prize) const {
    return Formatted("{0}: {1} {2}", prize, rewardType, defId);
}

std::string IconName(eCurrencyType currency) {
    switch (currency) {
    case eCurrencyType::SoftCurrency: return "Currency_Coin_Icon";
    case eCurrencyType::HardCurrency: return "Currency_Star_Icon";
    default: return "";
    }
}

std::string LocalizedName(eCurrencyType currency) {
    switch (currency) {
    case eCurrencyType::SoftCurrency: return KivLoc::GetText("ui_soft_currency_name");
    case eCurrencyType::HardCurrency: return KivLoc::GetText("ui_hard_currency_name");
    default: return "";
    }
}

// Null when no reward has this type, so callers must check.
Ptr<RewardInst> RewardData::GetRewardOfType(eRewardType type) const {
    return Find(rewards, &RewardInst::rewardType, type);
}
