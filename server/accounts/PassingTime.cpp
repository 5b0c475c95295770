#include "server/accounts/PassingTime.hpp"
#include "account/CrownEnergy.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/DailyBonuses.hpp"
#include "server/accounts/Offers.hpp"
#include "server/accounts/Quests.hpp"
#include "server/accounts/SeasonOperations.hpp"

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

// The clock was ahead and has been set right. What was left to wait stays as long as it was; new days still begin at
// midnight, or the deals of one would come twice.
static void TurnBack(Account& account, int64_t nowUnix) {
    PlayerClientData& player = account.player;
    AdData& ads = *player.currentAdData;
    std::vector<int64_t*> times = {&player.lastCrownUpdateUnix, &player.changeNameAfterUnix,
                                   &ads.nextDatetimeUNIX, &player.currentFreeItemData->nextDatetimeUNIX,
                                   &account.lastDailyChestUnix};
    for (const auto& offer : player.scheduledOfferData)
        if (offer->scheduleType == eScheduledOfferType::Event)   // the others follow the calendar
            times.insert(times.end(), {&offer->startTimeUnix, &offer->endTimeUnix});
    const int64_t ahead = account.lastSeenUnix - nowUnix;
    for (int64_t* time : times)
        if (*time > nowUnix) *time -= ahead;
    for (int64_t* time : {&player.dailyStoreData->expiresAtUnixTimestamp, &ads.nextDayDatetimeUNIX,
                          &ads.nextDayChestRushUNIX})
        if (*time > nowUnix) *time -= ahead / DAY * DAY;
}

void PassTime(Account& account, int64_t nowUnix) {
    if (nowUnix < account.lastSeenUnix) TurnBack(account, nowUnix);
    GrowCrowns(account, nowUnix);
    BeginSeason(account, nowUnix);
    BeginQuests(account.player, DateTime::FromUnixSeconds(nowUnix));
    account.lastSeenUnix = nowUnix;
}

void BeginDay(Account& account) {
    UpdateOffers(account, account.lastSeenUnix);
    AdvanceDailyBonuses(account);
}
