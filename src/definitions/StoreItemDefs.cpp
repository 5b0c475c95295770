/*
 * Checks the store's regular goods and VIP bundles, and works out what a bundle gives and whether
 * a player can collect it. The ErrorCheck methods return texts, and an empty list means that no
 * problem was found. Most checks gather their findings before returning, so one run can report
 * several faults of one item. Chests, heroes, troops and spells are referred to by id and looked
 * up among their own definitions, which therefore have to be loaded before the checks run. A
 * bundle keeps its rewards in three fixed slots, which Rewards turns into the list that its check
 * walks through.
 */
#include "definitions/StoreItemDefs.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RewardCheck.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "engine/core/Record.hpp"

// A set's date is compared with these texts as a whole, so "Monday" matches but "Mon" does not.
constexpr std::array WEEKDAYS{"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

KV_ENUM(eDailyStoreItemType, None, SoftCurrency, HardCurrency, HeroCard, TroopCard, ArenaChest, NonHeroCard,
        SpellCard, WildCardOfRarity, COUNT)
KV_ENUM(eDailyStoreItemDateType, None, DayOfWeek, SpecificDate)
KV_RECORD(IAPBannerData, void, enabled, bgColor, fontColor, strokeColor, token)
KV_RECORD(IAPStarShardItemDef, KivDefinition, identifier, iconName, logUSDAmount, amount, bonusAmount,
          bannerData)
KV_RECORD(IAPGoldItemDef, KivDefinition, iconName, amount, starShardCost, sortOrder, bannerData)
KV_RECORD(IAPChestDef, KivDefinition, chestDefId, sortOrder, showCanContainCardsFromAnywhere, canContainColor,
          canContainStrokeColor)
KV_RECORD(IAPDailyShopItemDef, KivDefinition, currencyType, cost, unownedModifier, itemType, stock, amount,
          defId, rarity, playerTierLimited)
KV_RECORD(IAPDailyShopItemSet, KivDefinition, dateType, date, itemDefIds)
KV_RECORD(ShopSkinDef, void, id, majorSkinId, minorSkinId)
KV_RECORD(ShopSkinDefOverride, void, date, majorSkinId, minorSkinId)
KV_RECORD(VipBundleDef, KivDefinition, milestone, reward1Type, reward1DefId, reward1Amount, reward1Tier,
          reward2Type, reward2DefId, reward2Amount, reward2Tier, reward3Type, reward3DefId, reward3Amount,
          reward3Tier)

std::string IAPGoldItemDef::Name() const { return KivLoc::GetText("gold_item_name_" + std::to_string(id)); }

std::vector<std::string> IAPStarShardItemDef::ErrorCheck() const {
    // The bonus does not count here: an amount of 0 with a bonus of 50 is still reported.
    if (amount < 1) return {"it gives nothing"};
    return {};
}

std::vector<std::string> IAPGoldItemDef::ErrorCheck() const {
    if (amount < 1 || starShardCost < 1) return {"it gives or costs nothing"};
    return {};
}

std::vector<std::string> IAPChestDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessEnabled<ChestDef>(chestDefId, "chestDefId");
    const auto chest = LookupDefinition<ChestDef>(chestDefId);
    // The price check below reads the chest, so it must stop here when there is none; what the
    // line above found is still returned.
    if (!chest) return problems.found;
    // The store entry has no price of its own. The chest must therefore cost at least 1 in one of
    // the two in-game currencies.
    const bool isInGame = chest->currencyType == eCurrencyType::SoftCurrency ||
                          chest->currencyType == eCurrencyType::HardCurrency;
    problems.Unless(isInGame && chest->cost > 0, "chest {0} has no price in coins or gems", chestDefId);
    return problems.found;
}

std::vector<std::string> IAPDailyShopItemDef::ErrorCheck() const {
    DefinitionProblems problems;
    // Free and priced items have opposite rules: without a currency the cost must be exactly 0,
    // with one it must be at least 1. So None with a cost of 5 is reported, and so is HardCurrency
    // with 0.
    problems.Unless(currencyType == eCurrencyType::None ? cost == 0 : cost >= 1,
                    "its price of {0} does not go with {1}", cost, currencyType);
    // The field starts at 0, so an item that leaves it unset is reported.
    problems.Unless(unownedModifier >= 1, "unownedModifier is below 1");
    // This relies on None being the first enumerator and COUNT the last; a new type has to go
    // between them.
    problems.Unless(itemType > eDailyStoreItemType::None && itemType < eDailyStoreItemType::COUNT,
                    "it has no type");
    // Only -1 stands for unlimited. The field's initial 0 is reported, as is -2.
    problems.Unless(stock == -1 || stock >= 1, "its stock is {0}", stock);
    problems.Unless(amount >= 1, "it gives nothing");
    // The same defId points to a different kind of definition depending on itemType, so the case
    // picks where to look it up. Types in the default branch, such as currencies, have their defId
    // ignored.
    switch (itemType) {
    case eDailyStoreItemType::HeroCard: problems.UnlessNoneOrEnabled<RuvududoDef>(defId, "defId"); break;
    case eDailyStoreItemType::TroopCard: problems.UnlessNoneOrEnabled<TeamFighterDef>(defId, "defId"); break;
    case eDailyStoreItemType::ArenaChest: problems.UnlessNoneOrEnabled<ChestDef>(defId, "defId"); break;
    case eDailyStoreItemType::SpellCard: problems.UnlessNoneOrEnabled<SpellDef>(defId, "defId"); break;
    case eDailyStoreItemType::WildCardOfRarity:
        // Compares by the order of eRarityType, with both ends allowed, so reordering that enum
        // changes what passes.
        problems.Unless(rarity >= eRarityType::Rare && rarity <= eRarityType::Heroic,
                        "wildcards are never {0}", rarity);
        break;
    default: break;
    }
    return problems.found;
}

static bool IsDateOfType(std::string_view date, eDailyStoreItemDateType type) {
    switch (type) {
    case eDailyStoreItemDateType::DayOfWeek: return Contains(WEEKDAYS, date);
    case eDailyStoreItemDateType::SpecificDate: return IsDay(date);
    // None matches no date, so a set that keeps its initial dateType is always reported.
    default: return false;
    }
}

std::vector<std::string> IAPDailyShopItemSet::ErrorCheck() const {
    if (!IsDateOfType(date, dateType)) return {Formatted("\"{0}\" is no {1}", date, dateType)};
    return {};
}

std::vector<Ptr<RewardInst>> VipBundleDef::Rewards() const {
    std::vector<Ptr<RewardInst>> rewards;
    // Empty slots are left out and the order is kept, so an index in the result need not be the
    // slot's number: with slots 1 and 3 filled, the third reward is at index 1. The objects are
    // made anew on each call, so changing them leaves the bundle as it was.
    for (const RewardInst& reward : {RewardInst{reward1Type, reward1DefId, reward1Amount, reward1Tier},
                                     RewardInst{reward2Type, reward2DefId, reward2Amount, reward2Tier},
                                     RewardInst{reward3Type, reward3DefId, reward3Amount, reward3Tier}})
        if (reward.rewardType != eRewardType::None) rewards.push_back(Ptr<RewardInst>::Make(reward));
    return rewards;
}

bool VipBundleDef::CanCollect(const PlayerVIPData& vip) const {
    // Reaching the milestone exactly is enough: 500 shards collect a bundle of 500. The last
    // condition keeps a bundle from being collected twice.
    return enabled && vip.shards >= milestone && !Contains(vip.collectedIds, id);
}

std::vector<std::string> VipBundleDef::ErrorCheck() const {
    DefinitionProblems problems;
    // Only the first slot is compulsory. The loop below never meets an empty slot, since Rewards
    // drops those.
    problems.Unless(reward1Type != eRewardType::None, "it has no main reward");
    for (const auto& reward : Rewards()) problems.Add(RewardCheck(*reward));
    return problems.found;
}
