#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Ptr.hpp"
#include <optional>

class Match;
struct AIEaseCapabilities;
struct AbilitySlot;
struct CardSlot;
struct MatchUnit;

// Plays one side of a match through the same operations as a player, and takes as long to decide. It saves mana for a
// strong card unless somebody is in its half, keeps the hero behind its troops, and brings him home when he is weak.
class ComputerPlayer {
public:
    ComputerPlayer(int team, const Ptr<AIEaseCapabilities>& ease) : team(team), ease(ease) {}

    void Play(Match& match);   // once a step

private:
    void PlayCard(Match& match);
    void LeadHero(Match& match);
    void UseAbilities(Match& match);
    void Speak(Match& match);
    std::optional<Vec2> PlaceFor(Match& match, const CardSlot& slot) const;   // none: not now
    bool IsWorthIt(Match& match, const MatchUnit& hero, const AbilitySlot& slot) const;
    bool HasToDare(Match& match, const MatchUnit& enemyCastle) const;
    int StrengthAt(const Match& match, Vec2 place) const;
    const MatchUnit* Foremost(const Match& match) const;            // of its troops
    const MatchUnit* Intruder(Match& match, float mostGap) const;   // the nearest to its castle

    int team;
    Ptr<AIEaseCapabilities> ease;                    // none: it plays as well as it can
    float untilNextThought = 0, untilNextCard = 0;   // seconds
    bool isResting = false;                          // the hero waits at home until he is well again
    bool hasGreeted = false;
    int ownFalls = 0, knockOuts = 0;   // that it has seen
};
