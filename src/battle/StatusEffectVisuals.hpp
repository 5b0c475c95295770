#pragma once
#include "battle/KSpawner.hpp"
#include "net/match/MatchUpdate.hpp"

class StatusEffectDef;

// What a unit's status effects look like: particles at its bones, things around it, and its colour, which pulses through
// theirs in turn.
class StatusEffectVisuals {
public:
    void Show(const Ref<ISpawnOwner>& unit, const std::vector<MatchUpdate::StatusEffectInst>& effects);
    void Clear(const Ref<ISpawnOwner>& unit);
    Color Tick(float dt, Color usual);   // the unit's colour in this frame

    float timeLeft = 0;   // of the effect whose end players wait for, 0 to 1
    bool Has(int defId) const;

private:
    void Remove(const Ref<ISpawnOwner>& unit, const StatusEffectDef& def) const;

    std::vector<Ptr<StatusEffectDef>> shown;
    std::vector<Ptr<StatusEffectDef>> colors;   // in turn: the first one's is seen, until it has faded
    float pulse = 0;                            // radians
};
