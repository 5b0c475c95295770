#include "server/accounts/PassingTime.hpp"
#include "account/CrownEnergy.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/DailyBonuses.hpp"
#include "server/accounts/Quests.hpp"
#include "server/accounts/Rewards.hpp"
#include "server/accounts/SeasonOperations.hpp"

constexpr int DAY = 24 * 60 * 60;   // seconds

// The daily store until there are definitions of what it sells.
constexpr int DAILY_ITEMS = 6;
constexpr int DAILY_CARDS = 10, DAILY_CARDS_COST = 100;
constexpr int FREE_COINS = 25;

// How many intervals have begun since, as the game counts them.
static int IntervalsBetween(int64_t from, int64_t to, int minutes) {
    return minutes > 0 ? int(std::max<int64_t>(to / 60 / minutes - from / 60 / minutes, 0)) : 0;
}

static void GrowCrowns(Account& account, int64_t nowUnix) {
    PlayerClientData& player = account.player;
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    RegainCrowns(player, nowUnix);
    player.numIdleCrowns += rules.idleCrownsPerUpdate *
                            IntervalsBetween(account.lastSeenUnix, nowUnix, rules.idleCrownsIntervalMinutes);
    int room = 0;   // crowns that no chest can take are lost
    for (const auto& chest : player.chests) room += chest->goal - chest->progress;
    player.numIdleCrowns = std::min(player.numIdleCrowns, room);
}

static void FillDailyStore(PlayerClientData& player, int64_t tomorrow) {
    std::vector<int> cards;
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        if (card->IsEnabled() && card->appearsInDailySection && card->arenaUnlockId <= player.highestTier) {
            cards.push_back(card->id);
        }
    }
    auto store = Ptr<PlayerDailyStoreData>::Make();
    store->expiresAtUnixTimestamp = tomorrow;
    for (size_t place = 0; place < std::min<size_t>(DAILY_ITEMS, cards.size()); ++place) {
        const int card = cards[(size_t(tomorrow / DAY) + place) % cards.size()];   // others every day
        store->items.push_back(Ptr<PlayerDailyStoreItem>::Make(
            PlayerDailyStoreItem{.reward = MakeReward(eRewardType::Card, card, DAILY_CARDS),
                                 .cost = DAILY_CARDS_COST,
                                 .stockLimited = true,
                                 .stockRemaining = 1}));
    }
    player.dailyStoreData = store;
}

static void BeginDay(PlayerClientData& player, int64_t nowUnix) {
    if (player.dailyStoreData->expiresAtUnixTimestamp > nowUnix) return;
    const int64_t tomorrow = (nowUnix / DAY + 1) * DAY;
    FillDailyStore(player, tomorrow);

    AdData& ads = *player.currentAdData;
    ads.rewardsLeft = GetAdsConfig().dailyWatchCount;
    ads.chestRushesLeft = GetAdsConfig().dailyWatchChestRushCount;
    ads.nextDayDatetimeUNIX = ads.nextDayChestRushUNIX = tomorrow;
    ads.RACAdGoal = std::max(ads.RACAdGoal, 1);
    if (player.currentFreeItemData->rewards.empty()) {
        player.currentFreeItemData->rewards = {MakeReward(eRewardType::SoftCurrency, -1, FREE_COINS)};
    }
}

void PassTime(Account& account, int64_t nowUnix) {
    GrowCrowns(account, nowUnix);
    BeginDay(account.player, nowUnix);
    AdvanceDailyBonuses(account, nowUnix);
    BeginSeason(account, nowUnix);
    BeginQuests(account.player, DateTime::FromUnixSeconds(nowUnix));
    account.lastSeenUnix = nowUnix;
}
