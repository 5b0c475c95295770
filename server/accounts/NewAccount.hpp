#pragma once
#include <cstdint>

struct Account;

enum class eNewAccount { FinishedPlayer, NewPlayer };

// What a player starts with. A finished player has no first-time flow and no tips left, and a whole deck.
void FillNewAccount(Account& account, eNewAccount kind, int64_t nowUnix);
