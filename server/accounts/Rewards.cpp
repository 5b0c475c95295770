/*
 * Works out what a player gets, books it on the account and builds the answer that tells the game.
 * GiveRewards copies the rewards, draws random cards, turns what is already owned into coins and
 * lets Give change the records, first for everything but chests and then for the chests. Each
 * chest is rolled and its content goes through GiveRewards again, so answers nest. Spend takes
 * currency away, and Renew brings an older answer up to date with the account.
 */
#include "server/accounts/Rewards.hpp"
#include "account/records/RecordLists.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "engine/core/Random.hpp"
#include "server/accounts/Challenges.hpp"
#include "server/accounts/SeasonOperations.hpp"

// The types that name no definition bring their picture and their name along.
static void Describe(RewardInst& reward) {
    const auto describe = [&](std::string icon, const char* token) {
        reward.iconName = std::move(icon);
        reward.nameLocToken = token;
    };
    switch (reward.rewardType) {
    case eRewardType::SoftCurrency:
        return describe(IconName(eCurrencyType::SoftCurrency), "ui_soft_currency_name");
    case eRewardType::HardCurrency:
        return describe(IconName(eCurrencyType::HardCurrency), "ui_hard_currency_name");
    // For these two types defId is a rarity, not a card: rarity 2 gives "Icon_Reward_Card_2".
    case eRewardType::RandomCardOfRarity:
        return describe("Icon_Reward_Card_" + std::to_string(reward.defId), "ui_random_card_rarity_title");
    case eRewardType::WildCardOfRarity:
        return describe("Icon_Reward_WildCard_" + std::to_string(reward.defId), "ui_wildcard_name");
    case eRewardType::SeasonSPBoost: return describe("Icon_SP_Boost", "ui_season_sp_bonus_info_name");
    default: break;
    }
}

Ptr<RewardInst> MakeReward(eRewardType type, int defId, int amount) {
    auto reward = Ptr<RewardInst>::Make(RewardInst{type, defId, amount});
    Describe(*reward);
    return reward;
}

// A card that the player does not hold stays in, and so does everything when there are no
// progressions. If each one is finished, the list stays as it was, so a list with cards in it
// never comes out empty.
void LeaveOutFinished(const PlayerClientData& player, std::vector<int>& cardDefIds) {
    std::vector<int> growing = cardDefIds;
    std::erase_if(growing, [&](int id) {
        const auto card = Find(player.cards, &CardInst::cardDefId, id);
        const auto& levels = DefManager::unitProgressionFile;
        return card && levels && !levels->GetProgressionForLevelAndRarity(card->level, card->Def()->rarity);
    });
    if (!growing.empty()) cardDefIds = std::move(growing);
}

// Those that are found up to that arena or, when it has none, in the first one that has. Heroes come only where
// heroic cards are asked for.
static std::vector<int> CardsOf(const PlayerClientData& player, eRarityType rarity, int tier, DateTime now) {
    std::vector<std::pair<int, int>> found;   // tier and id
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        const auto arena = card->GetArenaUnlockDef();
        if (card->rarity != rarity || !card->IsEnabled() || !card->IsAvailable(now) || !arena) continue;
        if (card->inRandomChests || card->IsHeroCard()) found.emplace_back(arena->tierNumber, card->id);
    }
    std::ranges::sort(found);
    std::vector<int> ids;
    // The list is sorted by tier, so its front is the lowest arena that has such a card. With
    // cards at 4, 4 and 6, tier 2 is raised to 4 and gives the first two. When nothing was found,
    // the loop does not run and front() is not reached.
    for (const auto& [foundAt, id] : found)
        if (foundAt <= std::max(tier, found.front().first)) ids.push_back(id);
    LeaveOutFinished(player, ids);
    return ids;
}

static void DrawCard(const PlayerClientData& player, RewardInst& reward, DateTime now) {
    const std::vector<int> cards = CardsOf(player, eRarityType(reward.defId), player.highestTier, now);
    // defId stays as it is, since a wild card reads it as the rarity too.
    if (cards.empty()) {
        // Good for the first card of that rarity that there will be.
        reward.rewardType = eRewardType::WildCardOfRarity;
        return;
    }
    // The new value is complete before it is assigned, so the old amount can still be read here.
    // It clears the picture and name as well, which is why GiveRewards draws before it describes.
    reward = {.rewardType = eRewardType::Card,
              .defId = cards[size_t(Random::shared.Range(0, int(cards.size())))],
              .amount = reward.amount,
              .generatedFromRandomCardOfRarity = true,
              .generatedAmount = reward.amount};
}

// Only things that one can have once are owned in this sense; cards and currencies add up and are
// never turned into coins.
static bool Owns(const PlayerClientData& player, const RewardInst& thing) {
    switch (thing.rewardType) {
    case eRewardType::Skin: return bool(Find(player.skins, &SkinInst::defId, thing.defId));
    case eRewardType::Emote: return bool(Find(player.emotes, &EmoteInst::defId, thing.defId));
    case eRewardType::ProfileIcon: return Contains(player.ownedProfileIconIds, thing.defId);
    default: return false;
    }
}

// Books one reward and notes in told what has changed. The season record has to exist, as chests,
// points and boosts use it unchecked.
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
        card->level = std::max(card->level, 1);
        // A copy, so that what a later chest adds to the card does not show in this answer.
        told.updatedCards.push_back(Ptr<CardInst>::Make(*card));
        break;
    }
    case eRewardType::WildCardOfRarity: {
        const auto wildcard = Hold(player.wildcards, &WildcardInst::rarity, eRarityType(reward.defId));
        wildcard->amount += reward.amount;
        told.wildcards.push_back(Ptr<WildcardInst>::Make(*wildcard));
        break;
    }
    case eRewardType::Skin: told.skins.push_back(Hold(player.skins, &SkinInst::defId, reward.defId)); break;
    case eRewardType::Emote:
        Hold(player.emotes, &EmoteInst::defId, reward.defId);
        PlaceEmotes(player);
        // Placing the new emote can move others out of their slots, so the whole list is told
        // afresh in place of what an earlier emote has left there.
        told.emotes.clear();
        for (const auto& emote : player.emotes) told.emotes.push_back(Ptr<EmoteInst>::Make(*emote));
        break;
    case eRewardType::ProfileIcon: AddIfNotExists(player.ownedProfileIconIds, reward.defId); break;
    case eRewardType::Chest: {
        // They are opened at once: the game shows what was in them.
        const ChestInst chest{.chestDefId = reward.defId,
                              .tier = reward.tier >= 0 ? reward.tier : player.tier};
        // One after the other: what the first chest brings is owned by the time the second is
        // given, and comes as coins from there.
        for (int i = 0; i < reward.amount; ++i) {
            auto content = RollChest(player, chest, now);
            FavourSeasonCards(*player.seasonInst, reward.defId, content);
            told.chestRewards.push_back(Ptr<ChestRewardData>::Make(
                ChestRewardData{reward.defId, GiveRewards(player, std::move(content), now)}));
        }
        break;
    }
    // The bonus is added on top, so the amount in the reward stays the one without it.
    case eRewardType::SP: EarnSeasonPoints(*player.seasonInst, reward.amount); break;
    case eRewardType::SeasonSPBoost: player.seasonInst->spBonusPercent += reward.amount; break;
    default: break;
    }
}

// Season and quests are the player's own records, not copies as the cards are, so later changes to
// them show in this answer too.
static void TellAccount(RewardData& told, const PlayerClientData& player) {
    told.serverSoftCurrencyBalance = told.updatedSoftCurrencyBalance = player.softCurrency;
    told.serverHardCurrencyBalance = told.updatedHardCurrencyBalance = player.hardCurrency;
    told.profileIcons = player.ownedProfileIconIds;
    told.prizesInCoins = player.prizesInCoins;
    told.seasonInst = player.seasonInst;
    told.quests = player.quests;
}

Ptr<RewardData> GiveRewards(PlayerClientData& player, std::vector<Ptr<RewardInst>> rewards, DateTime now,
                            const std::string& prize) {
    auto told = Ptr<RewardData>::Make();
    const auto give = [&](bool chests) {
        for (const auto& reward : rewards) {
            if ((reward->rewardType == eRewardType::Chest) != chests) continue;
            if (Owns(player, *reward)) {
                // The note has to be taken before InCoins overwrites the reward that it is about.
                // What comes out of chests is given without a prize and leaves no note.
                if (!prize.empty()) AddIfNotExists(player.prizesInCoins, reward->NoteOf(prize));
                *reward = reward->InCoins();
                Describe(*reward);
            }
            Give(player, *reward, *told, now);
            // Counts what was really given, so a skin that the player had already counts as the
            // coins it has become.
            CountForChallenges(player, *reward);
        }
    };
    for (auto& reward : rewards) {
        reward = Ptr<RewardInst>::Make(*reward);   // the given one may be a definition's
        if (reward->rewardType == eRewardType::RandomCardOfRarity) DrawCard(player, *reward, now);
        Describe(*reward);
    }
    // Chests are shown last, and until then nobody knows what is in them.
    give(false);
    TellAccount(*told, player);
    give(true);
    // GiveEndOfSeasonRewards tells by this flag what has been given already.
    told->valid = true;
    told->rewards = std::move(rewards);
    return told;
}

// Puts the player's own record in the place of each copy with the same key; a copy whose record is
// gone stays.
template <class T, class Key>
static void TakeHeld(std::vector<Ptr<T>>& told, const std::vector<Ptr<T>>& held, Key T::*key) {
    for (auto& record : told)
        if (const auto found = Find(held, key, (*record).*key)) record = found;
}

// Counts on the list being in the order in which the emotes came. With 4 slots and 6 emotes, the
// first two get -1 and the others slots 2, 3, 0 and 1; a seventh gets 2, which the third then
// loses. The sum on the left side avoids an unsigned count - slots, which would wrap when there
// are fewer emotes than slots.
void PlaceEmotes(PlayerClientData& player) {
    const size_t slots = size_t(DefManager::emoteDataFile->emoteSlots), count = player.emotes.size();
    for (size_t i = 0; i < count; ++i) player.emotes[i]->slot = i + slots >= count ? int(i % slots) : -1;
}

bool Spend(PlayerClientData& player, eCurrencyType currency, int cost) {
    if (currency != eCurrencyType::SoftCurrency && currency != eCurrencyType::HardCurrency)
        return currency == eCurrencyType::None && cost == 0;
    int64_t& balance = currency == eCurrencyType::SoftCurrency ? player.softCurrency : player.hardCurrency;
    // A negative cost would add to the balance. When this refuses, nothing has changed yet.
    if (cost < 0 || balance < cost) return false;
    balance -= cost;
    if (currency == eCurrencyType::SoftCurrency)
        CountForChallenges(player, eSeasonChallengeType::SpendGold, cost);
    return true;
}

void Renew(RewardData& told, const PlayerClientData& player) {
    TellAccount(told, player);
    TakeHeld(told.updatedCards, player.cards, &CardInst::cardDefId);
    TakeHeld(told.wildcards, player.wildcards, &WildcardInst::rarity);
    TakeHeld(told.emotes, player.emotes, &EmoteInst::defId);
    for (const auto& chest : told.chestRewards) Renew(*chest->rewardData, player);
}

static bool Happens(float chance) { return chance >= 1 || Random::shared.Value() < chance; }

// Both ends can come up. If the largest is below the smallest, as with 5 and 3, the result is the
// smallest.
static int Roll(const ChestAmounts& amounts) {
    return Random::shared.Range(amounts.smallest, std::max(amounts.smallest, amounts.largest) + 1);
}

static void RollCards(const PlayerClientData& player, const ChestInst& chest, const ChestCardReward& def,
                      eRarityType rarity, DateTime now, std::vector<Ptr<RewardInst>>& rewards) {
    // With the highest possible tier, no card is left out for its arena.
    const bool fromAnywhere =
        chest.chestDefId == ChestDef::ID_HERO || chest.chestDefId == ChestDef::ID_GODDESS;
    std::vector<int> cards =
        CardsOf(player, rarity, fromAnywhere ? std::numeric_limits<int>::max() : chest.tier, now);
    int left = Roll(def.GetAmountsForTier(float(chest.tier)));
    // No more kinds than there are cards to choose from or copies to hand out, so each kind gets
    // at least one, and without any card the loop does not run.
    const int kinds = std::min(
        {std::max(Random::shared.Range(def.uniqueMin, def.uniqueMax + 1), 1), int(cards.size()), left});
    // Shares out what is left among the kinds that are left, so the remainders are not lost: 10
    // copies in 3 kinds become 3, 3 and 4. Erasing the card keeps it from being drawn twice.
    for (int kindsLeft = kinds; kindsLeft > 0; --kindsLeft) {
        const auto card = cards.begin() + Random::shared.Range(0, int(cards.size()));
        rewards.push_back(MakeReward(eRewardType::Card, *card, left / kindsLeft));
        left -= left / kindsLeft;
        cards.erase(card);
    }
    // Wild cards come from the base amount and not from the roll, and also when there was no card
    // to draw. Their chance is in percent, unlike the others here, where 1 is certain.
    const int wildcards = RoundToInt(def.wildcardAmountMultiplier * float(def.baseAmount));
    if (wildcards > 0 && Random::shared.Range(0, 100) < def.wildcardChance) {
        rewards.push_back(MakeReward(eRewardType::WildCardOfRarity, int(rarity), wildcards));
    }
}

std::vector<Ptr<RewardInst>> RollChest(const PlayerClientData& player, const ChestInst& chest, DateTime now) {
    const auto def = KivDefinition::LookupDefinition<ChestDef>(chest.chestDefId);
    // These are the definition's own records, which is why GiveRewards copies before it changes
    // anything. The chest's id has to name a definition, as it is used unchecked.
    if (const auto& fixed = DefManager::chestDataFile->FixedRewards(*def); !fixed.empty()) return fixed;

    std::vector<Ptr<RewardInst>> rewards;
    const auto rollCurrency = [&](eRewardType type, const ChestCurrencyReward& currency) {
        if (!Happens(currency.chance)) return;
        rewards.push_back(MakeReward(type, -1, Roll(currency.GetAmountsForTier(float(chest.tier)))));
    };
    rollCurrency(eRewardType::SoftCurrency, def->goldRewards);
    rollCurrency(eRewardType::HardCurrency, def->starShardRewards);
    // The position in the list is the rarity.
    for (size_t rarity = 0; rarity < def->cardRewards.size(); ++rarity) {
        const ChestCardReward& cards = def->cardRewards[rarity];
        if (Happens(cards.chance)) RollCards(player, chest, cards, eRarityType(rarity), now, rewards);
    }
    return rewards;
}
