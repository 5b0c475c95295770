/*
 * Keeps each player's daily bonuses in step with the calendar and hands out their rewards.
 * AdvanceDailyBonuses compares today with the day stored in account.bonusDay and lets BeginDay
 * unlock the next reward. Collecting then moves collectedStep up to rewardStep, which is as far as
 * the player may go until another day begins.
 */
#include "server/accounts/DailyBonuses.hpp"
#include "account/records/RecordLists.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "definitions/DailyBonusDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Rewards.hpp"
#include <chrono>

// The end date itself is excluded, and it counts only when there is a begin date. Without one an
// enabled bonus runs on.
static bool IsRunning(const DailyBonusInitiativeDef& def, DateTime now) {
    return def.IsEnabled() &&
           (!IsDate(def.beginDate) || (ReadDate(def.beginDate) <= now && now < ReadDate(def.endDate)));
}

// Days are counted from 1 January 1970, so day 30 is still in January and day 31 is in February.
static std::chrono::year_month MonthOf(int64_t day) {
    const std::chrono::year_month_day date{std::chrono::sys_days(std::chrono::days(day))};
    return date.year() / date.month();
}

// With 2 rewards collected, rewardStep becomes 3, and it stays 3 on later days until the third is
// collected. After the last of 7 it stays at 7, which leaves nothing to collect.
static void BeginDay(DailyBonusInitiativeData& bonus, const DailyBonusInitiativeDef& def, int64_t lastDay,
                     int64_t today) {
    using enum eDailyBonusIncentiveType;
    const int days = int(def.RewardInsts().size());
    // Going from day 10 to day 11 keeps a streak, going from 10 to 12 breaks it. A bonus collected
    // to its end is not restarted this way.
    const bool isBroken =
        def.initiativeType == Consecutive && today > lastDay + 1 && bonus.collectedStep < days;
    if (isBroken || (def.initiativeType == Monthly && MonthOf(lastDay) != MonthOf(today)))
        bonus.collectedStep = 0;
    bonus.rewardStep = std::min(bonus.collectedStep + 1, days);
}

void AdvanceDailyBonuses(Account& account) {
    auto& bonuses = account.player.dailyBonusInitiatives;
    // A stored day of 0 means that no day was noted yet, so today is used and bonuses already held
    // do not move. A second call on the same day leaves them alone as well.
    const int64_t today = account.lastSeenUnix / DAY, before = std::exchange(account.bonusDay, today),
                  lastDay = before == 0 ? today : before;
    for (const auto& def : KivDefinition::GetDefs<DailyBonusInitiativeDef>()) {
        const auto held = Find(bonuses, &DailyBonusInitiativeData::DBIId, def->id);
        const auto stat = Find(account.player.stats, &PlayerStat::stat, def->presentStatType);
        // A bonus that has stopped running is dropped with its progress.
        if (!IsRunning(*def, account.Now()))
            std::erase(bonuses, held);
        else if (held && today > lastDay)
            BeginDay(*held, *def, lastDay, today);
        else if (!held && (stat ? stat->value : 0) >= def->statRequired)
            BeginDay(*Hold(bonuses, &DailyBonusInitiativeData::DBIId, def->id), *def, today, today);
    }
}

void SetDailyBonuses(PlayerClientData& player, bool finished) {
    for (const auto& def : KivDefinition::GetDefs<DailyBonusInitiativeDef>()) {
        const int days = int(def->RewardInsts().size());
        *Hold(player.dailyBonusInitiatives, &DailyBonusInitiativeData::DBIId,
              def->id) = {def->id, finished ? days : 0, finished ? days : 1};
    }
}

void AddDailyBonusOperations(Api& api) {
    api.AddForPlayer<CollectDailyBonusInitiativeRequest, CollectDailyBonusInitiativeResponse>(
        "player/collectDBIReward", [](Account& account, auto& request, auto& response) {
            const auto bonus =
                Find(account.player.dailyBonusInitiatives, &DailyBonusInitiativeData::DBIId, request.DBIId);
            const auto days =
                bonus && bonus->Def() ? bonus->Def()->RewardInsts() : std::vector<Ptr<RewardInst>>();
            // The step is also checked against the number of rewards, which keeps the index below
            // in range if the definition has become shorter.
            response.success = bonus && bonus->collectedStep < std::min(bonus->rewardStep, int(days.size()));
            if (!response.success) return;
            // The old value is the index and the new one the count: with 2 collected this takes
            // days[2], the third reward, and leaves 3.
            const RewardInst& reward = *days[size_t(bonus->collectedStep++)];
            response.reward = GiveRewards(account.player, {Ptr<RewardInst>::Make(reward)}, account.Now());
            response.bonusData = bonus;
        });
}
