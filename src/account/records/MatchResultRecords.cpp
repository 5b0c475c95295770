/*
 * Gives KV_RECORD the fields of the one answer that follows a match.
 */
#include "account/records/MatchResultRecords.hpp"
#include "engine/core/Record.hpp"

// Balances and totals replace what is held; softCurrency, spEarned and crownsToSpawn are gains.
KV_RECORD(MatchResultsResponse, BaseServerResponse, notReady, newChestId, softCurrency,
          newSoftCurrencyBalance, newHardCurrencyBalance, newTier, newTrophyAmount, newHighestTrophies,
          newWins, newLosses, newDraws, newLongestStreak, newStellarWins, crownEnergy, crownsToSpawn,
          maxGoldReached, trainingBattlesWon, newFtueStep, chests, scheduledOfferData, stats, quests, season,
          spEarned, dailyBonusInitiatives)
