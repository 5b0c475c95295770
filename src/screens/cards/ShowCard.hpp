#pragma once
#include "engine/core/Ptr.hpp"
#include <functional>

class CardDef;

// The ways from any picture of a card or a skin to the popup that explains it.

struct ShowCardOptions {
    bool hideUpgradeButton = true;
    std::function<void()> onLevelUpClose;
};
// With the player's record of it.
void ShowCardDetails(const Ptr<CardDef>& card, ShowCardOptions options = {});
void ShowSkinInfo(int skinDefId);
