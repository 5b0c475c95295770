/*
 * Fills what the store holds for one player: the daily shelves, the count of videos and the row of
 * free items. Restock runs all three, and each part decides by its own state whether anything is
 * due. Shelves and free items turn their definitions into rewards through RewardOf, which draws a
 * card where one is asked for. The draws are seeded from the player's id with the store's day or
 * the place in the row, and StoreDay gives shelves and videos the same end of day.
 */
#include "server/accounts/StoreStock.hpp"
#include "account/records/PlayerClientData.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/ArenaDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Random.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/Rewards.hpp"
#include <cstring>

constexpr int64_t HOUR = 60 * 60;   // seconds
constexpr size_t FREE_ITEMS_SHOWN = 3;
// Day 0, 1 January 1970, was a Thursday, so the day number modulo 7 is the index here: day 4 gives
// Monday.
constexpr std::array DAYS_FROM_1970{"Thursday", "Friday",  "Saturday", "Sunday",
                                    "Monday",   "Tuesday", "Wednesday"};

static bool IsOn(const std::string& date, int64_t day) {
    return ReadDate(date, 0).UnixSeconds() / DAY == day;
}

static bool IsOfType(const CardDef& card, eDailyStoreItemType type) {
    switch (type) {
    case eDailyStoreItemType::HeroCard: return card.cardType == eCardType::Hero;
    case eDailyStoreItemType::TroopCard: return card.cardType == eCardType::Troop;
    case eDailyStoreItemType::SpellCard: return card.cardType == eCardType::Spell;
    default: return card.cardType != eCardType::Hero;
    }
}

// One that the player could have found; in an arena without any, one of those to come. None when no card fits.
static std::optional<int> ChooseCard(const IAPDailyShopItemDef& item, const PlayerClientData& player,
                                     int64_t nowUnix, Random& luck) {
    std::vector<int> reached, ahead;
    for (const auto& card : KivDefinition::GetDefs<CardDef>()) {
        const auto arena = card->GetArenaUnlockDef();
        if (!card->IsEnabled() || !arena || !card->IsAvailable(DateTime::FromUnixSeconds(nowUnix)) ||
            !IsOfType(*card, item.itemType))
            continue;
        // An item with a `defId` asks for that one card, whatever its rarity and even if it is
        // kept out of the daily section. Otherwise the rarity must match and the card must be
        // allowed there.
        if (item.defId >= 0 ? card->typeDefId != item.defId
                            : card->rarity != item.rarity || !card->appearsInDailySection)
            continue;
        (!item.playerTierLimited || arena->tierNumber <= player.highestTier ? reached : ahead)
            .push_back(card->id);
    }
    // The list is chosen before the finished cards leave it. A player who has finished all the
    // reached cards thus gets none of those ahead, and RewardOf gives a wild card instead.
    std::vector<int>& cards = reached.empty() ? ahead : reached;
    LeaveOutFinished(player, cards);
    if (cards.empty()) return {};
    return cards[size_t(luck.Range(0, int(cards.size())))];
}

// There is always a reward: when no card fits, the switch is left and a wild card of the item's
// rarity takes its place, in the same amount.
static Ptr<RewardInst> RewardOf(const IAPDailyShopItemDef& item, const PlayerClientData& player,
                                int64_t nowUnix, Random& luck) {
    switch (item.itemType) {
    case eDailyStoreItemType::SoftCurrency: return MakeReward(eRewardType::SoftCurrency, -1, item.amount);
    case eDailyStoreItemType::HardCurrency: return MakeReward(eRewardType::HardCurrency, -1, item.amount);
    case eDailyStoreItemType::ArenaChest:
        return MakeReward(eRewardType::Chest, std::max(item.defId, 0), item.amount);
    case eDailyStoreItemType::WildCardOfRarity: break;
    default:
        if (const auto card = ChooseCard(item, player, nowUnix, luck))
            return MakeReward(eRewardType::Card, *card, item.amount);
    }
    return MakeReward(eRewardType::WildCardOfRarity, int(item.rarity), item.amount);
}

// A line-up for that very date comes before the one of its weekday.
static Ptr<IAPDailyShopItemSet> LineUpOf(int64_t day) {
    Ptr<IAPDailyShopItemSet> found;
    for (const auto& set : DefManager::shopDefsFile->itemSets) {
        if (!set->enabled) continue;
        if (set->dateType == eDailyStoreItemDateType::SpecificDate && IsOn(set->date, day)) return set;
        // The loop goes on after a weekday matches, as a later set may name the exact date. Of
        // several sets for one weekday the last is used.
        if (set->date == DAYS_FROM_1970[size_t(day % 7)]) found = set;
    }
    return found;
}

static std::vector<int> SkinsOf(int64_t day) {
    const ShopDefsFile& shop = *DefManager::shopDefsFile;
    for (const auto& pair : shop.overrideSkinsForSale)
        if (IsOn(pair.date, day)) return {pair.majorSkinId, pair.minorSkinId};
    if (shop.skinsForSale.empty()) return {};
    // The pairs take turns by day: with 4 pairs, day 20001 shows the one at index 1.
    const ShopSkinDef& pair = shop.skinsForSale[size_t(day) % shop.skinsForSale.size()];
    return {pair.majorSkinId, pair.minorSkinId};
}

// A day of the store, which may be longer or shorter than one of the calendar.
struct StoreDay {
    // Members are set in the order of their declaration, so `offset` and `length` must stay above
    // `number`, which is computed from them. With an offset of 8 hours and 1440 minutes, second
    // 100000 gives (100000 - 28800) / 86400 = 0, and that day ends at 115200. The length is at
    // least a minute, so the division is never by 0.
    explicit StoreDay(int64_t nowUnix) : number((nowUnix - offset) / length) {}

    int64_t offset = DefManager::shopDefsFile->dailyItemRefreshOffset * HOUR;
    int64_t length = std::max<int64_t>(DefManager::shopDefsFile->dailyItemsRefreshMinutes, 1) * 60;
    int64_t number;
    int64_t EndUnix() const { return (number + 1) * length + offset; }
};

static void FillShelves(PlayerClientData& player, int64_t nowUnix) {
    const StoreDay today(nowUnix);
    // Line-ups and skins go by days of 24 hours, moved by the offset, even when the store's own
    // day has another length.
    const int64_t day = (nowUnix - today.offset) / DAY;
    // One generator serves the whole line-up in turn, so another order of its items can change the
    // cards drawn.
    Random luck(uint32_t(today.number) * 7919 + player.id);
    auto store = Ptr<PlayerDailyStoreData>::Make();
    store->expiresAtUnixTimestamp = today.EndUnix();
    const auto lineUp = LineUpOf(day);
    for (const int id : lineUp ? lineUp->itemDefIds : std::vector<int>()) {
        const auto item = KivDefinition::LookupDefinition<IAPDailyShopItemDef>(id);
        // A missing definition leaves no gap: the items after it move up a slot, and purchases go
        // by slot.
        if (!item) continue;
        const auto reward = RewardOf(*item, player, nowUnix, luck);
        const bool isUnowned = reward->rewardType == eRewardType::Card &&
                               std::ranges::none_of(player.cards, [&](const auto& card) {
                                   return card->cardDefId == reward->defId;
                               });
        // The higher or lower price for a card not yet owned is fixed here, for the whole day. A
        // stock of -1 means unlimited; 0 becomes limited with 1 to sell, and 5 stays 5.
        store->items.push_back(Ptr<PlayerDailyStoreItem>::Make(
            PlayerDailyStoreItem{reward, item->currencyType,
                                 RoundToInt(float(item->cost) * (isUnowned ? item->unownedModifier : 1)),
                                 item->stock >= 0, std::max(item->stock, 1)}));
    }
    for (const int id : SkinsOf(day))
        store->skins.push_back(Ptr<PlayerSkinsForSale>::Make(PlayerSkinsForSale{id}));
    player.dailyStoreData = store;
}

void RenewVideos(PlayerClientData& player, int64_t nowUnix) {
    const ShopDefsFile& shop = *DefManager::shopDefsFile;
    AdData& ads = *player.currentAdData;
    // Done on each call, not just on a new day. The goal is kept from falling below the videos
    // watched: if a chest now needs 3 and 5 were seen, the goal is 5 and the chest can be
    // collected.
    if (const auto chest = GetValueClampedAt(shop.chestSequenceAds, ads.RACIndex))
        ads.RACAdGoal = std::max(chest->adsRequired, ads.RACAdWatches);
    // Progress towards the chest is left alone below, so it carries over from day to day.
    if (ads.nextDayDatetimeUNIX > nowUnix) return;
    ads.rewardIndex = 0;
    ads.rewardsLeft = shop.rewardedAdsConfig.dailyWatchCount;
    ads.chestRushesLeft = shop.rewardedAdsConfig.dailyWatchChestRushCount;
    ads.nextDayDatetimeUNIX = ads.nextDayChestRushUNIX = StoreDay(nowUnix).EndUnix();
}

void FillFreeItems(PlayerClientData& player, int64_t nowUnix) {
    const auto& defs = DefManager::shopDefsFile->freeItems;
    FreeItemData& row = *player.currentFreeItemData;
    while (!defs.empty() && row.rewards.size() < FREE_ITEMS_SHOWN) {
        // Places count on for ever while the definitions repeat: index 5 with 2 rewards in the row
        // is place 7, which with 4 definitions is the one at index 3.
        const size_t place = size_t(row.rewardIndex) + row.rewards.size();
        const auto item =
            KivDefinition::LookupDefinition<IAPDailyShopItemDef>(defs[place % defs.size()]->dailyShopItemId);
        // Must leave the loop: the row has not grown, so the next round would look up the same
        // place without end.
        if (!item) return;
        Random luck(uint32_t(place) * 7919 + player.id);
        row.rewards.push_back(RewardOf(*item, player, nowUnix, luck));
    }
}

void Restock(PlayerClientData& player, int64_t nowUnix) {
    if (player.dailyStoreData->expiresAtUnixTimestamp <= nowUnix) FillShelves(player, nowUnix);
    RenewVideos(player, nowUnix);
    FillFreeItems(player, nowUnix);
}
