#include "server/accounts/Rewards.hpp"
#include "engine/core/Random.hpp"

// What a chest holds at tier 0; each tier adds half as much again. It stands in for the definitions of chests.
constexpr int COINS = 60, COIN_SPREAD = 30;
constexpr int CARD_KINDS = 3, CARDS_OF_A_KIND = 4, CARD_SPREAD = 4;
constexpr int GEMS = 5, GEM_CHANCE = 25;   // percent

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

// The held record with that key, or a new one behind the others.
template <class T, class Key> static Ptr<T> Hold(std::vector<Ptr<T>>& list, Key T::*key, Key value) {
    for (const auto& held : list) {
        if ((*held).*key == value) return held;
    }
    auto record = Ptr<T>::Make();
    (*record).*key = value;
    list.push_back(record);
    return record;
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

std::vector<Ptr<RewardInst>> RollChest(const PlayerClientData& player, const ChestInst& chest) {
    Random& random = Random::shared;
    const auto atTier = [&](int amount) { return amount + amount * chest.tier / 2; };
    std::vector<Ptr<RewardInst>> rewards = {
        MakeReward(eRewardType::SoftCurrency, -1, atTier(COINS + random.Range(0, COIN_SPREAD)))};
    if (random.Range(0, 100) < GEM_CHANCE) rewards.push_back(MakeReward(eRewardType::HardCurrency, -1, GEMS));

    auto cards = player.cards;
    for (int kind = 0; kind < CARD_KINDS && !cards.empty(); ++kind) {
        const auto card = cards.begin() + random.Range(0, int(cards.size()));
        const int amount = atTier(CARDS_OF_A_KIND + random.Range(0, CARD_SPREAD));
        rewards.push_back(MakeReward(eRewardType::Card, (*card)->cardDefId, amount));
        cards.erase(card);
    }
    return rewards;
}
