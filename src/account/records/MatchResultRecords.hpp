#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/StoreRecords.hpp"

// The account after the player's last match.
struct MatchResultsResponse : BaseServerResponse {
    bool notReady = false;      // one that the player has left is yet to count
    int64_t newChestId = 0;     // won in the match; 0 or less: none
    int64_t softCurrency = 0;   // won in the match
    int64_t newSoftCurrencyBalance = 0;
    int64_t newHardCurrencyBalance = 0;
    int newTier = 0;
    int64_t newTrophyAmount = 0;
    int64_t newHighestTrophies = 0;
    int newWins = 0;
    int newLosses = 0;
    int newDraws = 0;
    int newLongestStreak = 0;
    int newStellarWins = 0;
    int crownEnergy = 0;
    int crownsToSpawn = 0;         // earned in the match
    bool maxGoldReached = false;   // of this day
    int trainingBattlesWon = 0;
    int newFtueStep = -1;   // -1: no change
    std::vector<Ptr<ChestInst>> chests;
    std::vector<Ptr<PlayerScheduledOfferData>> scheduledOfferData;
    std::vector<Ptr<PlayerStat>> stats;
    std::vector<Ptr<PlayerQuestInst>> quests;
    Ptr<PlayerSeasonInst> season = Ptr<PlayerSeasonInst>::Make();
    int spEarned = 0;   // in the match
    std::vector<Ptr<DailyBonusInitiativeData>> dailyBonusInitiatives;
};
