#pragma once
#include "definitions/SeasonChallengeDef.hpp"

struct Account;
struct MatchOutcome;
struct PlayerClientData;
struct PlayerSeasonInst;
struct RewardInst;

// What players do counts for their open challenges. Some kinds ask for a certain card, rarity or the like.
void CountForChallenges(PlayerClientData& player, eSeasonChallengeType type, int amount);
void CountForChallenges(PlayerSeasonInst& season, eSeasonChallengeType type, int amount);
void CountForChallenges(PlayerClientData& player, const RewardInst& received);
void CountForChallenges(Account& account, const MatchOutcome& outcome, int trophies);
