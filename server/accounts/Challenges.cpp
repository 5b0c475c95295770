/*
 * Adds to the progress of a season's challenges when a player acts, receives a reward or ends a
 * match. The overloads differ just in how they work out a gain: each hands Advance a callback, and
 * Advance alone writes progress. A match goes through GainOfMatch, which falls back on CardCounts
 * for challenges about played cards. The match overload also reads account.lastMatch, so that has
 * to be filled in before the call.
 */
#include "server/accounts/Challenges.hpp"
#include "account/records/RecordLists.hpp"
#include "definitions/CardDef.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/MatchOutcome.hpp"

using enum eSeasonChallengeType;

// `gain` is asked for each open challenge. A loss takes it back to 0 at most.
template <class F> static void Advance(PlayerSeasonInst& season, F gain) {
    if (!season.valid) return;
    for (const auto& challenge : season.challenges) {
        const auto def = challenge->Def();
        // A challenge that has reached its goal is passed over, so a later loss cannot take it
        // back below the goal.
        if (!def || challenge->progress >= challenge->goal) continue;
        // The sum is made in 64 bits, so a large gain cannot overflow before it is clamped.
        // Progress 3 of 5 with a gain of 10 ends at 5.
        challenge->progress =
            int(std::clamp<int64_t>(int64_t(challenge->progress) + gain(*def), 0, challenge->goal));
    }
}

void CountForChallenges(PlayerSeasonInst& season, eSeasonChallengeType type, int amount) {
    Advance(season, [&](const SeasonChallengeDef& def) { return def.type == type ? amount : 0; });
}

void CountForChallenges(PlayerClientData& player, eSeasonChallengeType type, int amount) {
    CountForChallenges(*player.seasonInst, type, amount);
}

void CountForChallenges(PlayerClientData& player, const RewardInst& received) {
    const auto amountOf = [&](eRewardType type) { return received.rewardType == type ? received.amount : 0; };
    Advance(*player.seasonInst, [&](const SeasonChallengeDef& def) {
        switch (def.type) {
        case CollectGold: return amountOf(eRewardType::SoftCurrency);
        case CollectShards: return amountOf(eRewardType::HardCurrency);
        case OpenChests: return amountOf(eRewardType::Chest);
        case CollectCards: return amountOf(eRewardType::Card);
        // defId is looked up as a card whatever the reward is, but amountOf still gives 0 unless
        // the reward is a card.
        case CollectCardRarity: {
            const auto card = KivDefinition::LookupDefinition<CardDef>(received.defId);
            return card && int(card->rarity) == def.value2 ? amountOf(eRewardType::Card) : 0;
        }
        default: return 0;
        }
    });
}

static bool CardCounts(const SeasonChallengeDef& def, const CardDef& card) {
    switch (def.type) {
    case PlayCard: return true;
    case PlayManaLess: return card.manaCost <= def.value2;
    case PlayManaMore: return card.manaCost >= def.value2;
    case PlayCardFaction: return int(card.faction) == def.value2;
    case PlayCardRarity: return int(card.rarity) == def.value2;
    case PlayCardsOfType: return int(card.cardType) == def.value2;
    case PlayCardsFromArena: return card.arenaUnlockId == def.value2;
    default: return false;
    }
}

// Ids without a card definition, such as empty slots, count neither in the sum nor in the divisor:
// costs 3, 4 and 5 beside an empty slot average 4.
static float AverageMana(const PlayerClientData& player) {
    const auto team = Find(player.teams, &TeamInst::teamIndex, player.teamId);
    if (!team) return 0;
    float mana = 0, cards = 0;
    for (const int id : team->equippedCardsDefIds) {
        const auto card = KivDefinition::LookupDefinition<CardDef>(id);
        if (!card) continue;
        mana += float(card->manaCost);
        ++cards;
    }
    return cards > 0 ? mana / cards : 0;
}

static int GainOfMatch(const SeasonChallengeDef& def, const MatchOutcome& match, float deckMana) {
    const ChallengeTally& tally = match.tally;
    switch (def.type) {
    case PlayMatch: return 1;
    case Wins: return match.won;
    // A loss gives a negative gain, which Advance stops at 0: with value1 at 3, progress 2 becomes
    // 0 and not -1.
    case WinStreak: return match.won ? 1 : -def.value1;
    case StellarVictories: return match.IsStellar();
    case WinsWithManaLess: return match.won && deckMana <= float(def.value2);
    case WinsWithManaMore: return match.won && deckMana >= float(def.value2);
    case WinOvertimeMatches: return match.won && match.reachedOvertime;
    case WinWithinTime: return match.won && match.seconds <= float(def.value2);
    case WinsWithHero: return match.won && match.heroCardId == def.value2;
    case WinWithHeartsLeft: return match.won && match.livesLeft >= def.value2;
    case WinsWithoutUsingAbilities: return match.won && tally.usedAbilities.empty();
    case PlayCardsInGame: return int(tally.playedCards.size()) >= def.value2;
    case HeroDamage: return int(tally.heroDamage);
    case EngineDamage: return int(tally.castleDamage);
    case EngineKOs: return match.razedCastle;
    case TroopKOs: return tally.troopKnockOuts;
    case UseAbilities: return int(tally.usedAbilities.size());
    case UseSpecificAbility: return int(std::ranges::count(tally.usedAbilities, def.value2));
    case KOWithUltimateAbility: return tally.ultimateKnockOuts;
    case UseUltimateAbility: return tally.ultimates;
    // Kinds that are not about matches also end up here. CardCounts refuses them for each card, so
    // they gain 0, and the separate counts for crowns, gold and trophies do not add to them twice.
    default:
        return int(std::ranges::count_if(tally.playedCards, [&](int id) {
            const auto card = KivDefinition::LookupDefinition<CardDef>(id);
            return card && CardCounts(def, *card);
        }));
    }
}

void CountForChallenges(Account& account, const MatchOutcome& outcome, int trophies) {
    const float deckMana = AverageMana(account.player);
    Advance(*account.player.seasonInst,
            [&](const SeasonChallengeDef& def) { return GainOfMatch(def, outcome, deckMana); });
    CountForChallenges(account.player, CollectCrowns, account.lastMatch.crowns);
    CountForChallenges(account.player, CollectGold, int(account.lastMatch.softCurrency));
    // Trophies lost in a match count as 0, so EarnTrophies does not go down.
    CountForChallenges(account.player, EarnTrophies, std::max(trophies, 0));
}
