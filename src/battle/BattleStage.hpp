#pragma once

enum class eScreenShake;

// What the things that are seen in a battle have to know about it. Whoever runs a battle fills it in at the start and
// resets it at the end; the same things also stand in menus, where there is none.
struct BattleStage {
    bool isRunning = false;
    bool visuallyFlip = false;     // seen from the other side of the field
    bool preferLeftSide = false;   // the player's own side is on the left of the screen
    int myTeamId = 0;

    static BattleStage current;

    static inline void (*shakeScreen)(eScreenShake shake) = nullptr;
};
inline BattleStage BattleStage::current;
