/*
 * Checks the definitions behind the store's offers. Event and scheduled offers say when something
 * is offered and to whom, and refer by id to an IAPOfferDef, which holds the presentation and
 * refers in turn to a hero offer or a value bundle. A hero offer leads on to packages, and
 * packages and bundles hold the product and its rewards. An ErrorCheck looks only one step along
 * this chain, so a fault further down is reported by the definition that has it. Two static
 * helpers hold the rules that several of these checks share.
 */
#include "definitions/StoreOfferDefs.hpp"
#include "account/records/RewardRecords.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/RewardCheck.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eIAPOfferType, Hero, Value)
KV_ENUM(eIAPOfferVisibilityStatType, None, PlayerStat, TotalSpend, MaxSinglePurchase, CardUsage,
        AccountAgeDays, OwnsCard, DoesntOwnCard, GoldBalance, ShardBalance, COUNT)
KV_ENUM(eIAPCompareOperator, GreaterThanOrEqualTo, LessThanOrEqualTo)
KV_RECORD(IAPOfferDef, KivDefinition, offerType, offerTypeDefId, bgName, infoBoxIcon, titleToken)
KV_RECORD(IAPPackageSpendTier, void, packageIds, minPurchaseAmount)
KV_RECORD(IAPHeroOfferDef, KivDefinition, heroCardId, packageSpendTiers)
KV_RECORD(IAPHeroPackageDef, KivDefinition, identifier, logUSDAmount, savingPercent, purchaseLimit, rewards)
KV_RECORD(IAPValueBundleDef, KivDefinition, identifier, description_token, logUSDAmount, savingPercent,
          savingsToken, suppressNames, rewards)
KV_RECORD(IAPOfferVisibilityDef, void, visibleStat, playerStat, compareValue, cardDefId, compareOperator)
KV_RECORD(IAPEventOfferDef, KivDefinition, offerDefId, durationMinutes, purchaseLimit, visibleConditions)
KV_RECORD(IAPPossibleOfferDef, void, offerDefId, visibleConditions)
KV_RECORD(IAPScheduledOfferDef, KivDefinition, durationMinutes, purchaseLimit, startTime, possibleOffers)

std::vector<std::string> IAPOfferDef::ErrorCheck() const {
    DefinitionProblems problems;
    // offerTypeDefId has no meaning without offerType, which decides among which definitions the
    // id is looked up. A third offer type would need its own branch, since everything but Hero is
    // taken for a value bundle.
    if (offerType == eIAPOfferType::Hero)
        problems.UnlessEnabled<IAPHeroOfferDef>(offerTypeDefId, "offerTypeDefId");
    else
        problems.UnlessEnabled<IAPValueBundleDef>(offerTypeDefId, "offerTypeDefId");
    problems.Unless(!bgName.empty() && !infoBoxIcon.empty() && !titleToken.empty(),
                    "it lacks a picture or its title");
    return problems.found;
}

std::vector<std::string> IAPHeroOfferDef::ErrorCheck() const {
    DefinitionProblems problems;
    // Being a card is not enough here: the list restricts the id to hero cards.
    problems.UnlessCard(heroCardId, "heroCardId", {eCardType::Hero});
    for (const auto& tier : packageSpendTiers)
        for (const int package : tier.packageIds)
            problems.UnlessEnabled<IAPHeroPackageDef>(package, "packageIds");
    return problems.found;
}

// What packages and bundles have in common. It returns the collector and not the bare texts, so
// that the callers can add their own findings to it.
static DefinitionProblems CheckProduct(const std::string& identifier,
                                       const std::vector<Ptr<RewardInst>>& rewards) {
    DefinitionProblems problems;
    problems.Unless(!identifier.empty(), "it names no product");
    problems.Unless(!rewards.empty(), "it gives nothing");
    for (const auto& reward : rewards) problems.Add(RewardCheck(*reward));
    return problems;
}

std::vector<std::string> IAPHeroPackageDef::ErrorCheck() const {
    DefinitionProblems problems = CheckProduct(identifier, rewards);
    int chests = 0;
    for (const auto& reward : rewards)
        if (reward->rewardType == eRewardType::Chest) chests += reward->amount;
    // Amounts are added up over all rewards, so two chest rewards of 1 each are reported just like
    // a single one of 2. Other rewards do not count, and no chest at all is fine.
    problems.Unless(chests <= 1, "it gives {0} chests, and only one can be opened", chests);
    return problems.found;
}

std::vector<std::string> IAPValueBundleDef::ErrorCheck() const {
    DefinitionProblems problems = CheckProduct(identifier, rewards);
    problems.Unless(!description_token.empty() && !logUSDAmount.empty(), "it lacks its description or price");
    return problems.found;
}

// Adds to the caller's problems, so findings about conditions stand beside those about the offer
// itself. An empty list of conditions adds nothing.
static void CheckConditions(DefinitionProblems& problems,
                            const std::vector<IAPOfferVisibilityDef>& conditions) {
    for (const auto& condition : conditions) {
        switch (condition.visibleStat) {
        case eIAPOfferVisibilityStatType::None:
        case eIAPOfferVisibilityStatType::COUNT:
            // The condition is a constant false, so this reports without a test. COUNT only marks
            // the end of the enum and is as useless in a condition as None.
            problems.Unless(false, "a condition compares nothing");
            break;
        case eIAPOfferVisibilityStatType::PlayerStat:
            // playerStat matters for this kind of condition alone; the others leave it unread
            // here.
            problems.Unless(condition.playerStat != ePlayerStatType::None, "a condition names no statistic");
            break;
        // These three concern one particular card, so cardDefId must lead to a definition. Its
        // initial -1 is of use only to the other kinds.
        case eIAPOfferVisibilityStatType::CardUsage:
        case eIAPOfferVisibilityStatType::OwnsCard:
        case eIAPOfferVisibilityStatType::DoesntOwnCard:
            problems.UnlessEnabled<CardDef>(condition.cardDefId, "cardDefId");
            break;
        // Spending, account age and balances refer to neither a statistic nor a card, so there is
        // no reference to check.
        default: break;
        }
    }
}

std::vector<std::string> IAPEventOfferDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.UnlessEnabled<IAPOfferDef>(offerDefId, "offerDefId");
    // The duration starts at 0, so an event offer that never sets it is reported.
    problems.Unless(durationMinutes >= 1, "it takes {0} minutes", durationMinutes);
    CheckConditions(problems, visibleConditions);
    return problems.found;
}

std::vector<std::string> IAPScheduledOfferDef::ErrorCheck() const {
    DefinitionProblems problems;
    problems.Unless(durationMinutes >= 1, "it takes {0} minutes", durationMinutes);
    // Only the form of the text is tested; a start in the past is not compared with the clock.
    problems.Unless(IsDate(startTime), "startTime is none like 2026-01-31 18:30:00");
    // Conditions belong to the single candidates and not to the schedule, so they are checked for
    // each one, next to the offer that it refers to.
    for (const auto& offer : possibleOffers) {
        problems.UnlessEnabled<IAPOfferDef>(offer.offerDefId, "possibleOffers");
        CheckConditions(problems, offer.visibleConditions);
    }
    return problems.found;
}
