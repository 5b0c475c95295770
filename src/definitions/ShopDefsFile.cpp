/*
 * Checks the shop's data across its lists: products, references to other definitions, rewards for
 * following, and outfits on sale. Problems are gathered in one DefinitionProblems, so a single run
 * shows them all. The references are looked up among other definitions, which therefore have to be
 * loaded before ErrorCheck runs.
 */
#include "definitions/ShopDefsFile.hpp"
#include "account/records/RewardRecords.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RewardCheck.hpp"
#include "definitions/SeasonPassDef.hpp"
#include "definitions/SkinDef.hpp"
#include "engine/core/Record.hpp"
#include <set>

KV_RECORD(ShopDefsFile, void, starShardItems, goldItems, chests, socialMediaRewards, dailyItemRefreshOffset,
          dailyItemsRefreshMinutes, itemSets, dailyItemDefs, slotUnlockTiers, rewardedAdsConfig,
          chestSequenceAds, skinsForSale, overrideSkinsForSale, cardShardCostWithSkin, freeItemTimeMins,
          freeItems, vipBundleDefs, offers, heroOffers, packages, valueBundles, eventOffers, schedule)

int ShopDefsFile::GetUnlockTierForSlot(int slot) const { return GetValueClampedAt(slotUnlockTiers, slot); }

std::vector<std::string> ShopDefsFile::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessIdsDiffer(skinsForSale, "skinsForSale");
    // Shared by the three calls of checkProducts, so a product sold once as a package and once as
    // a value bundle is found too.
    std::set<std::string> products;
    const auto checkProducts = [&](const auto& items) {
        for (const auto& item : items) {
            // Disabled items are left out entirely, so one may keep a product that an enabled item
            // has taken over.
            if (!item->enabled) continue;
            // An identifier of nothing but blanks counts as missing. Blanks around a name are not
            // trimmed, so "a" and "a " are two products to the set below.
            problems.Unless(item->identifier.find_first_not_of(" \t\r\n") != std::string::npos,
                            "{0} names no product", item->id);
            problems.Unless(products.insert(item->identifier).second, "{0} sells twice the product \"{1}\"",
                            item->id, item->identifier);
        }
    };
    checkProducts(starShardItems);
    checkProducts(packages);
    checkProducts(valueBundles);
    // A set may leave a place open with an id of none, unlike freeItems and chestSequenceAds
    // below, where each entry must name an enabled definition.
    for (const auto& set : itemSets)
        for (const int id : set->itemDefIds)
            problems.UnlessNoneOrEnabled<IAPDailyShopItemDef>(id, "itemDefIds");
    for (const auto& item : freeItems)
        problems.UnlessEnabled<IAPDailyShopItemDef>(item->dailyShopItemId, "freeItems");
    for (const auto& step : chestSequenceAds)
        problems.UnlessEnabled<ChestDef>(step->chestDefId, "chestSequenceAds");
    for (const auto& network : socialMediaRewards) {
        problems.Unless(network.reward != nullptr, "following {0} brings nothing", network.url);
        // A missing reward was reported just above, but the check goes on, so it must not be
        // dereferenced here.
        if (network.reward) problems.Add(RewardCheck(*network.reward));
    }
    const auto checkSkin = [&](int id, std::string_view field) {
        problems.UnlessEnabled<SkinDef>(id, field);
        // An outfit given by a season pass may not be sold. The count runs over all the pass
        // definitions that GetDefs returns, without asking whether they are enabled.
        problems.Unless(
            !std::ranges::count(KivDefinition::GetDefs<SeasonPassDef>(), id, &SeasonPassDef::skinDefId),
            "{0}: passes promise that the outfit {1} is theirs alone", field, id);
    };
    const auto checkSkins = [&](const auto& pairs) {
        for (const auto& pair : pairs) {
            checkSkin(pair.majorSkinId, "majorSkinId");
            checkSkin(pair.minorSkinId, "minorSkinId");
        }
    };
    checkSkins(skinsForSale);
    checkSkins(overrideSkinsForSale);
    // Only the overriding pairs carry a date. Their outfits went through the same checks as the
    // regular ones.
    for (const auto& pair : overrideSkinsForSale)
        problems.Unless(IsDay(pair.date), "overrideSkinsForSale: \"{0}\" is no date", pair.date);
    return problems.found;
}
