/*
 * Spreads crowns over chests in list order, limits what a match may bring and finds the settings
 * for rewarded ads.
 */
#include "account/ChestRules.hpp"
#include "account/records/PlayerClientData.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"

void PourCrowns(std::vector<Ptr<ChestInst>>& chests, int crowns) {
    for (const auto& chest : chests) {
        // With needs of 3 and 5 and 6 crowns, each chest gets 3. Negative crowns are not allowed:
        // the bounds of clamp would cross.
        const int poured = std::clamp(chest->goal - chest->progress, 0, crowns);
        chest->progress += poured;
        crowns -= poured;
    }
}

int MostCrownsOfMatch(const PlayerClientData& player) {
    if (player.tier == ArenaDataFile::TUTORIAL_ARENA_TIER_NUMBER) return 0;
    // Starting from 0 keeps the answer from going negative when chests are overfull.
    int most = player.chests.empty() ? std::numeric_limits<int>::max() : 0;
    for (const auto& chest : player.chests) most = std::max(most, chest->goal - chest->progress);
    return most;
}

const RewardedAdsConfig& GetAdsConfig() {
    static const RewardedAdsConfig DEFAULT;
    return DefManager::shopDefsFile ? DefManager::shopDefsFile->rewardedAdsConfig : DEFAULT;
}
