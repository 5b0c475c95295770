/*
 * Books a finished match on a player's account and later tells the game what it brought.
 * AddMatchOutcome works out trophies, coins and crowns from the account as it was before the
 * match, then raises the totals, and only then picks a chest and counts challenges and quests,
 * which follow from the new totals. What the match brought is kept in account.lastMatch, and
 * "player/checkMatchResults" reads it from there together with the new balances. The order of the
 * steps matters, since many read what an earlier one wrote.
 */
#include "server/accounts/MatchOutcome.hpp"
#include "account/ChestRules.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SeasonDef.hpp"
#include "engine/core/Random.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/Challenges.hpp"
#include "server/accounts/ChestOperations.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Progress.hpp"
#include "server/accounts/Quests.hpp"
#include "server/accounts/SeasonOperations.hpp"
#include "server/matches/MatchServers.hpp"

// Entry i stands for arena i + 1. A win at tier 3 raises the first three, because each counts the
// wins from its arena upwards.
constexpr ePlayerStatType WINS_FROM_ARENA[] = {
    ePlayerStatType::Arena1PlusWins, ePlayerStatType::Arena2PlusWins, ePlayerStatType::Arena3PlusWins,
    ePlayerStatType::Arena4PlusWins, ePlayerStatType::Arena5PlusWins};
constexpr int TROPHIES_PER_STEP = 25;   // so far apart, and the match is worth one trophy more or less

// Near the top a win brings less and less.
static int Capped(int won, int64_t trophies) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    // The second condition also keeps the division below from having a zero or negative divisor.
    if (trophies <= rules.trophyCapStart || rules.trophyCapEnd <= rules.trophyCapStart) return won;
    const float way = std::min(
        float(trophies - rules.trophyCapStart) / float(rules.trophyCapEnd - rules.trophyCapStart), 1.f);
    // With a cap from 4000 to 5000, a curve factor of 1 and 4500 trophies, way is 0.5 and a win of
    // 30 becomes 15. From 5000 on the formula gives 0, and trophyCapMinAwarded is what remains.
    return std::max(int(float(won) * (1 - std::pow(way, rules.trophyCapCurveFactor))),
                    rules.trophyCapMinAwarded);
}

// Who beats a stronger player wins more; who loses to a weaker one loses more.
static int TrophiesFor(const PlayerClientData& player, const MatchOutcome& outcome) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    if (!outcome.won && !outcome.lost) return 0;
    if (player.tier == ArenaDataFile::TUTORIAL_ARENA_TIER_NUMBER) {
        // Indexed by the training wins before this match, so AddMatchOutcome has to call this
        // before it raises trainingBattlesWon. A training loss costs nothing.
        const size_t battle = size_t(player.trainingBattlesWon);
        return outcome.won && battle < rules.trainingWinsTrophyAmounts.size()
                   ? rules.trainingWinsTrophyAmounts[battle]
                   : 0;
    }
    // Whole steps only, rounded towards zero: an opponent 130 trophies ahead gives 5, one 24 ahead
    // gives 0. With limits of 20 and 40, those 5 steps make a win worth 30 + 5 = 35 and a loss
    // cost 30 - 5 = 25.
    const int difference = int((outcome.opponentTrophies - player.trophies) / TROPHIES_PER_STEP);
    if (outcome.won)
        return Capped(std::clamp((rules.minTrophyPerWin + rules.maxTrophyPerWin) / 2 + difference,
                                 rules.minTrophyPerWin, rules.maxTrophyPerWin),
                      player.trophies);
    const int lost = std::clamp((rules.minTrophyPerLoss + rules.maxTrophyPerLoss) / 2 - difference,
                                rules.minTrophyPerLoss, rules.maxTrophyPerLoss);
    // Nobody loses more than they have: with 10 trophies left, a loss of 25 takes 10.
    return -int(std::min<int64_t>(lost, player.trophies));
}

// Nobody falls back into training.
static void FindTier(Account& account) {
    PlayerClientData& player = account.player;
    // The lowest possible result: players past the tutorial cannot drop below the tier after it,
    // while those still in it keep theirs until an arena's limit is met.
    int tier = std::min(player.tier, ArenaDataFile::TUTORIAL_ARENA_TIER_NUMBER + 1);
    for (const auto& arena : DefManager::arenaDefs->arenas) {
        const bool isHeld = arena->tierNumber <= player.tier;
        const bool isOpen = arena->IsEnabled() && (isHeld || arena->IsAvailable(account.Now()));
        // Two limits keep a player from bouncing between arenas. With 300 and 400, an arena is
        // entered at 400 and kept until the trophies fall below 300. A held arena also stays open
        // when it is no longer available by date.
        if (isOpen && player.trophies >= (isHeld ? arena->trophyLowerLimit : arena->trophyUpperLimit))
            tier = std::max(tier, arena->tierNumber);
    }
    player.tier = tier;
    player.highestTier = std::max(player.highestTier, tier);
}

static void AddCoinsOfWin(Account& account, MatchPrizes& match) {
    const ArenaDataFile& arenas = *DefManager::arenaDefs;
    const auto arena = arenas.GetArenaForTierNumber(account.player.tier);
    // Every win raises the count, even those beyond the limit. With a winLimit of 10 the tenth win
    // still pays and the eleventh sets maxGoldReached; a limit of 0 means there is none.
    const int wins = ++account.paidWins.At(account.lastSeenUnix, arenas.winLimitRefreshHours);
    match.maxGoldReached = arenas.winLimit > 0 && wins > arenas.winLimit;
    if (arena && !match.maxGoldReached)
        match.softCurrency = Random::shared.Range(arena->goldWinMin, arena->goldWinMax + 1);
}

static bool HasReached(const PlayerClientData& player, ePlayerStatType type, int value) {
    const auto stat = Find(player.stats, &PlayerStat::stat, type);
    // A stat the player does not have counts as 0.
    return (stat ? stat->value : 0) >= value;
}

// A special chest that has become due, else the chest for a day's crowns, else the next of the sequence.
static int TakeChestOfWin(Account& account) {
    const PlayerClientData& player = account.player;
    for (const auto& special : DefManager::chestDataFile->specialChests) {
        const auto isMet = [&](auto& condition) {
            return HasReached(player, condition.stat, condition.value);
        };
        // Each special chest is won once. The first in the list that is due is taken, and others
        // that are due wait for a later win. One without conditions is due at once.
        if (!special->IsEnabled() || std::ranges::count(account.specialChestsWon, special->id) > 0 ||
            !std::ranges::all_of(special->conditions, isMet))
            continue;
        account.specialChestsWon.push_back(special->id);
        return special->chestDefId;
    }
    const DailyCrownsDef& daily = DefManager::globalGameDefs->dailyCrownsDef;
    // The day's count already includes the crowns of this match, because AddMatchOutcome adds them
    // before it asks for a chest.
    if (HasReached(player, ePlayerStatType::Arena1PlusWins, daily.requiredArea1Wins) &&
        account.dailyCrowns.count >= daily.requiredCrowns &&
        account.lastSeenUnix - account.lastDailyChestUnix >= daily.refreshHours * 3600) {
        account.lastDailyChestUnix = account.lastSeenUnix;
        return daily.chestDefId;
    }
    const auto& sequence = DefManager::chestDataFile->chestSequence;
    // This win is already counted in wins: with 5 entries, the seventh win takes index 2.
    return sequence[size_t(player.wins) % sequence.size()].chestDefId;
}

// A new player's first matches end with a full chest each, whatever their result. Later ones bring a chest when they
// are won and there is a place for it.
static void AddChestOf(Account& account, bool won, MatchPrizes& match) {
    PlayerClientData& player = account.player;
    const auto& first = DefManager::globalGameDefs->ftueChestDefIdSequence;
    const auto& sequence = DefManager::chestDataFile->chestSequence;
    // An even step waits for a match and an odd one does not. Step 2 gives the second chest of the
    // list and moves on to 3, after which matches follow the ordinary rule until the step is even
    // again.
    const bool isFirst = player.newFtueStep / 2 < int(first.size()) && player.newFtueStep % 2 == 0;
    const bool hasPlace = player.chests.size() < PlayerManager::MAX_CHEST_SLOTS;
    if (hasPlace && (isFirst || (won && !sequence.empty()))) {
        const auto chest =
            AddChest(account, isFirst ? first[size_t(player.newFtueStep) / 2] : TakeChestOfWin(account));
        if (isFirst) chest->progress = chest->goal;
        match.newChestId = chest->id;
    }
    // The step moves on even if no place was free, so that chest is not made up for later.
    if (isFirst) ++player.newFtueStep;
}

static void AddSeasonPointsOf(Account& account, MatchPrizes& match) {
    const auto season = account.player.seasonInst->Def();
    if (!season) return;
    // Based on the crowns after their limits, so match.crowns must be final by now.
    match.seasonPoints = EarnSeasonPoints(*account.player.seasonInst, match.crowns * season->spPerCrown);
}

static void CountUseOfDeck(PlayerClientData& player) {
    const auto team = Find(player.teams, &TeamInst::teamIndex, player.teamId);
    if (!team) return;
    for (const auto& card : player.cards) {
        // The id is tested once per card, so a card's use rises by one at most for a match.
        const int id = card->cardDefId;
        if (id == team->ruvududoCardDefId || id == team->engineCardDefId || team->HasTeamFighterSelected(id))
            ++card->timesUsed;
    }
}

int AddMatchOutcome(Account& account, const MatchOutcome& outcome) {
    // Clears the prizes of the match before and binds match to the stored record, so whatever is
    // written to it below is what the game will be told. Matches that do not count leave it blank.
    MatchPrizes& match = account.lastMatch = {};
    if (outcome.mode == eGameMode::DirectChallenge)
        CountForChallenges(account.player, eSeasonChallengeType::PlayFriendlyMatches, 1);
    if (outcome.mode != eGameMode::Regular || !DefManager::globalGameDefs || !DefManager::arenaDefs) return 0;
    PlayerClientData& player = account.player;
    CountUseOfDeck(player);
    // Needs the trophies, tier and training wins from before the match, all of which change below.
    const int trophies = TrophiesFor(player, outcome);
    if (outcome.won) AddCoinsOfWin(account, match);
    const bool castleCounts = outcome.razedCastle && DefManager::globalGameDefs->crownForEngineKO;
    // Three knockouts and a counted castle make 4, but a player with crownEnergy 2 gets 2 crowns
    // and is left with none to earn.
    match.crowns =
        std::min({outcome.knockOuts + castleCounts, player.crownEnergy, MostCrownsOfMatch(player)});

    player.trophies += trophies;
    player.highestTrophies = std::max(player.highestTrophies, player.trophies);
    // Comes after the coins, which are those of the arena played in, and before the arena wins, so
    // a win that lifts the player into an arena also counts there.
    FindTier(account);
    player.softCurrency += match.softCurrency;
    player.crownEnergy -= match.crowns;

    player.wins += outcome.won;
    player.losses += outcome.lost;
    player.draws += !outcome.won && !outcome.lost;
    player.stellarWins += outcome.IsStellar();
    // A draw ends the streak as a loss does.
    account.winningStreak = outcome.won ? account.winningStreak + 1 : 0;
    player.longestStreak = std::max(player.longestStreak, account.winningStreak);
    if (outcome.won) {
        if (player.trainingBattlesWon < DefManager::globalGameDefs->TrainingBattles())
            ++player.trainingBattlesWon;
        AddToStat(player, ePlayerStatType::Wins, 1);
        for (int i = 0; i < std::min(player.tier, int(std::size(WINS_FROM_ARENA))); ++i)
            AddToStat(player, WINS_FROM_ARENA[i], 1);
    }
    // This stat sums up trophies won, so losses do not lower it.
    if (trophies > 0) AddToStat(player, ePlayerStatType::Trophies, trophies);
    AddToStat(player, ePlayerStatType::Crowns, match.crowns);
    account.dailyCrowns.At(account.lastSeenUnix, DefManager::globalGameDefs->dailyCrownsDef.refreshHours) +=
        match.crowns;
    AddChestOf(account, outcome.won, match);
    PourCrowns(player.chests, match.crowns);   // the chest just won takes what is left
    AddSeasonPointsOf(account, match);
    CountForChallenges(account, outcome, trophies);
    CountForQuests(account, outcome.knockOuts);
    return trophies;
}

void AddMatchOperations(Api& api, const MatchServers& matches) {
    api.AddAccountControl(
        "match", "won|lost|drawn KNOCKOUTS: as if the player had played", [](Account& account, auto& words) {
            if (words.size() != 2) return false;
            const bool won = words[0] == "won", lost = words[0] == "lost";
            if (!won && !lost && words[0] != "drawn") return false;
            // The other fields keep their defaults: a regular match against an opponent with 0
            // trophies, whom the player's own trophies are measured against.
            AddMatchOutcome(account, {.won = won, .lost = lost, .knockOuts = DevControls::Number(words[1])});
            return true;
        });
    api.AddAccountControl("maxgold", ": the last match has brought no coins, as at the day's limit",
                          [](Account& account, auto&) {
                              // Takes the coins back out of the balance and zeroes the record in
                              // one step, so a second call takes nothing more.
                              account.player.softCurrency -= std::exchange(account.lastMatch.softCurrency, 0);
                              return account.lastMatch.maxGoldReached = true;
                          });
    api.AddForPlayer<AuthenticatedServerRequest, MatchResultsResponse>(
        "player/checkMatchResults", [&matches](Account& account, auto&, auto& response) {
            const PlayerClientData& player = account.player;
            const MatchPrizes& latest = account.lastMatch;
            // Somebody whose line is dead has yet to be missed.
            response.notReady = matches.Games().IsPlaying(player.id);
            // player and latest are references, so changes made here are already in the answer
            // below.
            BeginDay(account);
            response.newChestId = latest.newChestId;
            response.softCurrency = latest.softCurrency;
            response.crownsToSpawn = latest.crowns;
            response.maxGoldReached = latest.maxGoldReached;
            response.spEarned = latest.seasonPoints;
            response.newSoftCurrencyBalance = player.softCurrency;
            response.newHardCurrencyBalance = player.hardCurrency;
            response.newTier = player.tier;
            response.newTrophyAmount = player.trophies;
            response.newHighestTrophies = player.highestTrophies;
            response.newWins = player.wins;
            response.newLosses = player.losses;
            response.newDraws = player.draws;
            response.newLongestStreak = player.longestStreak;
            response.newStellarWins = player.stellarWins;
            response.crownEnergy = player.crownEnergy;
            response.trainingBattlesWon = player.trainingBattlesWon;
            response.newFtueStep = player.newFtueStep;
            response.chests = player.chests;
            response.scheduledOfferData = player.scheduledOfferData;
            response.stats = player.stats;
            response.quests = player.quests;
            // The first that opens is announced after a match, and later ones where the game counts down to them.
            response.season = account.announcedSeasonId == 0 ? TellSeason(account) : player.seasonInst;
            response.dailyBonusInitiatives = player.dailyBonusInitiatives;
        });
}
