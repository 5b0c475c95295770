#pragma once
#include "definitions/UnitEnums.hpp"

// Numbers of the match protocol: add at the end.

enum class eGameState {
    NotInitialized,
    LoadingMatch,
    IntroAnimation,
    TutorialTips,
    ReadyFight,
    Match,
    Overtime,
    PostMatch,
    Ended
};
enum class eGameMode { Regular, TestDeck, DirectChallenge };
enum class ePlayerType { Unknown, Player, SimClient, AI };
enum class eDamageSourceType { NONE, Ruvududo, TeamFighter, Engine, Spell, COUNT };

// Who or what hurt a unit.
struct DamageData {
    eDamageSourceType sourceType = eDamageSourceType::NONE;
    int sourceTypeDefId = -1;
    int sourceId = -1;   // its unit

    void Reset() { *this = {}; }
    bool operator==(const DamageData&) const = default;
};
