#pragma once
class Api;
struct Account;
struct PlayerClientData;

// A bonus begins when the player has what it asks for. From then on each day of a visit brings one reward; one that
// was not collected waits, and holds up the next. Some begin anew after a missed day, or with the month.
void AdvanceDailyBonuses(Account& account);

// For made-up accounts: every bonus at its first day, or behind its last.
void SetDailyBonuses(PlayerClientData& player, bool finished);

void AddDailyBonusOperations(Api& api);
