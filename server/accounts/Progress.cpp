/*
 * Adds to a player's statistics and turns experience into levels.
 */
#include "server/accounts/Progress.hpp"
#include "account/CrownEnergy.hpp"
#include "account/records/RecordLists.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"

void AddToStat(PlayerClientData& player, ePlayerStatType type, int amount) {
    PlayerStat& stat = *Hold(player.stats, &PlayerStat::stat, type);
    stat.value += amount;
    stat.changed = true;
}

void AddXp(PlayerClientData& player, int xp) {
    AddToStat(player, ePlayerStatType::Xp, xp);
    player.xp += uint64_t(xp);
    for (;;) {
        const auto next = DefManager::globalGameDefs->GetPlayerLevelDef(player.level);
        // One gain can bring several levels. With 250 xp, where 100 and then 200 are needed, one
        // level is gained and 150 remain. Without a further level, xp just adds up.
        if (!next || player.xp < uint64_t(next->xpRequired)) return;
        player.xp -= uint64_t(next->xpRequired);
        ++player.level;
        player.crownEnergy = std::max(player.crownEnergy, MostCrowns(player));   // as the hub shows it
    }
}
