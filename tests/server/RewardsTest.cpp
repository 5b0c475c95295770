/*
 * Calls the reward, chest, upgrade and match functions directly on an account in memory, without
 * requests. Each case gets a fresh fixture whose server supplies the definitions, while the
 * account is separate from the accounts in that server. Cases change `player` or the daily
 * counters to set a scene, then give rewards, roll chests or add wins, and compare the account
 * with the definitions rather than with fixed amounts. Time is the constant NOW and moves only
 * where a case calls PassTime.
 */
#include "server/accounts/Rewards.hpp"
#include "account/records/RecordLists.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/DeckOperations.hpp"
#include "server/accounts/GrownAccount.hpp"
#include "server/accounts/MatchOutcome.hpp"
#include "server/accounts/NewAccount.hpp"
#include "server/accounts/PassingTime.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>
#include <set>

namespace {

constexpr int64_t NOW = 1'900'000'000;
constexpr int RARE_CHEST = 2, LEGENDARY_CHEST = 4;

// The fixture for the cases below, built anew for each. The reference `player` is bound to
// `account`, so it has to be declared after it.
struct FinishedPlayer {
    FinishedPlayer() {
        FillNewAccount(account, eNewAccount::FinishedPlayer, NOW);
        PassTime(account, NOW);
    }
    Ptr<RewardData> Give(const RewardInst& reward) {
        return GiveRewards(player, {Ptr<RewardInst>::Make(reward)}, account.Now());
    }
    // Emotes outside the menu have a slot below 0 and are left out. An empty place stays 0, and a
    // slot above 3 throws and fails the case.
    std::vector<int> EmotesInMenu() const {
        std::vector<int> ids(4);
        for (const auto& emote : player.emotes)
            if (emote->slot >= 0) ids.at(size_t(emote->slot)) = emote->defId;
        return ids;
    }
    // Clears the chests first, so that the one just won is at index 0 and there is room for it. It
    // adds a real win to the account, which also counts towards special chests and the paid wins
    // of the day.
    int ChestOfWin() {
        player.chests.clear();
        AddMatchOutcome(account, {.won = true});
        return player.chests.at(0)->chestDefId;
    }

    LocalServer local;   // has the definitions
    Account account;
    PlayerClientData& player = account.player;
};

// The type is tested before the lookup, because `defId` names a card in card rewards alone.
bool HoldsCard(const std::vector<Ptr<RewardInst>>& rewards, eRarityType rarity) {
    return std::ranges::any_of(rewards, [&](auto& reward) {
        return reward->rewardType == eRewardType::Card &&
               KivDefinition::LookupDefinition<CardDef>(reward->defId)->rarity == rarity;
    });
}

}   // namespace

TEST_CASE_FIXTURE(FinishedPlayer, "rewards hold the rarity that they promise, also in the first arena") {
    CHECK(HoldsCard(RollChest(player, {.chestDefId = RARE_CHEST, .tier = 0}, account.Now()),
                    eRarityType::Rare));
    CHECK(HoldsCard(RollChest(player, {.chestDefId = LEGENDARY_CHEST, .tier = 0}, account.Now()),
                    eRarityType::Legendary));

    // For a random card the second value is a rarity, not a card. The answer names the card that
    // was drawn and keeps the promised amount beside it.
    const auto drawn = Give({eRewardType::RandomCardOfRarity, int(eRarityType::Epic), 3});
    REQUIRE(HoldsCard(drawn->rewards, eRarityType::Epic));
    CHECK(drawn->rewards[0]->generatedFromRandomCardOfRarity);
    CHECK(drawn->rewards[0]->generatedAmount == 3);
    CHECK(drawn->updatedCards.at(0)->progress == drawn->rewards[0]->oldAmount + 3);
}

TEST_CASE_FIXTURE(FinishedPlayer,
                  "some rewards come only now and then, and heroes of later arenas in their own chests") {
    // Counts chests, not cards: a chest with two matching cards adds 1, so the result lies between
    // 0 and 100.
    const auto countOf = [&](int chestDefId, const std::function<bool(const CardDef& card)>& isMeant) {
        int chests = 0;
        for (int i = 0; i < 100; ++i)
            chests += std::ranges::any_of(
                RollChest(player, {.chestDefId = chestDefId}, account.Now()), [&](auto& reward) {
                    return reward->rewardType == eRewardType::Card &&
                           isMeant(*KivDefinition::LookupDefinition<CardDef>(reward->defId));
                });
        return chests;
    };
    const int epics = countOf(RARE_CHEST, [](auto& card) { return card.rarity == eRarityType::Epic; });
    // Bounds instead of an exact number: epics must occur, but in fewer than half of the chests.
    CHECK(epics > 0);
    CHECK(epics < 50);
    const auto isLaterHero = [](auto& card) {
        return card.IsHeroCard() && card.GetArenaUnlockDef()->tierNumber > 3;
    };
    for (const int chest : {ChestDef::ID_HERO, ChestDef::ID_GODDESS}) CHECK(countOf(chest, isLaterHero) > 0);
    CHECK(countOf(LEGENDARY_CHEST, isLaterHero) == 0);
}

TEST_CASE_FIXTURE(FinishedPlayer, "an upgrade takes its coins and cards, and wildcards for those that lack") {
    CardInst& card = *Find(player.cards, &CardInst::cardDefId, 5);
    const auto rarity = card.Def()->rarity;
    const auto next = DefManager::unitProgressionFile->GetProgressionForLevelAndRarity(card.level, rarity);
    const auto wildcards = Hold(player.wildcards, &WildcardInst::rarity, rarity);
    // Two cards short, with three wildcards and exactly the coins needed: two wildcards fill the
    // gap, one is left, and both progress and coins end at 0.
    card.progress = next->amount - 2;
    wildcards->amount = 3;
    player.softCurrency = next->cost;
    CHECK(UpgradeCard(player, card.cardDefId));
    CHECK(card.progress == 0);
    CHECK(wildcards->amount == 1);
    CHECK(player.softCurrency == 0);
}

TEST_CASE_FIXTURE(FinishedPlayer, "cards at their last level are drawn only when there is no other") {
    GrowAccount(account, {"5", "cards=10"});
    // This one card also sets the rarity that is drawn from.
    const auto last = Find(player.cards, &CardInst::cardDefId, 20);
    const auto drawn = [&] {
        std::set<int> ids;
        for (int i = 0; i < 30; ++i)
            ids.insert(
                Give({eRewardType::RandomCardOfRarity, int(last->Def()->rarity), 1})->rewards[0]->defId);
        return ids;
    };
    // With all cards of the rarity at their last level, several different ones are still drawn.
    // Lowering this card to 9 makes it the only one that can grow, and all 30 draws must then
    // choose it.
    CHECK(drawn().size() > 1);
    last->level = 9;
    CHECK(drawn() == std::set{last->cardDefId});
}

TEST_CASE_FIXTURE(FinishedPlayer, "what the player has already comes as coins") {
    const RewardInst things[] = {
        {eRewardType::Emote, 14, 1}, {eRewardType::Skin, 6, 1}, {eRewardType::ProfileIcon, 26, 1}};
    for (const RewardInst& thing : things) {
        CAPTURE(thing.rewardType);
        // The first gift arrives as itself; the second, of the same thing, must turn into coins.
        // The balance is noted in between, so that it shows just the second.
        CHECK(Give(thing)->rewards.at(0)->rewardType == thing.rewardType);
        const int64_t before = player.softCurrency;
        const auto coins = Give(thing)->rewards.at(0);
        CHECK(coins->rewardType == eRewardType::SoftCurrency);
        CHECK(coins->amount > 0);
        CHECK(player.softCurrency == before + coins->amount);
    }
}

TEST_CASE_FIXTURE(FinishedPlayer, "a new emote takes the oldest one's place in the menu") {
    // A copy of the list as it was, for its order: the account's own list changes with the gifts.
    const auto first = player.emotes;
    Give({eRewardType::Emote, 14, 1});
    // From a, b, c, d the menu goes to 14, b, c, d and then to 14, 9, c, d: the second gift
    // replaces b, not the 14 that has just come.
    CHECK(EmotesInMenu() == std::vector{14, first[1]->defId, first[2]->defId, first[3]->defId});
    const auto told = Give({eRewardType::Emote, 9, 1});
    CHECK(EmotesInMenu() == std::vector{14, 9, first[2]->defId, first[3]->defId});
    // The answer must also mention the emote that lost its place, with slot -1, or the game would
    // go on showing it.
    CHECK(Find(told->emotes, &EmoteInst::defId, first[1]->defId)->slot == -1);
}

TEST_CASE_FIXTURE(FinishedPlayer, "a reward of chests has their number and their tier") {
    constexpr int TIER = 8;
    const ChestCurrencyReward& coins = KivDefinition::LookupDefinition<ChestDef>(RARE_CHEST)->goldRewards;
    const int least = coins.GetAmountsForTier(TIER).smallest;
    // Without this gap between the tiers, the amount of coins could not tell which tier the chests
    // were rolled for.
    REQUIRE(least > coins.GetAmountsForTier(float(player.tier)).largest);
    const int64_t before = player.softCurrency;
    CHECK(Give({eRewardType::Chest, RARE_CHEST, 2, TIER})->chestRewards.size() == 2);
    // At least, not exactly: each of the two chests pays an amount between the smallest and the
    // largest of its tier.
    CHECK(player.softCurrency - before >= 2 * least);
}

TEST_CASE_FIXTURE(FinishedPlayer, "a special chest is won once, and the chest for crowns once a day") {
    const auto& special = *DefManager::chestDataFile->specialChests.at(0);
    const DailyCrownsDef& daily = DefManager::globalGameDefs->dailyCrownsDef;
    std::vector<int> won;
    // Twice as many wins as the special chest asks for: if it asks for 3, there are 6 wins, and it
    // must still come once.
    for (int i = 0; i < 2 * special.conditions.at(0).value; ++i) {
        // Filled up before every win, so that the chest for crowns would be due each time if it
        // were not limited to once a day.
        account.dailyCrowns.At(NOW, daily.refreshHours) = daily.requiredCrowns;
        won.push_back(ChestOfWin());
    }
    CHECK(std::ranges::count(won, special.chestDefId) == 1);
    CHECK(std::ranges::count(won, daily.chestDefId) == 1);

    // One refresh period later the crowns start from nothing, so the next win brings another
    // chest. Filling the new day's counter makes the daily chest due again.
    PassTime(account, NOW + daily.refreshHours * 3600);
    CHECK(ChestOfWin() != daily.chestDefId);   // yesterday's crowns do not count
    account.dailyCrowns.count = daily.requiredCrowns;
    CHECK(ChestOfWin() == daily.chestDefId);
}

TEST_CASE_FIXTURE(FinishedPlayer, "wins bring no coins beyond the day's limit, and few trophies at the top") {
    const ArenaDataFile& arenas = *DefManager::arenaDefs;
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    player.tier = 1;
    player.trophies = rules.trophyCapEnd;
    // One win below the limit: the next win is the last that is paid, and the one after it brings
    // no coins.
    account.paidWins.At(NOW, arenas.winLimitRefreshHours) = arenas.winLimit - 1;
    // The return value is the change in trophies. At the end of the cap a win against an equal
    // opponent brings just the minimum.
    CHECK(AddMatchOutcome(account, {.won = true, .opponentTrophies = player.trophies}) ==
          rules.trophyCapMinAwarded);
    CHECK(account.lastMatch.softCurrency > 0);
    // Called for the win it adds; the chest does not matter here.
    ChestOfWin();
    CHECK(account.lastMatch.maxGoldReached);
    CHECK(account.lastMatch.softCurrency == 0);
    PassTime(account, NOW + arenas.winLimitRefreshHours * 3600);
    ChestOfWin();
    CHECK(account.lastMatch.softCurrency > 0);
}
