#pragma once
#include <cstdint>

struct PlayerClientData;

enum class eNewAccount { FinishedPlayer, NewPlayer };

// What a player starts with. A finished player has no first-time flow and no tips left.
void FillNewAccount(PlayerClientData& player, eNewAccount kind, int64_t nowUnix);

// Everything that is new each day: the daily store, and how many advertisements are left.
void BeginDay(PlayerClientData& player, int64_t nowUnix);
