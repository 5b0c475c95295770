#include "server/accounts/MatchOutcome.hpp"
#include "account/MatchResultRecords.hpp"
#include "account/PlayerManager.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/core/Random.hpp"
#include "server/Api.hpp"
#include "server/accounts/ChestOperations.hpp"

constexpr int TRAINING_BATTLES = 3;
constexpr int FTUE_FINISHED = 6;        // step of the first-time flow
constexpr int TROPHIES_PER_STEP = 25;   // so far apart, and the match is worth one trophy more or less

// Who beats a stronger player wins more; who loses to a weaker one loses more.
static int TrophiesFor(const PlayerClientData& player, const MatchOutcome& outcome) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    if (!outcome.won && !outcome.lost) return 0;
    if (player.tier == ArenaDataFile::TUTORIAL_ARENA_TIER_NUMBER) {
        const size_t battle = size_t(player.trainingBattlesWon);
        return outcome.won && battle < rules.trainingWinsTrophyAmounts.size()
                   ? rules.trainingWinsTrophyAmounts[battle]
                   : 0;
    }
    const int difference = int((outcome.opponentTrophies - player.trophies) / TROPHIES_PER_STEP);
    if (outcome.won)
        return std::clamp((rules.minTrophyPerWin + rules.maxTrophyPerWin) / 2 + difference,
                          rules.minTrophyPerWin, rules.maxTrophyPerWin);
    const int lost = std::clamp((rules.minTrophyPerLoss + rules.maxTrophyPerLoss) / 2 - difference,
                                rules.minTrophyPerLoss, rules.maxTrophyPerLoss);
    return -int(std::min<int64_t>(lost, player.trophies));
}

static void Count(PlayerClientData& player, ePlayerStatType type, int amount) {
    for (const auto& stat : player.stats) {
        if (stat->stat != type) continue;
        stat->value += amount;
        stat->changed = true;
        return;
    }
    player.stats.push_back(Ptr<PlayerStat>::Make(PlayerStat{type, amount, true}));
}

// New players first get the chests of their flow, then everybody the same sequence, which begins anew.
static int NextChestDefId(PlayerClientData& player) {
    const auto& first = DefManager::globalGameDefs->ftueChestDefIdSequence;
    if (!player.completedNewFtueChestSequence && player.newFtueStep < FTUE_FINISHED) {
        const size_t index = size_t(player.newFtueChestSequenceIndex++);
        player.completedNewFtueChestSequence = index + 1 >= first.size();
        if (index < first.size()) return first[index];
    }
    const auto& sequence = DefManager::chestDataFile->chestSequence;
    return sequence.empty() ? 0 : sequence[size_t(player.wins) % sequence.size()].chestDefId;
}

static void CountWin(PlayerClientData& player) {
    constexpr std::pair<int, ePlayerStatType> BY_TIER[] = {
        {0, ePlayerStatType::Wins},           {1, ePlayerStatType::Arena1PlusWins},
        {2, ePlayerStatType::Arena2PlusWins}, {3, ePlayerStatType::Arena3PlusWins},
        {4, ePlayerStatType::Arena4PlusWins}, {5, ePlayerStatType::Arena5PlusWins}};
    for (const auto& [tier, type] : BY_TIER) {
        if (player.tier >= tier) Count(player, type, 1);
    }
}

static void Win(Account& account, const MatchOutcome& outcome) {
    PlayerClientData& player = account.player;
    MatchGain& gain = account.lastMatch;
    if (const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(player.tier)) {
        gain.softCurrency = Random::shared.Range(arena->goldWinMin, arena->goldWinMax + 1);
        player.softCurrency += gain.softCurrency;
    }
    if (player.chests.size() < size_t(PlayerManager::MAX_CHEST_SLOTS)) {
        gain.chestId = AddChest(account, NextChestDefId(player))->id;
    }
    // The flow goes on with each win: 0 to 1, 2 to 3, 4 to 5. The steps between belong to chests.
    if (player.newFtueStep < FTUE_FINISHED && player.newFtueStep % 2 == 0)
        gain.newFtueStep = ++player.newFtueStep;
    if (player.trainingBattlesWon < TRAINING_BATTLES) ++player.trainingBattlesWon;
    CountWin(player);
    ++player.wins;
    player.stellarWins += outcome.deaths == 0 && outcome.knockOuts >= DefManager::battleDefsFile->heroLives;
    player.longestStreak = std::max(player.longestStreak, ++account.winningStreak);
}

int AddMatchOutcome(Account& account, const MatchOutcome& outcome) {
    account.lastMatch = {};
    if (outcome.mode != eGameMode::Regular) return 0;
    PlayerClientData& player = account.player;
    const int trophies = TrophiesFor(player, outcome);
    if (outcome.won)
        Win(account, outcome);
    else
        account.winningStreak = 0;
    player.losses += outcome.lost;
    player.draws += !outcome.won && !outcome.lost;

    const int crowns = account.lastMatch.crowns = std::min(outcome.knockOuts, player.crownEnergy);
    player.crownEnergy -= crowns;
    PourCrowns(player.chests, crowns);
    Count(player, ePlayerStatType::Crowns, crowns);

    player.trophies += trophies;
    player.highestTrophies = std::max(player.highestTrophies, player.trophies);
    Count(player, ePlayerStatType::Trophies, std::max(trophies, 0));
    for (const auto& arena : DefManager::arenaDefs->arenas) {   // who has reached an arena stays there
        if (arena->IsEnabled() && player.trophies >= arena->trophyLowerLimit)
            player.tier = std::max(player.tier, arena->tierNumber);
    }
    player.highestTier = std::max(player.highestTier, player.tier);
    return trophies;
}

void AddMatchResults(Api& api) {
    api.AddForPlayer<AuthenticatedServerRequest, MatchResultsResponse>(
        "player/checkMatchResults", [](Account& account, auto&, auto& response) {
            const PlayerClientData& player = account.player;
            response.newChestId = account.lastMatch.chestId;
            response.softCurrency = account.lastMatch.softCurrency;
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
            response.crownsToSpawn = account.lastMatch.crowns;
            response.trainingBattlesWon = player.trainingBattlesWon;
            response.newFtueStep = account.lastMatch.newFtueStep;
            response.chests = player.chests;
            response.scheduledOfferData = player.scheduledOfferData;
            response.stats = player.stats;
            response.quests = player.quests;
            response.season = player.seasonInst;
            response.dailyBonusInitiatives = player.dailyBonusInitiatives;
        });
}
