#pragma once
#include "account/records/SeasonRecords.hpp"
#include "content/KivDefinition.hpp"

enum class eSeasonChallengeType {
    None,
    PlayMatch,
    Wins,
    WinsWithManaLess,
    WinsWithManaMore,
    WinsWithHero,
    WinStreak,
    StellarVictories,
    PlayManaLess,
    PlayManaMore,
    PlayCardsInGame,
    PlayCardFaction,
    PlayCard,
    PlayCardRarity,
    HeroDamage,
    EngineKOs,
    TroopKOs,
    EngineDamage,
    CollectCrowns,
    UseAbilities,
    UseSpecificAbility,
    UseUltimateAbility,
    KOWithUltimateAbility,
    OpenChests,
    CollectCards,
    UpgradeCards,
    SpendGold,
    CollectCardRarity,
    PlayCardsOfType,
    CollectGold,
    CollectShards,
    PlayCardsFromArena,
    WinOvertimeMatches,
    WinWithinTime,
    WinWithHeartsLeft,
    PlayFriendlyMatches,
    EarnTrophies,
    CollectFreeGifts,
    PlayOnDifferentDays,
    GainSeasonLevels,
    CompleteQuests,
    WinsWithoutUsingAbilities,
    COUNT
};

// A small goal that gives season points.
class SeasonChallengeDef : public KivDefinition {
public:
    eSeasonChallengeType type = eSeasonChallengeType::None;
    std::string nameToken;
    std::string descToken;
    int spReward = 0;
    int difficulty = 0;   // easier ones are listed first
    int value1 = 0;       // how often
    int value2 = 0;       // with what, depending on the type: an amount, a card, a rarity ...

    std::string Name() const;
    std::string Desc() const;

    std::vector<std::string> ErrorCheck() const override;
};

// A place for a challenge in a season: it opens on a day or in a week, counted from 1.
struct SeasonChallengeSchemaDef {
    int id = 0;
    bool enabled = false;
    int seasonId = 0;
    eSeasonChallengeSchemaType type = eSeasonChallengeSchemaType::None;
    int typeOrder = 0;
    int challengeDefId = 0;
};
