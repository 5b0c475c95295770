#include "server/accounts/MatchOutcome.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "engine/core/Random.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/ChestOperations.hpp"

constexpr int TRAINING_BATTLES = 3;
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

int AddMatchOutcome(Account& account, const MatchOutcome& outcome) {
    if (outcome.mode != eGameMode::Regular || !DefManager::globalGameDefs || !DefManager::arenaDefs) return 0;
    PlayerClientData& player = account.player;
    const int trophies = TrophiesFor(player, outcome);
    const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(player.tier);
    account.lastMatch = {};
    if (outcome.won && arena)
        account.lastMatch.softCurrency = Random::shared.Range(arena->goldWinMin, arena->goldWinMax + 1);
    account.lastMatch.crowns = std::min(outcome.knockOuts, player.crownEnergy);

    player.trophies += trophies;
    player.highestTrophies = std::max(player.highestTrophies, player.trophies);
    for (const auto& next : DefManager::arenaDefs->arenas) {
        if (next->IsEnabled() && player.trophies >= next->trophyLowerLimit)
            player.tier = std::max(player.tier, next->tierNumber);
    }
    player.highestTier = std::max(player.highestTier, player.tier);
    player.softCurrency += account.lastMatch.softCurrency;
    player.crownEnergy -= account.lastMatch.crowns;
    PourCrowns(player.chests, account.lastMatch.crowns);

    player.wins += outcome.won;
    player.losses += outcome.lost;
    player.draws += !outcome.won && !outcome.lost;
    player.stellarWins += outcome.won && outcome.deaths == 0 && outcome.knockOuts >= 3;
    account.winningStreak = outcome.won ? account.winningStreak + 1 : 0;
    player.longestStreak = std::max(player.longestStreak, account.winningStreak);
    if (outcome.won && player.trainingBattlesWon < TRAINING_BATTLES) ++player.trainingBattlesWon;
    if (outcome.won) Count(player, ePlayerStatType::Wins, 1);
    if (trophies > 0) Count(player, ePlayerStatType::Trophies, trophies);
    Count(player, ePlayerStatType::Crowns, account.lastMatch.crowns);
    return trophies;
}
