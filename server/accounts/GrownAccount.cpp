/*
 * Turns fresh accounts into ones that look long played, either from a list of words or from the
 * player id alone. GrowAccount takes the first word as the tier, sets bonuses and season, then
 * applies the other words in order, so the last value of a repeated word stands. MakeOneOfCrowd
 * leaves nothing to chance: the same id gives the same name, picture and trophies. Both change the
 * account in place.
 */
#include "server/accounts/GrownAccount.hpp"
#include "account/records/RecordLists.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "server/DevControls.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/ChestOperations.hpp"
#include "server/accounts/DailyBonuses.hpp"
#include "server/accounts/SeasonOperations.hpp"

// For the tutorial tier it succeeds without touching the player. An unknown tier is refused before
// anything has changed.
static bool ReachTier(PlayerClientData& player, int tier) {
    const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(tier);
    if (!arena) return false;
    if (tier == ArenaDataFile::TUTORIAL_ARENA_TIER_NUMBER) return true;
    player.tier = player.highestTier = tier;
    // FindTier asks for the upper limit to enter an arena and the lower one to stay, so the larger
    // of the two satisfies both.
    player.trophies = player.highestTrophies = std::max(arena->trophyLowerLimit, arena->trophyUpperLimit);
    player.trainingBattlesWon = DefManager::globalGameDefs->TrainingBattles();
    for (const auto& chest : player.chests) chest->tier = tier;
    return true;
}

static void GiveAllCards(Account& account, int level) {
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        if (card->IsEnabled() && card->IsAvailable(account.Now()))
            Hold(account.player.cards, &CardInst::cardDefId, card->id)->level = level;
    }
}

static void HoldChests(Account& account, size_t count) {
    auto& chests = account.player.chests;
    while (chests.size() < count) AddChest(account, DefManager::globalGameDefs->initialChestDefIds.at(0));
    // Cuts off the surplus: with 4 chests and "chests=2" the last two go, and "chests=0" leaves
    // none.
    chests.resize(count);
}

// NAME or NAME=NUMBER
static bool Grant(Account& account, const std::string& wish) {
    PlayerClientData& player = account.player;
    const size_t equals = wish.find('=');
    const std::string name = wish.substr(0, equals);
    // A word without '=' counts as 1, so "cards" means level 1 and "coins" a single coin.
    const int number = equals == wish.npos ? 1 : DevControls::Number(wish.substr(equals + 1));
    if (number < 0) return false;
    if (name == "cards")
        GiveAllCards(account, number);
    else if (name == "coins")
        player.softCurrency = number;
    else if (name == "gems")
        player.hardCurrency = number;
    else if (name == "level")
        player.level = uint32_t(number);
    else if (name == "chests")
        HoldChests(account, size_t(number));
    else if (name == "bonus")
        SetDailyBonuses(player, false);
    else if (name == "tips")
        player.seenFlags = 0;
    else
        return false;
    return true;
}

bool GrowAccount(Account& account, const std::vector<std::string>& words) {
    if (words.empty() || !ReachTier(account.player, DevControls::Number(words[0]))) return false;
    SetDailyBonuses(account.player, true);
    SettleIntoSeason(account);
    for (size_t i = 1; i < words.size(); ++i) {
        if (words[i].starts_with('{')) {
            DevControls::ReadJson(words, i, account.player);
            break;
        }
        // Words are applied as they are read, so those before a refused one have already changed
        // the account.
        if (!Grant(account, words[i])) return false;
    }
    return true;
}

void MakeOneOfCrowd(Account& account) {
    constexpr const char* TITLES[] = {"Sir", "Lady", "Captain", "Old", "Little", "Wild", "Mighty"};
    constexpr const char* NAMES[] = {"Turnip", "Pickle", "Waffle", "Moth", "Clover", "Badger",
                                     "Muffin", "Wren",   "Pebble", "Fig",  "Walnut"};
    constexpr uint32_t PICTURES = 16;
    PlayerClientData& player = account.player;
    const uint32_t id = player.id;
    // 7 titles and 11 names share no factor, so a full name comes back only after 77 ids. Id 10 is
    // "Old Walnut" with 5770 % 3001 = 2769 trophies.
    player.name = std::string(TITLES[id % std::size(TITLES)]) + ' ' + NAMES[id % std::size(NAMES)];
    player.profileIconId = int(id % PICTURES);
    player.trophies = player.highestTrophies = id * 577 % 3001;
    const auto season = DefManager::seasonsDataFile->CurrentSeason(account.Now());
    if (!season) return;
    player.seasonInst->seasonId = season->id;
    player.seasonInst->totalSp = int(id * 331 % 2003);
}
