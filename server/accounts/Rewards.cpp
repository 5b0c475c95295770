#include "server/accounts/Rewards.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/ChestDef.hpp"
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

static void Give(PlayerClientData& player, RewardInst& reward, RewardData& told) {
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
            GiveRewards(player, RollChest(player, {.chestDefId = reward.defId, .tier = player.tier}));
        told.chestRewards.push_back(content);
        break;
    }
    case eRewardType::SeasonSPBoost: AddSeasonPoints(*player.seasonInst, reward.amount); break;
    default: break;
    }
}

Ptr<RewardData> GiveRewards(PlayerClientData& player, std::vector<Ptr<RewardInst>> rewards) {
    auto told = Ptr<RewardData>::Make();
    for (const auto& reward : rewards) Give(player, *reward, *told);
    told->valid = true;
    told->rewards = std::move(rewards);
    told->serverSoftCurrencyBalance = told->updatedSoftCurrencyBalance = player.softCurrency;
    told->serverHardCurrencyBalance = told->updatedHardCurrencyBalance = player.hardCurrency;
    told->profileIcons = player.ownedProfileIconIds;
    told->seasonInst = player.seasonInst;
    return told;
}

// Cards of a rarity that chests may hold for this player.
static std::vector<Ptr<CardDef>> CardsToFind(const PlayerClientData& player, eRarityType rarity) {
    std::vector<Ptr<CardDef>> cards;
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        const auto arena = card->GetArenaUnlockDef();
        const bool isFound = card->IsEnabled() && card->inRandomChests && card->IsAvailable() && arena &&
                             arena->tierNumber <= player.highestTier;
        if (isFound && card->rarity == rarity) cards.push_back(card);
    }
    return cards;
}

static int Roll(const ChestAmounts& amounts) {
    return Random::shared.Range(amounts.smallest, amounts.largest + 1);
}

static void RollCards(const PlayerClientData& player, const ChestCardReward& rule, eRarityType rarity,
                      int tier, std::vector<Ptr<RewardInst>>& rewards) {
    Random& random = Random::shared;
    if (random.Value() >= rule.chance) return;
    auto cards = CardsToFind(player, rarity);
    const int kinds = std::min(random.Range(rule.uniqueMin, rule.uniqueMax + 1), int(cards.size()));
    for (int kind = 0; kind < kinds; ++kind) {
        const auto card = cards.begin() + random.Range(0, int(cards.size()));
        const int amount = std::max(Roll(rule.GetAmountsForTier(float(tier))) / kinds, 1);
        rewards.push_back(MakeReward(eRewardType::Card, (*card)->id, amount));
        cards.erase(card);
    }
    if (random.Range(0, 100) >= rule.wildcardChance) return;
    const int wildcards = int(std::lrint(rule.wildcardAmountMultiplier * float(rule.baseAmount)));
    if (wildcards > 0) rewards.push_back(MakeReward(eRewardType::WildCardOfRarity, int(rarity), wildcards));
}

std::vector<Ptr<RewardInst>> RollChest(const PlayerClientData& player, const ChestInst& chest) {
    std::vector<Ptr<RewardInst>> rewards;
    const auto def = chest.Def();
    if (!def) return rewards;
    const auto copy = [&](const std::vector<Ptr<RewardInst>>& fixed) {
        for (const auto& reward : fixed) rewards.push_back(Ptr<RewardInst>::Make(*reward));
        return rewards;
    };
    for (const TutorialChestRewards& first : DefManager::chestDataFile->tutorialChestDefs)
        if (first.chestDefId == def->id) return copy(first.rewards);
    if (!def->overrideRewards.empty()) return copy(def->overrideRewards);

    const int tier = std::max(chest.tier, 1);
    const auto addCurrency = [&](const ChestCurrencyReward& rule, eRewardType type) {
        if (Random::shared.Value() < rule.chance)
            rewards.push_back(MakeReward(type, -1, Roll(rule.GetAmountsForTier(float(tier)))));
    };
    addCurrency(def->goldRewards, eRewardType::SoftCurrency);
    addCurrency(def->starShardRewards, eRewardType::HardCurrency);
    for (size_t rarity = 0; rarity < def->cardRewards.size(); ++rarity)
        RollCards(player, def->cardRewards[rarity], eRarityType(rarity), tier, rewards);
    return rewards;
}
