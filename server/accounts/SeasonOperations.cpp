#include "server/accounts/SeasonOperations.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/Records.hpp"
#include "server/accounts/Rewards.hpp"

constexpr int NO_PASS = -1;
constexpr int64_t DAY = 24 * 60 * 60;   // seconds

// Both count from 1.
static int DayOf(const SeasonDef& season, int64_t nowUnix) {
    return int((nowUnix - season.startDateTime.UnixSeconds()) / DAY) + 1;
}
static int WeekOf(const SeasonDef& season, int64_t nowUnix) { return (DayOf(season, nowUnix) - 1) / 7 + 1; }

static Ptr<SeasonDef> RunningSeason(int64_t nowUnix) {
    for (const auto& season : KivDefinition::GetDefs<SeasonDef>()) {
        if (season->enabled && season->startDateTime.UnixSeconds() <= nowUnix &&
            nowUnix < season->endDateTime.UnixSeconds())
            return season;
    }
    return nullptr;
}

void AddSeasonPoints(PlayerSeasonInst& season, int points) {
    const SeasonsDataFile& file = *DefManager::seasonsDataFile;
    const auto def = season.Def();
    const int levelBefore = season.level;
    season.totalSp += points;
    season.sp += points;
    for (auto next = season.LevelDef(); next && season.sp >= next->spRequired; next = season.LevelDef()) {
        season.sp -= next->spRequired;
        ++season.level;
    }
    season.levelledUp = season.level > levelBefore;
    if (season.level < file.MaxLevel() || !def) return;

    // Past the last level every so many points bring one more reward.
    const int rest = std::exchange(season.sp, 0);
    season.overdriveBasicSP += rest;
    for (; def->overdriveBasicSpRequired > 0 && season.overdriveBasicSP >= def->overdriveBasicSpRequired;
         ++season.overdriveBasicLevel)
        season.overdriveBasicSP -= def->overdriveBasicSpRequired;
    season.overdrivePremSP += rest;
    for (; season.overdrivePremLevel < int(def->premiumRewards.size()); ++season.overdrivePremLevel) {
        const int required = def->premiumRewards[size_t(season.overdrivePremLevel)].spRequired;
        if (season.overdrivePremSP < required) break;
        season.overdrivePremSP -= required;
    }
}

// Opens the season's places for challenges of one kind, up to a day or week.
static void OpenChallenges(PlayerSeasonInst& season, eSeasonChallengeSchemaType type, int first, int last) {
    for (const auto& place : DefManager::seasonsDataFile->GetChallengesForSeason(season.seasonId)) {
        const auto def = KivDefinition::LookupDefinition<SeasonChallengeDef>(place->challengeDefId);
        const bool isOpen =
            place->enabled && place->type == type && place->typeOrder >= first && place->typeOrder <= last;
        if (!isOpen || !def || Find(season.challenges, &SeasonChallengeInst::schemaId, place->id)) continue;
        season.challenges.push_back(
            Ptr<SeasonChallengeInst>::Make(SeasonChallengeInst{.schemaId = place->id,
                                                               .challengeDefId = def->id,
                                                               .type = type,
                                                               .typeId = place->typeOrder,
                                                               .goal = std::max(def->value1, 1)}));
    }
}

// Takes the rewards of all levels that were reached since the last time.
static std::vector<Ptr<RewardInst>> TakeRewards(PlayerSeasonInst& season) {
    std::vector<Ptr<RewardInst>> rewards;
    const auto add = [&](const Ptr<SeasonRewardDef>& reward) {
        if (reward) rewards.push_back(reward->ToRewardInst());
    };
    const auto def = DefManager::seasonsDataFile->SeasonLike(season.seasonId);
    if (!def) return rewards;
    const bool hasPass = season.seasonPassId != NO_PASS;
    for (const auto& row : DefManager::seasonsDataFile->GetRewardListForSeason(def->id)) {
        if (row->level > season.level) continue;
        if (row->level > season.collectedBasicRewardLevel) add(row->BasicReward());
        if (hasPass && row->level > season.collectedPremRewardLevel) add(row->PremiumReward());
    }
    season.collectedBasicRewardLevel = season.level;
    if (hasPass) season.collectedPremRewardLevel = season.level;

    for (; season.collectedOverdriveBasicRewardLevel < season.overdriveBasicLevel;
         ++season.collectedOverdriveBasicRewardLevel)
        add(KivDefinition::LookupDefinition<SeasonRewardDef>(def->overdriveBasicRewardDefId));
    for (; hasPass && season.collectedOverdrivePremRewardLevel < season.overdrivePremLevel;
         ++season.collectedOverdrivePremRewardLevel)
        add(def->premiumRewards[size_t(season.collectedOverdrivePremRewardLevel)].RewardDef());
    return rewards;
}

void BeginSeason(PlayerClientData& player, int64_t nowUnix) {
    const auto running = RunningSeason(nowUnix);
    if (!running) return;
    if (player.seasonInst->seasonId != running->id) {
        if (auto rewards = TakeRewards(*player.seasonInst); !rewards.empty()) {
            player.unclaimedSeasonRewards.push_back(Ptr<EndOfSeasonRewardData>::Make(EndOfSeasonRewardData{
                player.seasonInst->seasonId,
                GiveRewards(player, std::move(rewards), DateTime::FromUnixSeconds(nowUnix))}));
        }
        player.seasonInst = Ptr<PlayerSeasonInst>::Make(PlayerSeasonInst{
            .valid = true, .seasonId = running->id, .seasonPassId = NO_PASS, .newSeason = true});
    }
    OpenChallenges(*player.seasonInst, eSeasonChallengeSchemaType::Weekly, 1, WeekOf(*running, nowUnix));
}

static bool Pay(int64_t& balance, int cost) {
    if (cost < 0 || balance < cost) return false;
    balance -= cost;
    return true;
}

void AddSeasonOperations(Api& api, const ServerClock& clock) {
    api.AddForPlayer<FetchSeasonInstRequest, FetchSeasonInstResponse>(
        "seasons/fetchSeasonInst", [](Account& account, auto& request, auto& response) {
            if (request.watchedCountdown) account.player.seasonInst->newSeason = false;
            response.seasonInst = account.player.seasonInst;
        });
    api.AddForPlayer<StartDailyChallengeRequest, StartDailyChallengeResponse>(
        "seasons/startDailyChallenge", [&clock](Account& account, auto&, auto& response) {
            PlayerClientData& player = account.player;
            PlayerSeasonInst& season = *player.seasonInst;
            const auto def = season.Def();
            const size_t before = season.challenges.size();
            const int day = def ? DayOf(*def, clock.UnixSeconds()) : 0;
            OpenChallenges(season, eSeasonChallengeSchemaType::Daily, day, day);
            response.success = season.challenges.size() > before;   // once a day
            if (response.success) {
                player.softCurrency += def->dailyGoldReward;
                AddSeasonPoints(season, def->dailySPReward);
            }
            response.seasonInst = player.seasonInst;
            response.newSoftCurrencyBalance = player.softCurrency;
        });
    api.AddForPlayer<CollectSeasonChallengeRequest, CollectSeasonChallengeResponse>(
        "seasons/collectChallenge", [&clock](Account& account, auto& request, auto& response) {
            PlayerSeasonInst& season = *account.player.seasonInst;
            const auto running = RunningSeason(clock.UnixSeconds());
            response.seasonNotActive = !running || running->id != season.seasonId;
            const auto challenge = Find(season.challenges, &SeasonChallengeInst::schemaId, request.schemaId);
            const auto def = challenge ? challenge->Def() : nullptr;
            response.success = !response.seasonNotActive && def && !challenge->collected &&
                               challenge->progress >= challenge->goal;
            if (response.success) {
                challenge->collected = true;
                response.spGained = def->spReward;
                AddSeasonPoints(season, def->spReward);
            }
            response.seasonInst = account.player.seasonInst;
        });
    api.AddForPlayer<CollectPendingSeasonRewardsRequest, CollectPendingSeasonRewardsResponse>(
        "seasons/collectRewards", [](Account& account, auto&, auto& response) {
            auto rewards = TakeRewards(*account.player.seasonInst);
            response.noRewards = rewards.empty();
            response.rewardData = GiveRewards(account.player, std::move(rewards), account.Now());
            response.seasonInst = account.player.seasonInst;
        });
    api.AddForPlayer<PurchaseSeasonTierBoostRequest, PurchaseSeasonTierBoostResponse>(
        "seasons/purchaseTierUp", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            PlayerSeasonInst& season = *player.seasonInst;
            const auto def = season.Def();
            response.success = def && request.seasonId == season.seasonId &&
                               Pay(player.hardCurrency, def->tierUpAmount * def->tierUpLevelCost);
            if (response.success) {
                for (int level = season.level + 1; level <= season.level + def->tierUpAmount; ++level)
                    if (const auto step = DefManager::seasonsDataFile->GetLevelDef(level))
                        response.spAmount += step->spRequired;
                AddSeasonPoints(season, response.spAmount);
            }
            response.seasonInst = player.seasonInst;
            response.newHardCurrencyBalance = int(player.hardCurrency);
        });
    api.AddForPlayer<PurchaseSeasonChestRequest, PurchaseSeasonChestResponse>(
        "seasons/purchaseChest", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            const auto def = player.seasonInst->Def();
            const auto chest =
                def ? KivDefinition::LookupDefinition<ChestDef>(def->seasonChestDefId) : nullptr;
            const bool isForSale = chest && request.seasonId == player.seasonInst->seasonId &&
                                   chest->currencyType != eCurrencyType::None;
            int64_t& balance = isForSale && chest->currencyType == eCurrencyType::SoftCurrency
                                   ? player.softCurrency
                                   : player.hardCurrency;
            response.success = isForSale && Pay(balance, chest->cost);
            if (response.success)
                response.rewardData =
                    GiveRewards(player, {MakeReward(eRewardType::Chest, chest->id, 1)}, account.Now());
            response.seasonInst = player.seasonInst;
        });
}
