#pragma once
#include "engine/core/Ptr.hpp"
#include <string_view>
#include <vector>

class Api;
class SeasonPassDef;
struct Account;
struct EndOfSeasonRewardData;
struct PlayerClientData;
struct PlayerSeasonInst;
struct RewardData;
struct RewardInst;

// "seasons/...": challenges, the rewards of levels, passes and the season's shop.
void AddSeasonOperations(Api& api);

// Ends the player's season when its time is over, and begins the one that runs. What was not collected of the old one
// waits for the next login.
void BeginSeason(Account& account, int64_t nowUnix);
void SettleIntoSeason(Account& account);   // as if the player had seen its news, and today's
// What a login announces. It stays until a request of the session shows that the game has heard of it.
std::vector<Ptr<EndOfSeasonRewardData>> GiveEndOfSeasonRewards(Account& account);
Ptr<PlayerSeasonInst> SeasonWithNews(const Account& account);
void ForgetLoginNews(Account& account);
// For the other answers that may announce a season: only the first of them says `newSeason`.
Ptr<PlayerSeasonInst> TellSeason(Account& account);

// Adds them with the player's bonuses, and answers how many that made.
int EarnSeasonPoints(PlayerSeasonInst& season, int points);

// The pass of the running season that is this product of a store, unless the player has it or a better one.
Ptr<SeasonPassDef> SeasonPassOfProduct(const PlayerClientData& player, std::string_view identifier);
Ptr<RewardData> GiveSeasonPass(Account& account, const SeasonPassDef& pass);   // once it is paid

// In the season's own chest its cards take the place of others of their rarity.
void FavourSeasonCards(const PlayerSeasonInst& season, int chestDefId, std::vector<Ptr<RewardInst>>& content);
