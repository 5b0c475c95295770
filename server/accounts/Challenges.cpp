#include "server/accounts/Challenges.hpp"
#include "definitions/CardDef.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/MatchOutcome.hpp"

using enum eSeasonChallengeType;

// `gain` is asked for each open challenge.
template <class F> static void Advance(PlayerClientData& player, F gain) {
    if (!player.seasonInst->valid) return;
    for (const auto& challenge : player.seasonInst->challenges) {
        const auto def = challenge->Def();
        if (!def || challenge->progress >= challenge->goal) continue;
        challenge->progress = std::clamp(challenge->progress + gain(*def), 0, challenge->goal);
    }
}

void CountForChallenges(PlayerClientData& player, eSeasonChallengeType type, int amount) {
    Advance(player, [&](const SeasonChallengeDef& def) { return def.type == type ? amount : 0; });
}

void CountForChallenges(PlayerClientData& player, const RewardInst& received) {
    const auto amountOf = [&](eRewardType type) { return received.rewardType == type ? received.amount : 0; };
    Advance(player, [&](const SeasonChallengeDef& def) {
        switch (def.type) {
        case CollectGold: return amountOf(eRewardType::SoftCurrency);
        case CollectShards: return amountOf(eRewardType::HardCurrency);
        case OpenChests: return amountOf(eRewardType::Chest);
        case CollectCards: return amountOf(eRewardType::Card);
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

static int GainOfMatch(const SeasonChallengeDef& def, const MatchOutcome& match) {
    const MatchTally& tally = match.tally;
    switch (def.type) {
    case PlayMatch: return 1;
    case Wins: return match.won;
    case WinsWithHero: return match.won && match.heroCardId == def.value2;
    case WinWithHeartsLeft: return match.won && match.livesLeft >= def.value2;
    case WinsWithoutUsingAbilities: return match.won && tally.abilities == 0;
    case PlayCardsInGame: return int(tally.playedCards.size()) >= def.value2;
    case HeroDamage: return int(tally.heroDamage);
    case EngineDamage: return int(tally.castleDamage);
    case EngineKOs: return match.razedCastle;
    case TroopKOs: return tally.troopKnockOuts;
    case UseAbilities: return tally.abilities;
    case UseUltimateAbility: return tally.ultimates;
    default:
        return int(std::ranges::count_if(tally.playedCards, [&](int id) {
            const auto card = KivDefinition::LookupDefinition<CardDef>(id);
            return card && CardCounts(def, *card);
        }));
    }
}

void CountForChallenges(Account& account, const MatchOutcome& outcome, int trophies) {
    Advance(account.player, [&](const SeasonChallengeDef& def) { return GainOfMatch(def, outcome); });
    CountForChallenges(account.player, CollectCrowns, account.lastMatch.crowns);
    CountForChallenges(account.player, CollectGold, int(account.lastMatch.softCurrency));
    CountForChallenges(account.player, EarnTrophies, std::max(trophies, 0));
}
