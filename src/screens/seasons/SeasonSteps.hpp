#pragma once
#include "engine/core/Routine.hpp"

// The steps of the hub's chain of popups that belong to seasons and quests.
Routine CheckForQuestDialogCR();
Routine CheckForEndOfSeasonCR();
Routine CheckForNewSeasonCR();
Routine WaitForQuestCardCR();
void SpawnSPFromMatch();

// The card on Home counts these up, and what matches have earned.
void SyncCmpSeason(int points = 0);
