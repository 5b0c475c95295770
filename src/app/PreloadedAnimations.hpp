#pragma once
#include "engine/core/Ptr.hpp"
#include <map>
#include <string>
#include <vector>

class SkeletonData;

// Skeletons that are decoded while the game loads, and kept: the first battle and the store need not wait for them.
class PreloadedAnimations {
public:
    void PreloadStaticAnimations(const std::vector<std::string>& paths);
    void PreloadPlayerAnimations();   // the heroes of the player's team and of what the store offers

    static std::string GetHeroAnimationAsset(int cardId);   // its path; empty for an unknown card
    static std::string GetFighterAnimationAsset(int cardId);

private:
    void PreloadAnimationAsset(const std::string& path);

    std::map<std::string, Ptr<SkeletonData>> loadingSet;
};
