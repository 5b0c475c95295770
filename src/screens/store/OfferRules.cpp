/*
 * Resolves a player's offer record to its definitions and works out how much can still be bought.
 * PackagesOf builds on HeroOfferOf, which builds on DefOf, and a miss on the way ends as null or
 * an empty list.
 */
#include "screens/store/OfferRules.hpp"
#include "account/records/StoreRecords.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/StoreOfferDefs.hpp"

Ptr<IAPOfferDef> DefOf(const PlayerScheduledOfferData& offer) {
    return KivDefinition::LookupDefinition<IAPOfferDef>(offer.offerDefId);
}

Ptr<IAPHeroOfferDef> HeroOfferOf(const PlayerScheduledOfferData& offer) {
    const auto def = DefOf(offer);
    if (!def || def->offerType != eIAPOfferType::Hero) return nullptr;
    return KivDefinition::LookupDefinition<IAPHeroOfferDef>(def->offerTypeDefId);
}

std::vector<Ptr<IAPHeroPackageDef>> PackagesOf(const PlayerScheduledOfferData& offer) {
    const auto hero = HeroOfferOf(offer);
    const auto data = hero ? offer.HeroOfferData() : nullptr;
    if (!data || hero->packageSpendTiers.empty()) return {};
    // A tier beyond the list is clamped into it, which needs at least one entry, hence the test
    // above.
    const IAPPackageSpendTier tier = GetValueClampedAt(hero->packageSpendTiers, data->packageTier);
    std::vector<Ptr<IAPHeroPackageDef>> packages;
    for (const int id : tier.packageIds)
        if (const auto package = KivDefinition::LookupDefinition<IAPHeroPackageDef>(id))
            packages.push_back(package);
    return packages;
}

std::optional<int> PurchasesLeft(const PlayerScheduledOfferData& offer, const IAPHeroPackageDef& package) {
    const auto data = offer.HeroOfferData();
    const auto stock = data ? data->GetPackageData(package.id) : nullptr;
    // The tighter limit wins: 3 left of the package and 2 of the offer give 2. Without either
    // limit the result stays empty, and a negative count becomes 0.
    std::optional<int> left;
    if (stock && package.purchaseLimit > 0) left = stock->purchasesLeft;
    if (offer.purchaseLimited) left = std::min(offer.purchasesLeft, left.value_or(offer.purchasesLeft));
    return left ? std::max(*left, 0) : left;
}

bool IsUsedUp(const PlayerScheduledOfferData& offer) {
    return offer.purchaseLimited && offer.purchasesLeft < 1;
}

bool IsSoldOut(const PlayerScheduledOfferData& offer) {
    const auto isGone = [&](const auto& package) { return PurchasesLeft(offer, *package) == 0; };
    // all_of is true for an empty list, so a hero offer with no package found counts as sold out.
    // HeroOfferOf is asked first to keep value bundles out of that.
    return IsUsedUp(offer) || (HeroOfferOf(offer) && std::ranges::all_of(PackagesOf(offer), isGone));
}
