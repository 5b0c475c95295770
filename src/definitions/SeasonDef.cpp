/*
 * Answers what a season costs, which week it is in and how long players wait for new challenges,
 * and builds its texts. The time questions count from startDateTime and endDateTime, which are not
 * among the record's fields and must be set beforehand, like nextSeasonDef. Boosts and prices also
 * need DefManager's seasonsDataFile to be there. Most time methods take the moment from the
 * caller, but the ready-made countdown texts rely on KivApiServer.
 */
#include "definitions/SeasonDef.hpp"
#include "account/KivApiServer.hpp"
#include "content/KivLoc.hpp"
#include "core/KivUtils.hpp"
#include "core/StringExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SeasonSaleDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/core/Record.hpp"
#include <cmath>

constexpr int64_t DAY = 86400;   // seconds

KV_RECORD(SeasonChestCardOverride, void, cardDefId)
KV_RECORD(SeasonWeeklyReward, void, rewardDefId)
KV_RECORD(SeasonOverdrivePremiumRewards, void, spRequired, rewardDefId)
KV_RECORD(SeasonDef, KivDefinition, visualSeasonNumber, startDate, endDate, seasonChestDefId,
          seasonChestCardOverrides, weeklyChallengeRewards, tierUpAmount, tierUpLevelCost, spPerCrown,
          dailyGoldReward, dailySPReward, overdriveBasicSpRequired, overdriveBasicRewardDefId, premiumRewards,
          heroId, skinId, themeId)

Ptr<SeasonRewardDef> SeasonOverdrivePremiumRewards::RewardDef() const {
    return KivDefinition::LookupDefinition<SeasonRewardDef>(rewardDefId);
}

int SeasonDef::BoostLevels(int level) const {
    // With boosts of 10 levels and a maximum of 50, level 45 gains only 5. At or past the maximum
    // the result is 0, not negative.
    return std::max(std::min(tierUpAmount, DefManager::seasonsDataFile->MaxLevel() - level), 0);
}

int SeasonDef::Price(eSeasonSaleType item, int usualPrice, DateTime now) const {
    const auto sale = DefManager::seasonsDataFile->GetSaleForType(id, item, now);
    return sale ? sale->salePrice : usualPrice;
}

int SeasonDef::CurrentWeekNumber(DateTime now) const {
    // Day 6 is still in week 1 and day 7 opens week 2. Before the start this stays 1, but after
    // the end it counts on.
    return std::max(1, int(std::floor((now - startDateTime).TotalDays() / 7)) + 1);
}

// New ones come each day at the hour at which the season began.
static TimeSpan UntilNextDailyChallenge(const SeasonDef& season, DateTime now) {
    // Rounding down matters before the start: one hour early gives day -1 and a wait of one hour,
    // where cutting off the fraction would give 25. Two days and 3 hours in, day is 2 and 21 hours
    // are left.
    const int64_t day = int64_t(std::floor((now - season.startDateTime).TotalDays()));
    return season.startDateTime + TimeSpan::FromSeconds((day + 1) * DAY) - now;
}

int SeasonDef::TimeUntilNextDailyChallenge(DateTime now) const {
    // The end itself already counts as over.
    return now >= endDateTime ? -1 : int(UntilNextDailyChallenge(*this, now).WholeSeconds());
}

int SeasonDef::TimeUntilNextWeeklyChallenges(DateTime now) const {
    // Only full weeks count, so 30 days make 4 weeks and the last two days open no new one.
    const int week = CurrentWeekNumber(now), weeks = int((endDateTime - startDateTime).TotalDays() / 7);
    if (weeks <= week) return 0;
    // On day 10 of a 28-day season the week is 2, so the next challenges come on day 14, in 4 days
    // or 345600 seconds.
    return int((startDateTime + TimeSpan::FromSeconds(7 * DAY * week) - now).WholeSeconds());
}

std::string SeasonDef::NextSeasonDefInTime() const {
    // After the last season there is nothing to announce.
    if (!nextSeasonDef) return "";
    const TimeSpan left = KivApiServer::GetTimeSpanLeft(nextSeasonDef->startDateTime);
    return TextWith("next_season_in_time", "{TIME}", KivLoc::LocalizedFormattedSpan(left));
}

std::string SeasonDef::NextSeasonDefDailyInTime() const {
    // Unlike TimeUntilNextDailyChallenge, this does not look at the season's end.
    return TextWith("ui_common_new_in", "{TIME}",
                    ToTimeLeftString(UntilNextDailyChallenge(*this, KivApiServer::CurrentDateTime())));
}

std::string SeasonDef::Name() const { return KivLoc::GetText(Formatted("season_{0}_name", Theme())); }
std::string SeasonDef::Desc() const { return KivLoc::GetText(Formatted("season_{0}_desc", Theme())); }
std::string SeasonDef::Subtitle() const {
    return TextWith("ui_season_number", "{VALUE}", visualSeasonNumber) + " - " + Name();
}

std::string SeasonDef::ToString() const {
    return KivUtils::ToStringIdName(id, "Season " + visualSeasonNumber);
}

std::vector<std::string> SeasonDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessEnabled<ChestDef>(seasonChestDefId, "seasonChestDefId");
    problems.UnlessThere<RuvududoDef>(heroId, "heroId");
    problems.UnlessNoneOrThere<SkinDef>(skinId, "skinId");
    problems.UnlessNoneOrThere<SeasonRewardDef>(overdriveBasicRewardDefId, "overdriveBasicRewardDefId");
    // A premium step must lead to an existing reward, while a week, the basic overdrive reward and
    // the skin may have none.
    for (const auto& step : premiumRewards)
        problems.UnlessThere<SeasonRewardDef>(step.rewardDefId, "premiumRewards");
    for (const auto& week : weeklyChallengeRewards)
        problems.UnlessNoneOrThere<SeasonRewardDef>(week.rewardDefId, "weeklyChallengeRewards");
    for (const auto& card : seasonChestCardOverrides)
        problems.UnlessNoneOrEnabled<CardDef>(card.cardDefId, "seasonChestCardOverrides");
    return problems.found;
}
