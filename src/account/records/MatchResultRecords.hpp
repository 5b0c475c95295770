#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/StoreRecords.hpp"

// What a match has brought its player.
struct EndedMatch {
    uint64_t id = 0;                  // the matchingId with which both players came
    bool won = false, lost = false;   // neither: a draw
    int64_t newChestId = 0;           // 0: none
    int64_t softCurrency = 0;
    int crowns = 0;
    int seasonPoints = 0;
    bool maxGoldReached = false;
};

// The account after the match that the player has just left.
struct MatchResultsResponse : BaseServerResponse {
    std::vector<EndedMatch> endedMatches;   // since the last answer; those below tell of the latest
    bool notReady = false;                  // one that the player has left is yet to count
    int64_t newChestId = 0;                 // won in the match; 0 or less: none
    int64_t softCurrency = 0;               // won in the match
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
    int newFtueStep = -1;                     // -1: no change
    std::vector<Ptr<CardInst>> playedCards;   // all that the player has, with how often
    std::vector<Ptr<ChestInst>> chests;
    std::vector<Ptr<PlayerScheduledOfferData>> scheduledOfferData;
    std::vector<Ptr<PlayerStat>> stats;
    std::vector<Ptr<PlayerQuestInst>> quests;
    Ptr<PlayerSeasonInst> season = Ptr<PlayerSeasonInst>::Make();
    int spEarned = 0;
    std::vector<Ptr<DailyBonusInitiativeData>> dailyBonusInitiatives;
};
