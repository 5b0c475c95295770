/*
 * Finds the limit up to which a player's crown energy comes back, and adds what is due since the
 * last update.
 */
#include "account/CrownEnergy.hpp"
#include "account/records/PlayerClientData.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"

int MostCrowns(const PlayerClientData& player) {
    const auto& defs = DefManager::globalGameDefs;
    if (!defs) return 0;
    auto level = defs->GetPlayerLevelDef(player.level);
    if (!level) level = defs->GetPlayerLevelDef(player.level - 1);   // at the last one
    return level ? level->maxCrowns : 0;
}

bool RegainCrowns(PlayerClientData& player, int64_t nowUnix) {
    const auto& defs = DefManager::globalGameDefs;
    const int interval = (defs ? std::max(defs->crownUpdateIntervalMinutes, 1) : 1) * 60;
    // Counts the interval boundaries crossed, not the time elapsed: with 1800 seconds, going from
    // 1700 to 1900 is one update. Storing a time between two boundaries therefore loses nothing.
    const int updates = int(nowUnix / interval - player.lastCrownUpdateUnix / interval);
    // Without definitions the old stamp stays, so the updates are still due later.
    if (!defs || updates <= 0) return false;
    // Rewards may have brought more than come back.
    player.crownEnergy =
        std::max(player.crownEnergy,
                 std::min(player.crownEnergy + updates * defs->crownsPerUpdate, MostCrowns(player)));
    player.lastCrownUpdateUnix = nowUnix;
    return true;
}
