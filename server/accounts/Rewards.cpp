#include "server/accounts/Rewards.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Random.hpp"
#include "server/accounts/Records.hpp"
#include "server/accounts/SeasonOperations.hpp"

Ptr<RewardInst> MakeReward(eRewardType type, int defId, int amount) {
    auto reward = Ptr<RewardInst>::Make();
    reward->rewardType = type;
    reward->defId = defId;
    reward->amount = amount;
    if (type == eRewardType::SoftCurrency) {
        reward->iconName = "Currency_Coin_Icon";
        reward->nameLocToken = "ui_soft_currency_name";
    } else if (type == eRewardType::HardCurrency) {
        reward->iconName = "Currency_Star_Icon";
        reward->nameLocToken = "ui_hard_currency_name";
    }
    return reward;
}

static void Give(PlayerClientData& player, RewardInst& reward, RewardData& told, DateTime now) {
    switch (reward.rewardType) {
    case eRewardType::SoftCurrency:
        reward.oldAmount = int(player.softCurrency);
        player.softCurrency += reward.amount;
        break;
    case eRewardType::HardCurrency:
        reward.oldAmount = int(player.hardCurrency);
        player.hardCurrency += reward.amount;
        break;
    case eRewardType::Card: {
        const Ptr<CardInst> card = Hold(player.cards, &CardInst::cardDefId, reward.defId);
        reward.oldAmount = card->progress;
        card->progress += reward.amount;
        if (card->level == 0) {
            card->level = 1;   // the first one is the card itself
            --card->progress;
        }
        told.updatedCards.push_back(card);
        break;
    }
    case eRewardType::WildCardOfRarity: {
        const auto wildcard = Hold(player.wildcards, &WildcardInst::rarity, eRarityType(reward.defId));
        wildcard->amount += reward.amount;
        told.wildcards.push_back(wildcard);
        break;
    }
    case eRewardType::Skin: told.skins.push_back(Hold(player.skins, &SkinInst::defId, reward.defId)); break;
    case eRewardType::Emote: {
        const size_t before = player.emotes.size();
        const Ptr<EmoteInst> emote = Hold(player.emotes, &EmoteInst::defId, reward.defId);
        if (player.emotes.size() > before) emote->slot = -1;   // not on the wheel yet
        told.emotes.push_back(emote);
        break;
    }
    case eRewardType::ProfileIcon: {
        auto& icons = player.ownedProfileIconIds;
        if (std::find(icons.begin(), icons.end(), reward.defId) == icons.end()) icons.push_back(reward.defId);
        break;
    }
    case eRewardType::Chest: {
        // It is opened at once: the game shows what was in it.
        auto content = Ptr<ChestRewardData>::Make();
        content->defId = reward.defId;
        content->rewardData =
            GiveRewards(player, RollChest({.chestDefId = reward.defId, .tier = player.tier}, now), now);
        told.chestRewards.push_back(content);
        break;
    }
    case eRewardType::SeasonSPBoost: AddSeasonPoints(*player.seasonInst, reward.amount); break;
    default: break;
    }
}

Ptr<RewardData> GiveRewards(PlayerClientData& player, std::vector<Ptr<RewardInst>> rewards, DateTime now) {
    auto told = Ptr<RewardData>::Make();
    for (const auto& reward : rewards) Give(player, *reward, *told, now);
    told->valid = true;
    told->rewards = std::move(rewards);
    Renew(*told, player);
    return told;
}

template <class T, class Key>
static void TakeHeld(std::vector<Ptr<T>>& told, const std::vector<Ptr<T>>& held, Key T::*key) {
    for (auto& record : told)
        if (const auto found = Find(held, key, (*record).*key)) record = found;
}

void Renew(RewardData& told, const PlayerClientData& player) {
    told.serverSoftCurrencyBalance = told.updatedSoftCurrencyBalance = player.softCurrency;
    told.serverHardCurrencyBalance = told.updatedHardCurrencyBalance = player.hardCurrency;
    told.profileIcons = player.ownedProfileIconIds;
    told.seasonInst = player.seasonInst;
    TakeHeld(told.updatedCards, player.cards, &CardInst::cardDefId);
    TakeHeld(told.wildcards, player.wildcards, &WildcardInst::rarity);
    TakeHeld(told.emotes, player.emotes, &EmoteInst::defId);
    for (const auto& chest : told.chestRewards) Renew(*chest->rewardData, player);
}

static bool Happens(float chance) { return chance >= 1 || Random::shared.Value() < chance; }

static int Roll(const ChestAmounts& amounts) {
    return Random::shared.Range(amounts.smallest, std::max(amounts.smallest, amounts.largest) + 1);
}

static std::vector<Ptr<RewardInst>> Copy(const std::vector<Ptr<RewardInst>>& fixed) {
    std::vector<Ptr<RewardInst>> rewards;
    for (const auto& reward : fixed) rewards.push_back(Ptr<RewardInst>::Make(*reward));
    return rewards;
}

// Heroes come in no other chests than those that hold heroic cards.
static std::vector<int> CardsOf(const ChestInst& chest, eRarityType rarity, DateTime now) {
    const bool fromAnywhere =
        chest.chestDefId == ChestDef::ID_HERO || chest.chestDefId == ChestDef::ID_GODDESS;
    std::vector<int> ids;
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        const auto arena = card->GetArenaUnlockDef();
        if (card->rarity != rarity || !card->IsEnabled() || !card->IsAvailable(now)) continue;
        if (!card->inRandomChests && !card->IsHeroCard()) continue;
        if (fromAnywhere || (arena && arena->tierNumber <= chest.tier)) ids.push_back(card->id);
    }
    return ids;
}

static void RollCards(const ChestInst& chest, const ChestCardReward& def, eRarityType rarity, DateTime now,
                      std::vector<Ptr<RewardInst>>& rewards) {
    std::vector<int> cards = CardsOf(chest, rarity, now);
    int left = Roll(def.GetAmountsForTier(float(chest.tier)));
    const int kinds =
        std::min({Random::shared.Range(def.uniqueMin, def.uniqueMax + 1), int(cards.size()), left});
    for (int kindsLeft = kinds; kindsLeft > 0; --kindsLeft) {
        const auto card = cards.begin() + Random::shared.Range(0, int(cards.size()));
        rewards.push_back(MakeReward(eRewardType::Card, *card, left / kindsLeft));
        left -= left / kindsLeft;
        cards.erase(card);
    }
    const int wildcards = RoundToInt(def.wildcardAmountMultiplier * float(def.baseAmount));
    if (wildcards > 0 && Random::shared.Range(0, 100) < def.wildcardChance) {
        rewards.push_back(MakeReward(eRewardType::WildCardOfRarity, int(rarity), wildcards));
    }
}

std::vector<Ptr<RewardInst>> RollChest(const ChestInst& chest, DateTime now) {
    for (const TutorialChestRewards& fixed : DefManager::chestDataFile->tutorialChestDefs) {
        if (fixed.chestDefId == chest.chestDefId) return Copy(fixed.rewards);
    }
    const auto def = KivDefinition::LookupDefinition<ChestDef>(chest.chestDefId);
    if (!def->overrideRewards.empty()) return Copy(def->overrideRewards);

    std::vector<Ptr<RewardInst>> rewards;
    const auto rollCurrency = [&](eRewardType type, const ChestCurrencyReward& currency) {
        if (!Happens(currency.chance)) return;
        rewards.push_back(MakeReward(type, -1, Roll(currency.GetAmountsForTier(float(chest.tier)))));
    };
    rollCurrency(eRewardType::SoftCurrency, def->goldRewards);
    rollCurrency(eRewardType::HardCurrency, def->starShardRewards);
    for (size_t rarity = 0; rarity < def->cardRewards.size(); ++rarity) {
        const ChestCardReward& cards = def->cardRewards[rarity];
        if (Happens(cards.chance)) RollCards(chest, cards, eRarityType(rarity), now, rewards);
    }
    return rewards;
}
