#pragma once
#include "engine/core/Ptr.hpp"
#include <optional>
#include <vector>

class IAPHeroOfferDef;
class IAPHeroPackageDef;
class IAPOfferDef;
struct PlayerScheduledOfferData;

// What a player's record of an offer means. Ids and tiers come from the server, and may name nothing.

Ptr<IAPOfferDef> DefOf(const PlayerScheduledOfferData& offer);
Ptr<IAPHeroOfferDef> HeroOfferOf(const PlayerScheduledOfferData& offer);   // none for a value bundle
std::vector<Ptr<IAPHeroPackageDef>> PackagesOf(const PlayerScheduledOfferData& offer);   // of the spend tier

// None: as many as the player likes.
std::optional<int> PurchasesLeft(const PlayerScheduledOfferData& offer, const IAPHeroPackageDef& package);
bool IsUsedUp(const PlayerScheduledOfferData& offer);    // by its own limit
bool IsSoldOut(const PlayerScheduledOfferData& offer);   // by that, or by those of all its packages
