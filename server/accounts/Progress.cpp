#include "server/accounts/Progress.hpp"
#include "account/CrownEnergy.hpp"
#include "account/MatchResultRecords.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SeasonDef.hpp"
#include "server/Api.hpp"
#include "server/accounts/ChestOperations.hpp"
#include "server/accounts/Records.hpp"
#include "server/accounts/SeasonOperations.hpp"

constexpr int FTUE_STEPS = 6;
constexpr size_t CHEST_SLOTS = 3;
constexpr ePlayerStatType WINS_FROM_ARENA[] = {
    ePlayerStatType::Arena1PlusWins, ePlayerStatType::Arena2PlusWins, ePlayerStatType::Arena3PlusWins,
    ePlayerStatType::Arena4PlusWins, ePlayerStatType::Arena5PlusWins};

void AddToStat(PlayerClientData& player, ePlayerStatType type, int amount) {
    Hold(player.stats, &PlayerStat::stat, type)->value += amount;
}

void AddXp(PlayerClientData& player, int xp) {
    AddToStat(player, ePlayerStatType::Xp, xp);
    player.xp += uint64_t(xp);
    for (;;) {
        const auto next = DefManager::globalGameDefs->GetPlayerLevelDef(player.level);
        if (!next || player.xp < uint64_t(next->xpRequired)) return;
        player.xp -= uint64_t(next->xpRequired);
        ++player.level;
    }
}

static int TrophiesFor(const PlayerClientData& player, eMatchEnd end) {
    const GlobalGameDefs& rules = *DefManager::globalGameDefs;
    if (end == eMatchEnd::Drawn) return 0;
    // Some won training battles lead out of training, and lost ones cost nothing.
    if (player.tier == 0)
        return end == eMatchEnd::Won
                   ? GetValueClampedAt(rules.trainingWinsTrophyAmounts, player.trainingBattlesWon)
                   : 0;
    return end == eMatchEnd::Won ? Random::shared.Range(rules.minTrophyPerWin, rules.maxTrophyPerWin + 1)
                                 : -Random::shared.Range(rules.minTrophyPerLoss, rules.maxTrophyPerLoss + 1);
}

static void AddTrophies(PlayerClientData& player, int trophies) {
    player.trophies = std::max<int64_t>(player.trophies + trophies, 0);
    player.highestTrophies = std::max(player.highestTrophies, player.trophies);
    const auto reaches = [&](int tier) {
        const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(tier);
        return arena && player.trophies >= arena->trophyLowerLimit;
    };
    while (reaches(player.tier + 1)) ++player.tier;
    while (player.tier > 1 && !reaches(player.tier)) --player.tier;
    player.highestTier = std::max(player.highestTier, player.tier);
}

static void AddWin(Account& account, const PlayedMatch& match) {
    PlayerClientData& player = account.player;
    ++player.wins;
    player.stellarWins += match.stellar;
    player.trainingBattlesWon += player.tier == 0;
    player.longestStreak = std::max(player.longestStreak, ++account.winStreak);
    AddToStat(player, ePlayerStatType::Wins, 1);
    for (int i = 0; i < std::min(player.tier, int(std::size(WINS_FROM_ARENA))); ++i)
        AddToStat(player, WINS_FROM_ARENA[i], 1);
    const auto arena = DefManager::arenaDefs->GetArenaForTierNumber(player.tier);
    account.lastMatch.softCurrency = Random::shared.Range(arena->goldWinMin, arena->goldWinMax + 1);
    player.softCurrency += account.lastMatch.softCurrency;
}

// None when every place is taken.
static Ptr<ChestInst> GiveChest(Account& account, int chestDefId) {
    if (account.player.chests.size() >= CHEST_SLOTS) return nullptr;
    const auto chest = AddChest(account, chestDefId);
    account.lastMatch.newChestId = chest->id;
    return chest;
}

// A new player's first matches end with a full chest each, whatever their result.
static void GiveFirstChest(Account& account) {
    int& step = account.player.newFtueStep;
    const auto& chests = DefManager::globalGameDefs->ftueChestDefIdSequence;
    if (const auto chest = GiveChest(account, GetValueClampedAt(chests, step / 2)))
        chest->progress = chest->goal;
    ++step;
}

void ReckonMatch(Account& account, const PlayedMatch& match, int nowUnix) {
    PlayerClientData& player = account.player;
    account.lastMatch = {};
    RegainCrowns(player, nowUnix);
    const int crowns = account.lastMatch.crowns = std::min(match.crowns, player.crownEnergy);
    player.crownEnergy -= crowns;
    AddToStat(player, ePlayerStatType::Crowns, crowns);
    PourCrowns(player.chests, crowns);

    const int trophies = TrophiesFor(player, match.end);
    if (match.end == eMatchEnd::Won) {
        AddWin(account, match);
    } else {
        account.winStreak = 0;
        ++(match.end == eMatchEnd::Lost ? player.losses : player.draws);
    }
    AddTrophies(player, trophies);
    if (const auto card = Find(player.cards, &CardInst::cardDefId,
                               Find(player.teams, &TeamInst::teamIndex, player.teamId)->ruvududoCardDefId))
        ++card->timesUsed;

    const auto& sequence = DefManager::chestDataFile->chestSequence;
    if (player.newFtueStep < FTUE_STEPS && player.newFtueStep % 2 == 0)
        GiveFirstChest(account);
    else if (match.end == eMatchEnd::Won && !sequence.empty())
        GiveChest(account, sequence[size_t(player.wins) % sequence.size()].chestDefId);

    if (const auto season = KivDefinition::LookupDefinition<SeasonDef>(player.seasonInst->seasonId)) {
        account.lastMatch.seasonPoints = crowns * season->spPerCrown;
        AddSeasonPoints(*player.seasonInst, account.lastMatch.seasonPoints);
    }
}

void AddProgressOperations(Api& api) {
    api.AddForPlayer<AuthenticatedServerRequest, MatchResultsResponse>(
        "player/checkMatchResults", [](Account& account, auto&, auto& response) {
            const PlayerClientData& player = account.player;
            const MatchEarnings& earned = account.lastMatch;
            response.newChestId = earned.newChestId;
            response.softCurrency = earned.softCurrency;
            response.crownsToSpawn = earned.crowns;
            response.spEarned = earned.seasonPoints;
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
            response.season = player.seasonInst;
            response.dailyBonusInitiatives = player.dailyBonusInitiatives;
        });
}
