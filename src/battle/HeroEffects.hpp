#pragma once
#include "battle/KSpawner.hpp"

class UnitAvatar;

// What heroes have around them and troops don't: a beam of light, a ring on the ground that shows when the last ability
// is ready, and dust at their feet. They end with their hero.
class HeroEffects {
public:
    void Begin(UnitAvatar& hero);   // once, with the flash in which it appears
    void EnableUltEffects(UnitAvatar& hero, bool ready);
    void SpawnWalkDust(UnitAvatar& hero, bool walks);

private:
    void ShowLight(const UnitAvatar& hero);

    KSpawner::Item lightBeam, indicator, walkDust;
    bool hasBegun = false, ultIsReady = false;
};
