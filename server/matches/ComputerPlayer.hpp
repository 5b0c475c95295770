#pragma once
#include "engine/core/Math.hpp"
#include <optional>

class Match;
struct AbilitySlot;
struct CardSlot;
struct MatchUnit;

// Plays one side of a match through the same operations as a player: the dearest card that it has a use for, the hero
// beside its troops, and back home when the castle is in danger.
class ComputerPlayer {
public:
    explicit ComputerPlayer(int team) : team(team) {}

    void Play(Match& match);   // once a step

private:
    void PlayCard(Match& match);
    void LeadHero(Match& match);
    void UseAbilities(Match& match);
    std::optional<Vec2> PlaceFor(Match& match, const CardSlot& slot) const;   // none: not now

    int team;
    float untilNextThought = 0;   // seconds
    bool isResting = false;       // the hero waits at home until it is well again
};
