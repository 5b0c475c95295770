#include "account/records/MatchResultRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(EndedMatch, void, id, won, lost, newChestId, softCurrency, crowns, seasonPoints, maxGoldReached)
KV_RECORD(MatchResultsResponse, BaseServerResponse, endedMatches, notReady, newChestId, softCurrency,
          newSoftCurrencyBalance, newHardCurrencyBalance, newTier, newTrophyAmount, newHighestTrophies,
          newWins, newLosses, newDraws, newLongestStreak, newStellarWins, crownEnergy, crownsToSpawn,
          maxGoldReached, trainingBattlesWon, newFtueStep, playedCards, chests, scheduledOfferData, stats,
          quests, season, spEarned, dailyBonusInitiatives)
