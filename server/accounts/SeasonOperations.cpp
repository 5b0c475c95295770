/*
 * Runs a player's season from its beginning to the rewards that are left when it ends. BeginSeason
 * compares the player's season record with the one that runs, settles the old one and opens the
 * weekly challenges; daily ones follow when the player asks for them. Points only raise levels in
 * AddSeasonPoints, and TakeRewards later finds what is due by comparing these levels with the ones
 * already collected. The shop sells levels, chests and passes for the season that the record
 * names. What an ended season still owed waits in unclaimedSeasonRewards until
 * GiveEndOfSeasonRewards books it.
 */
#include "server/accounts/SeasonOperations.hpp"
#include "account/records/RecordLists.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonPassDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SeasonSaleDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/Challenges.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Rewards.hpp"

constexpr int64_t LATE_SECONDS = 5;   // by which the game's clock may lag, and a request be on its way

// Both count from 1.
static int DayOf(const SeasonDef& season, int64_t nowUnix) {
    // Days are counted from the moment the season starts, not from midnight.
    return int((nowUnix - season.startDateTime.UnixSeconds()) / DAY) + 1;
}
// Days 1 to 7 are week 1, and day 8 gives 7 / 7 + 1 = 2.
static int WeekOf(const SeasonDef& season, int64_t nowUnix) { return (DayOf(season, nowUnix) - 1) / 7 + 1; }

// Who asks in the second in which one ends is in the next already, unlike in SeasonsDataFile::CurrentSeason.
static Ptr<SeasonDef> SeasonAt(int64_t nowUnix) {
    for (const auto& season : KivDefinition::GetDefs<SeasonDef>()) {
        if (season->enabled && season->startDateTime.UnixSeconds() <= nowUnix &&
            nowUnix < season->endDateTime.UnixSeconds())
            return season;
    }
    return nullptr;
}

// Adds the points as they are; the bonus is EarnSeasonPoints' business. Points that were bought or
// come with a pass enter here directly, so no bonus makes them more.
static void AddSeasonPoints(PlayerSeasonInst& season, int points) {
    const SeasonsDataFile& file = *DefManager::seasonsDataFile;
    const auto def = season.Def();
    const int levelBefore = season.level;
    season.totalSp += points;
    season.sp += points;
    // One gain can bring several levels, so the need is looked up again after each. With needs of
    // 100 and then 150, 280 points give two levels and leave 30.
    for (auto next = season.LevelDef(); next && season.sp >= next->spRequired; next = season.LevelDef()) {
        season.sp -= next->spRequired;
        ++season.level;
    }
    // Also goes back to false when a gain brings no level.
    season.levelledUp = season.level > levelBefore;
    CountForChallenges(season, eSeasonChallengeType::GainSeasonLevels, season.level - levelBefore);
    if (season.level < file.MaxLevel() || !def) return;

    // Past the last level every so many points bring one more reward.
    const int rest = std::exchange(season.sp, 0);
    season.overdriveBasicSP += rest;
    for (; def->overdriveBasicSpRequired > 0 && season.overdriveBasicSP >= def->overdriveBasicSpRequired;
         ++season.overdriveBasicLevel)
        season.overdriveBasicSP -= def->overdriveBasicSpRequired;
    season.overdrivePremSP += rest;
    // Unlike the basic track, this one has a need of its own for each level. It also moves on
    // without a pass; TakeRewards holds the rewards back until there is one. A need of 0 has to
    // stop the loop, which would not end otherwise.
    for (; !def->premiumRewards.empty(); ++season.overdrivePremLevel) {
        const int required = ClampedElement(def->premiumRewards, season.overdrivePremLevel).spRequired;
        if (required <= 0 || season.overdrivePremSP < required) break;
        season.overdrivePremSP -= required;
    }
}

// Returns the points with the bonus, or 0 when there is no season.
int EarnSeasonPoints(PlayerSeasonInst& season, int points) {
    if (!season.valid) return 0;
    // The 99 rounds the bonus up: 50 points with 25 percent are (1250 + 99) / 100 = 13 more, so
    // 63.
    const int earned = points + (points * season.BonusPercent() + 99) / 100;
    AddSeasonPoints(season, earned);
    return earned;
}

// Opens the season's places for challenges of one kind, from one day or week to another.
static void OpenChallenges(PlayerSeasonInst& season, eSeasonChallengeSchemaType type, int first, int last) {
    for (const auto& place : DefManager::seasonsDataFile->GetChallengesForSeason(season.seasonId)) {
        const auto def = KivDefinition::LookupDefinition<SeasonChallengeDef>(place->challengeDefId);
        const bool isOpen =
            place->enabled && place->type == type && place->typeOrder >= first && place->typeOrder <= last;
        // Places that are open already are passed over, so calling this again adds only what is
        // missing and keeps the progress made.
        if (!isOpen || !def || Find(season.challenges, &SeasonChallengeInst::schemaId, place->id)) continue;
        // The goal is at least 1, so a challenge does not start out as fulfilled.
        season.challenges.push_back(
            Ptr<SeasonChallengeInst>::Make(SeasonChallengeInst{.schemaId = place->id,
                                                               .challengeDefId = def->id,
                                                               .type = type,
                                                               .typeId = place->typeOrder,
                                                               .goal = std::max(def->value1, 1)}));
    }
}

// Both lists have the same length and order: the place at an index tells where the reward at that
// index belongs. A weekly reward has no track, and its level is the week.
struct TakenRewards {
    std::vector<Ptr<RewardInst>> rewards;
    std::vector<SeasonRewardPlace> places;   // of each
};

// Takes the rewards of all levels that were reached, and of all weeks that were finished, since the last time.
static TakenRewards TakeRewards(Account& account) {
    using enum eSeasonTrack;
    // What is taken is marked as collected at once but not yet given. The caller has to give it or
    // keep it, since the next call will not find it again.
    PlayerSeasonInst& season = *account.player.seasonInst;
    TakenRewards taken;
    const auto add = [&](const Ptr<SeasonRewardDef>& reward, eSeasonTrack track, int level) {
        if (!reward) return;
        taken.rewards.push_back(reward->ToRewardInst());
        taken.places.push_back({track, level});
    };
    const auto def = DefManager::seasonsDataFile->SeasonLike(season.seasonId);
    if (!def || !season.valid) return taken;
    const bool hasPass = season.HasPass();
    // The two tracks have marks of their own. A player at level 5 without a pass takes the basic
    // rewards and leaves the premium mark at 0; with a pass bought later, the premium rewards of
    // levels 1 to 5 come in the next call.
    for (const auto& row : DefManager::seasonsDataFile->GetRewardListForSeason(def->id)) {
        if (row->level > season.level) continue;
        if (row->level > season.collectedBasicRewardLevel) add(row->BasicReward(), Basic, row->level);
        if (hasPass && row->level > season.collectedPremRewardLevel)
            add(row->PremiumReward(), Premium, row->level);
    }
    // Only after the loop, which still compares with the old marks.
    season.collectedBasicRewardLevel = season.level;
    if (hasPass) season.collectedPremRewardLevel = season.level;

    // level is a reference to the mark in the record, so counting it up is what marks the reward
    // as collected. The place gets the number after the step, which starts at 1.
    for (int& level = season.collectedOverdriveBasicRewardLevel; level < season.overdriveBasicLevel;)
        add(KivDefinition::LookupDefinition<SeasonRewardDef>(def->overdriveBasicRewardDefId), OverdriveBasic,
            ++level);
    for (int& level = season.collectedOverdrivePremRewardLevel;
         hasPass && !def->premiumRewards.empty() && level < season.overdrivePremLevel;) {
        // Read before level goes up: the list counts from 0, the places from 1.
        const auto reward = ClampedElement(def->premiumRewards, level).RewardDef();
        add(reward, OverdrivePremium, ++level);
    }

    // The exchange empties the list in the record, so a week is paid once. A week for which the
    // season has no reward is dropped.
    for (const int week : std::exchange(season.weeksToCollect, {}))
        if (InBounds(def->weeklyChallengeRewards, week - 1))
            add(KivDefinition::LookupDefinition<SeasonRewardDef>(
                    def->weeklyChallengeRewards[size_t(week - 1)].rewardDefId),
                None, week);
    return taken;
}

// Has to run while the player still has the old season's record, because that is where it reads
// what is due.
static void EndSeason(Account& account) {
    const auto left = Ptr<EndOfSeasonRewardData>::Make();
    left->seasonDefId = account.player.seasonInst->seasonId;
    auto& rewards = left->rewardData->rewards = TakeRewards(account).rewards;
    // The boost would go to the season that is running when the rewards are given, not to the one
    // in which it was earned.
    std::erase_if(rewards, [](auto& reward) { return reward->rewardType == eRewardType::SeasonSPBoost; });
    if (!rewards.empty()) account.player.unclaimedSeasonRewards.push_back(left);
}

void BeginSeason(Account& account, int64_t nowUnix) {
    // A reference to the player's pointer, so the assignment below really exchanges the season.
    auto& season = account.player.seasonInst;
    const auto running = SeasonAt(nowUnix);
    // The clock was ahead and has been set right: what the player has reached and paid there waits for its time.
    const auto next = DefManager::seasonsDataFile->NextSeason(DateTime::FromUnixSeconds(nowUnix));
    if (season->valid && next && season->seasonId == next->id) return;
    // Also true while no season runs: the record is then replaced by one that is not valid, and
    // from such a record EndSeason takes nothing.
    if (!running || !season->valid || season->seasonId != running->id) {
        EndSeason(account);
        season = Ptr<PlayerSeasonInst>::Make(PlayerSeasonInst{.valid = bool(running),
                                                              .seasonId = running ? running->id : 0,
                                                              .seasonPassId = PlayerSeasonInst::NO_PASS});
    }
    // From week 1 on, so that who joins late gets the earlier weeks too: on day 15 the weeks 1, 2
    // and 3 are open.
    if (running) OpenChallenges(*season, eSeasonChallengeSchemaType::Weekly, 1, WeekOf(*running, nowUnix));
}

// Tells whether anything was opened, which is so at most once for the same day. Days that were
// missed are not made up for, unlike weeks.
static bool OpenTodaysChallenges(Account& account) {
    PlayerSeasonInst& season = *account.player.seasonInst;
    if (!season.valid) return false;
    const size_t before = season.challenges.size();
    const int day = DayOf(*season.Def(), account.lastSeenUnix);
    OpenChallenges(season, eSeasonChallengeSchemaType::Daily, day, day);
    return season.challenges.size() > before;
}

// Sets the account into the running season as if the player had been told of it, so that
// SeasonWithNews does not announce it.
void SettleIntoSeason(Account& account) {
    BeginSeason(account, account.lastSeenUnix);
    OpenTodaysChallenges(account);
    account.announcedSeasonId = account.player.seasonInst->seasonId;
}

std::vector<Ptr<EndOfSeasonRewardData>> GiveEndOfSeasonRewards(Account& account) {
    const auto& ended = account.player.unclaimedSeasonRewards;
    // All are given before any is renewed, so each answer shows the account as it is after the
    // last of them. The flag keeps a repeated call from paying again; the entries stay in the list
    // until ForgetLoginNews removes them.
    for (const auto& season : ended)
        if (!season->rewardData->valid)   // not given yet
            season->rewardData = GiveRewards(account.player, season->rewardData->rewards, account.Now());
    for (const auto& season : ended) {
        RewardData& told = *season->rewardData;
        Renew(told, account.player);
        // Without the new season, whose announcement that would undo.
        told.seasonInst = Ptr<PlayerSeasonInst>::Make();
        for (const auto& chest : told.chestRewards) chest->rewardData->seasonInst = told.seasonInst;
    }
    return ended;
}

Ptr<PlayerSeasonInst> SeasonWithNews(const Account& account) {
    // The flag is set on a copy, so the player's own record does not carry it. Below the arena
    // that unlocks seasons nothing is announced, and the news waits until the player gets there.
    const auto told = Ptr<PlayerSeasonInst>::Make(*account.player.seasonInst);
    told->newSeason = told->valid && account.announcedSeasonId != told->seasonId &&
                      account.player.highestTier >= DefManager::seasonsDataFile->unlockedAtArenaTier;
    return told;
}

// For answers that deliver the news: it also notes the season as announced, which SeasonWithNews
// leaves undone.
Ptr<PlayerSeasonInst> TellSeason(Account& account) {
    const auto told = SeasonWithNews(account);
    if (told->newSeason) account.announcedSeasonId = told->seasonId;
    return told;
}

// Rewards that were not given yet stay for a later login.
void ForgetLoginNews(Account& account) {
    TellSeason(account);
    std::erase_if(account.player.unclaimedSeasonRewards,
                  [](const auto& season) { return season->rewardData->valid; });
}

// A pass can only be followed by one that is higher in the order, so neither the same one nor a
// lower one can be bought on top.
static bool CanBuy(const PlayerSeasonInst& season, const SeasonPassDef& pass) {
    const auto held = season.PassDef();
    return season.valid && pass.enabled && pass.seasonId == season.seasonId &&
           (!held || held->sortOrder < pass.sortOrder);
}

Ptr<SeasonPassDef> SeasonPassOfProduct(const PlayerClientData& player, std::string_view identifier) {
    // Passes sold for gems have no identifier, so an empty one must not find them.
    for (const auto& pass : KivDefinition::GetDefs<SeasonPassDef>())
        if (!identifier.empty() && pass->identifier == identifier && CanBuy(*player.seasonInst, *pass))
            return pass;
    return nullptr;
}

// Neither checks nor takes the price: the caller has to have settled both, as CanBuy compares with
// the held pass that is replaced here.
Ptr<RewardData> GiveSeasonPass(Account& account, const SeasonPassDef& pass) {
    PlayerSeasonInst& season = *account.player.seasonInst;
    season.seasonPassId = pass.id;
    // The points depend on the total so far, which is read before it changes. Rewards of the
    // levels reached by this are not among the goods; they wait for TakeRewards.
    AddSeasonPoints(season, pass.PointsAddedTo(season.totalSp));
    std::vector<Ptr<RewardInst>> goods;
    if (pass.gems > 0) goods.push_back(MakeReward(eRewardType::HardCurrency, -1, pass.gems));
    if (pass.gold > 0) goods.push_back(MakeReward(eRewardType::SoftCurrency, -1, pass.gold));
    // For things with an id, -1 means that the pass has none.
    if (pass.cardDefId != -1) goods.push_back(MakeReward(eRewardType::Card, pass.cardDefId, pass.cardAmount));
    if (pass.skinDefId != -1) goods.push_back(MakeReward(eRewardType::Skin, pass.skinDefId, 1));
    if (pass.profileIconId != -1)
        goods.push_back(MakeReward(eRewardType::ProfileIcon, pass.profileIconId, 1));
    if (pass.chestDefId != -1) goods.push_back(MakeReward(eRewardType::Chest, pass.chestDefId, 1));
    return GiveRewards(account.player, std::move(goods), account.Now(), PASS_PRIZE);
}

// Changes only the content of the season's own chest. For each favoured card that is not in it
// yet, the first other card of the same rarity gives up its place: 5 copies of that one become 5
// of the favoured card. Where the chest holds no such card, nothing changes.
void FavourSeasonCards(const PlayerSeasonInst& season, int chestDefId,
                       std::vector<Ptr<RewardInst>>& content) {
    const auto def = season.valid ? season.Def() : nullptr;
    if (!def || def->seasonChestDefId != chestDefId) return;
    std::vector<Ptr<CardDef>> favoured;
    for (const auto& entry : def->seasonChestCardOverrides)
        if (const auto card = KivDefinition::LookupDefinition<CardDef>(entry.cardDefId))
            favoured.push_back(card);
    for (const auto& card : favoured) {
        const auto replaced = std::ranges::find_if(content, [&](const Ptr<RewardInst>& reward) {
            const auto rolled = KivDefinition::LookupDefinition<CardDef>(reward->defId);
            // The type is checked first, because currencies have no card behind their id and
            // rolled may be null. Cards that are favoured themselves are not replaced, so two of
            // one rarity do not push each other out.
            return reward->rewardType == eRewardType::Card && rolled->rarity == card->rarity &&
                   std::ranges::count(favoured, rolled) == 0;
        });
        const bool isInside = std::ranges::any_of(content, [&](const Ptr<RewardInst>& reward) {
            return reward->rewardType == eRewardType::Card && reward->defId == card->id;
        });
        // Puts a new reward into the list and leaves the old one alone, which may belong to the
        // chest's definition.
        if (!isInside && replaced != content.end())
            *replaced = MakeReward(eRewardType::Card, card->id, (*replaced)->amount);
    }
}

// None when the request means a season that is over.
static Ptr<SeasonDef> SellingSeason(const Account& account, int seasonId) {
    const PlayerSeasonInst& season = *account.player.seasonInst;
    return season.valid && season.seasonId == seasonId ? season.Def() : nullptr;
}

// What the player has tapped on in the last moments of a sale still has its price.
static int PriceFor(const Account& account, const SeasonDef& season, eSeasonSaleType item, int usualPrice) {
    const DateTime now = account.Now();
    // The lower of the price now and the one LATE_SECONDS ago: if a sale from 100 down to 80 ended
    // 3 seconds ago, the price is still 80. A sale that has just begun counts at once.
    return std::min(season.Price(item, usualPrice, now),
                    season.Price(item, usualPrice, now + TimeSpan::FromSeconds(-LATE_SECONDS)));
}

static void AddSeasonShop(Api& api) {
    api.AddForPlayer<PurchaseSeasonTierBoostRequest, PurchaseSeasonTierBoostResponse>(
        "seasons/purchaseTierUp", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            PlayerSeasonInst& season = *player.seasonInst;
            const auto def = SellingSeason(account, request.seasonId);
            const int levels = def ? def->BoostLevels(season.level) : 0;
            // Spend comes last in the condition, since it takes the gems as soon as it is asked.
            response.success = levels > 0 && Spend(player, eCurrencyType::HardCurrency,
                                                   levels * PriceFor(account, *def, eSeasonSaleType::TierUp,
                                                                     def->tierUpLevelCost));
            if (response.success) {
                // Adds the full need of each level bought, without taking off what the player has
                // gathered already: two levels that need 100 and 150 add 250 points.
                for (int level = season.level + 1; level <= season.level + levels; ++level)
                    response.spAmount += DefManager::seasonsDataFile->GetLevelDef(level)->spRequired;
                AddSeasonPoints(season, response.spAmount);
            }
            response.seasonInst = player.seasonInst;
            response.newHardCurrencyBalance = int(player.hardCurrency);
        });
    api.AddForPlayer<PurchaseSeasonChestRequest, PurchaseSeasonChestResponse>(
        "seasons/purchaseChest", [](Account& account, auto& request, auto& response) {
            PlayerClientData& player = account.player;
            const auto def = SellingSeason(account, request.seasonId);
            const auto chest =
                def ? KivDefinition::LookupDefinition<ChestDef>(def->seasonChestDefId) : nullptr;
            // A chest without a currency is refused here, because Spend would let it pass for
            // nothing when its cost is 0.
            response.success = chest && chest->currencyType != eCurrencyType::None &&
                               Spend(player, chest->currencyType,
                                     PriceFor(account, *def, eSeasonSaleType::Chest, chest->cost));
            if (response.success) {   // the answer tells what was in it
                const auto given =
                    GiveRewards(player, {MakeReward(eRewardType::Chest, chest->id, 1)}, account.Now());
                // Exactly one chest was given, so there is one entry, and its own answer holds the
                // content.
                response.rewardData = given->chestRewards.front()->rewardData;
            }
            response.seasonInst = player.seasonInst;
        });
    api.AddForPlayer<PurchaseSeasonPassForGemsRequest, PurchaseSeasonPassForGemsResponse>(
        "seasons/purchaseSeasonPass", [](Account& account, auto& request, auto& response) {
            const auto pass = KivDefinition::LookupDefinition<SeasonPassDef>(request.passDefId);
            // A pass with an identifier is not sold for gems, and one without a price is not given
            // away. Whether it may be bought is settled before Spend takes anything.
            response.success = pass && pass->identifier.empty() && pass->gemCost > 0 &&
                               CanBuy(*account.player.seasonInst, *pass) &&
                               Spend(account.player, eCurrencyType::HardCurrency, pass->gemCost);
            if (response.success) response.rewardData = GiveSeasonPass(account, *pass);
            response.seasonInst = account.player.seasonInst;
        });
}

static void AddSeasonControls(Api& api) {
    api.AddAccountControl("sp", "POINTS: adds season points, without bonuses",
                          [](Account& account, auto& words) {
                              if (words.size() != 1 || !account.player.seasonInst->valid) return false;
                              AddSeasonPoints(*account.player.seasonInst, DevControls::Number(words[0]));
                              return true;
                          });
    api.AddAccountControl("progress", "KIND AMOUNT: for the challenges of a kind, like Wins",
                          [](Account& account, auto& words) {
                              if (words.size() != 2) return false;
                              const auto& kinds = TypeOf<eSeasonChallengeType>().values;
                              const auto kind = std::ranges::find_if(
                                  kinds, [&](auto& value) { return value.name == words[0]; });
                              if (kind == kinds.end()) return false;
                              // The position of the name is used as the value, which holds as long
                              // as the kinds count up from 0 without gaps.
                              CountForChallenges(account.player, eSeasonChallengeType(kind - kinds.begin()),
                                                 DevControls::Number(words[1]));
                              return true;
                          });
}

void AddSeasonOperations(Api& api) {
    AddSeasonShop(api);
    AddSeasonControls(api);
    api.AddForPlayer<FetchSeasonInstRequest, FetchSeasonInstResponse>(
        "seasons/fetchSeasonInst",
        [](Account& account, auto&, auto& response) { response.seasonInst = TellSeason(account); });
    api.AddForPlayer<StartDailyChallengeRequest, StartDailyChallengeResponse>(
        "seasons/startDailyChallenge", [](Account& account, auto&, auto& response) {
            PlayerClientData& player = account.player;
            // A second request on the same day finds the challenges open, so it fails and pays
            // nothing.
            response.success = OpenTodaysChallenges(account);   // once a day
            if (response.success) {
                const auto def = player.seasonInst->Def();
                player.softCurrency += def->dailyGoldReward;
                EarnSeasonPoints(*player.seasonInst, def->dailySPReward);
                // After the opening, so today's challenges are already in the list when this day
                // is counted.
                CountForChallenges(player, eSeasonChallengeType::PlayOnDifferentDays, 1);
            }
            response.seasonInst = player.seasonInst;
            response.newSoftCurrencyBalance = player.softCurrency;
        });
    api.AddForPlayer<CollectSeasonChallengeRequest, CollectSeasonChallengeResponse>(
        "seasons/collectChallenge", [](Account& account, auto& request, auto& response) {
            PlayerSeasonInst& season = *account.player.seasonInst;
            // Set before the first return, so refusals carry the season too.
            response.seasonInst = account.player.seasonInst;
            // The game hears of this only from an answer that is a success.
            response.seasonNotActive =
                !season.valid || !Find(DefManager::seasonsDataFile->GetChallengesForSeason(season.seasonId),
                                       &SeasonChallengeSchemaDef::id, request.schemaId);
            if (response.seasonNotActive) return;
            const auto challenge = Find(season.challenges, &SeasonChallengeInst::schemaId, request.schemaId);
            response.success = challenge && challenge->Def() && challenge->IsReady();
            if (!response.success) return;
            // Has to come before the check below, which goes through this challenge as well and
            // would otherwise find it still open.
            challenge->collected = true;
            const bool endsWeek = std::ranges::none_of(season.challenges, [&](const auto& other) {
                return other->type == challenge->type && other->typeId == challenge->typeId &&
                       !other->collected;
            });
            // The week's reward is only noted here; TakeRewards hands it out with the next
            // collection.
            if (challenge->type == eSeasonChallengeSchemaType::Weekly && endsWeek)
                season.weeksToCollect.push_back(challenge->typeId);
            // The answer names the points with the bonus.
            response.spGained = EarnSeasonPoints(season, challenge->Def()->spReward);
        });
    api.AddForPlayer<CollectPendingSeasonRewardsRequest, CollectPendingSeasonRewardsResponse>(
        "seasons/collectRewards", [](Account& account, auto&, auto& response) {
            TakenRewards taken = TakeRewards(account);
            response.noRewards = taken.rewards.empty();
            if (!response.noRewards)
                response.rewardData =
                    GiveRewards(account.player, std::move(taken.rewards), account.Now(), SEASON_PRIZE);
            // Still matches the rewards one by one, because GiveRewards keeps their number and
            // order even where it turns one into coins.
            response.places = std::move(taken.places);
            response.seasonInst = account.player.seasonInst;
        });
}
