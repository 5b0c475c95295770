#pragma once
#include "engine/core/Routine.hpp"

// The steps of the hub's chain of popups that belong to seasons and quests.
Routine CheckForQuestDialogCR();
Routine CheckForEndOfSeasonCR();
Routine CheckForNewSeasonCR();
Routine WaitForQuestCardCR();
void SpawnSPFromMatch();

void SyncCmpSeason();   // the card on Home counts up what Morvane::spEarned says
