/*
 * Keeps a player's list of scheduled offers in step with the clock. An update drops old entries,
 * lowers the announcement flags and then begins whatever has become due. Timed offers share one
 * calendar window for everybody, while event offers start when a player is found to meet their
 * conditions. Both kinds go through the same condition check and become the same sort of record,
 * which the purchase code later looks up and counts down.
 */
#include "server/accounts/Offers.hpp"
#include "account/records/RecordLists.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Json.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/PassingTime.hpp"

constexpr int64_t KEPT = 7 * DAY;   // after its end, for receipts that come late

// A statistic or card that the player has no entry for counts as 0.
static int64_t ValueOf(const Account& account, const IAPOfferVisibilityDef& condition, int64_t nowUnix) {
    using enum eIAPOfferVisibilityStatType;
    const PlayerClientData& player = account.player;
    switch (condition.visibleStat) {
    case PlayerStat: {
        const auto stat = Find(player.stats, &::PlayerStat::stat, condition.playerStat);
        return stat ? stat->value : 0;
    }
    case TotalSpend: return account.store.dollarsSpent;
    case MaxSinglePurchase: return account.store.largestPurchase;
    // Whole days only: 36 hours after the first visit this is 1.
    case AccountAgeDays: return (nowUnix - account.store.firstSeenUnix) / DAY;
    case GoldBalance: return player.softCurrency;
    case ShardBalance: return player.hardCurrency;
    case CardUsage: {
        const auto card = Find(player.cards, &CardInst::cardDefId, condition.cardDefId);
        return card ? card->timesUsed : 0;
    }
    default: return 0;
    }
}

static bool Meets(const Account& account, const std::vector<IAPOfferVisibilityDef>& conditions,
                  int64_t nowUnix) {
    // With no conditions at all this is true, so such an offer is open to everyone.
    return std::ranges::all_of(conditions, [&](const IAPOfferVisibilityDef& condition) {
        // Owning is a yes or no question, so it is answered before any value is compared and
        // compareValue plays no part in it.
        const bool owns = Find(account.player.cards, &CardInst::cardDefId, condition.cardDefId) != nullptr;
        if (condition.visibleStat == eIAPOfferVisibilityStatType::OwnsCard) return owns;
        if (condition.visibleStat == eIAPOfferVisibilityStatType::DoesntOwnCard) return !owns;
        const int64_t value = ValueOf(account, condition, nowUnix);
        // Both comparisons include the limit itself, and any operator but this one is taken as "at
        // most".
        return condition.compareOperator == eIAPCompareOperator::GreaterThanOrEqualTo
                   ? value >= condition.compareValue
                   : value <= condition.compareValue;
    });
}

// Fixes the packages and their remaining stock at the moment the offer begins. Later spending does
// not move a running offer to another tier.
static std::string PackagesFor(const Account& account, const IAPHeroOfferDef& hero) {
    PlayerHeroOfferData data;
    const auto& tiers = hero.packageSpendTiers;
    // The last tier reached wins, so the list has to ascend: with minimums 0, 10 and 50, a player
    // who has spent 20 gets index 1.
    for (size_t i = 0; i < tiers.size(); ++i)
        if (float(account.store.dollarsSpent) >= tiers[i].minPurchaseAmount) data.packageTier = int(i);
    for (const int id : GetValueClampedAt(tiers, data.packageTier).packageIds)
        data.packageData.push_back(Ptr<PlayerHeroPackageData>::Make(PlayerHeroPackageData{
            id, KivDefinition::LookupDefinition<IAPHeroPackageDef>(id)->purchaseLimit}));
    return Json::Write(data);
}

template <class Schedule> static void Begin(Account& account, eScheduledOfferType type,
                                            const Schedule& schedule, int offerDefId, int64_t startUnix) {
    const auto def = KivDefinition::LookupDefinition<IAPOfferDef>(offerDefId);
    // An event offer raises exactly one of the two announcement flags below, a timed offer
    // neither.
    const bool isHero = def->offerType == eIAPOfferType::Hero, isEvent = type == eScheduledOfferType::Event;
    account.player.scheduledOfferData.push_back(Ptr<PlayerScheduledOfferData>::Make(PlayerScheduledOfferData{
        .scheduleType = type,
        .scheduleId = schedule.id,
        .offerDefId = offerDefId,
        .purchaseLimited = schedule.purchaseLimit > 0,
        .purchasesLeft = schedule.purchaseLimit,
        .startTimeUnix = startUnix,
        .endTimeUnix = startUnix + schedule.durationMinutes * 60,
        .data = isHero ? PackagesFor(account,
                                     *KivDefinition::LookupDefinition<IAPHeroOfferDef>(def->offerTypeDefId))
                       : "",
        .showHeroEventOffer = isEvent && isHero,
        .showValueEventOffer = isEvent && !isHero}));
}

// Type and id are needed together, as timed and event offers come from separate lists of
// definitions.
Ptr<PlayerScheduledOfferData> FindOffer(const PlayerClientData& player, eScheduledOfferType type,
                                        int scheduleId) {
    for (const auto& offer : player.scheduledOfferData)
        if (offer->scheduleType == type && offer->scheduleId == scheduleId) return offer;
    return nullptr;
}

void UpdateOffers(Account& account, int64_t nowUnix) {
    auto& offers = account.player.scheduledOfferData;
    StoreLedger& ledger = account.store;
    // Must come before any condition is checked, or the account's age would be counted from 1970.
    if (ledger.firstSeenUnix == 0) ledger.firstSeenUnix = nowUnix;
    std::erase_if(offers, [&](const auto& offer) { return offer->endTimeUnix + KEPT < nowUnix; });
    if (!account.isLoginUnheard)   // each is announced once
        for (const auto& offer : offers) offer->showHeroEventOffer = offer->showValueEventOffer = false;
    // Nothing new begins before the first tier, but the clean-up above has been done by then.
    if (account.player.highestTier == 0) return;

    for (const auto& timed : KivDefinition::GetDefs<IAPScheduledOfferDef>()) {
        const int64_t start = ReadDate(timed->startTime).UnixSeconds();
        // The start belongs to the window, the end does not: 60 minutes from second 1000 last
        // through second 4599.
        const bool runs = timed->enabled && start <= nowUnix && nowUnix < start + timed->durationMinutes * 60;
        if (!runs || FindOffer(account.player, eScheduledOfferType::Time, timed->id)) continue;
        // The order of the list is the order of preference. If no offer fits, nothing is recorded
        // and the next update tries again.
        const auto first = std::ranges::find_if(timed->possibleOffers, [&](const auto& offer) {
            return Meets(account, offer.visibleConditions, nowUnix);
        });
        // Begins at the calendar start and not now, so who comes late gets only the time that is
        // left.
        if (first != timed->possibleOffers.end())
            Begin(account, eScheduledOfferType::Time, *timed, first->offerDefId, start);
    }
    for (const auto& event : KivDefinition::GetDefs<IAPEventOfferDef>()) {
        if (!event->enabled || Contains(ledger.eventOffers, event->id) ||
            !Meets(account, event->visibleConditions, nowUnix))
            continue;
        // This note outlasts the offer's own record, which is dropped a week after its end;
        // without it the event would begin again.
        ledger.eventOffers.push_back(event->id);
        Begin(account, eScheduledOfferType::Event, *event, event->offerDefId, nowUnix);
    }
}
