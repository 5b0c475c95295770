#include "account/ChestRules.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"

void PourCrowns(std::vector<Ptr<ChestInst>>& chests, int crowns) {
    for (const auto& chest : chests) {
        const int poured = std::clamp(chest->goal - chest->progress, 0, crowns);
        chest->progress += poured;
        crowns -= poured;
    }
}

const RewardedAdsConfig& GetAdsConfig() {
    static const RewardedAdsConfig DEFAULT;
    return DefManager::shopDefsFile ? DefManager::shopDefsFile->rewardedAdsConfig : DEFAULT;
}
