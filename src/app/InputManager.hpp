#pragma once
#include "engine/core/Math.hpp"

// What the player wants, whatever device says so.
enum class eInputAction : int {
    None = 0,
    SystemClick = 1,
    Card1 = 2,
    Card2 = 4,
    Card3 = 8,
    Ability1 = 16,
    Ability2 = 32,
    Ability3 = 64,
    SystemBack = 128,
    Emote1 = 256,
    Emote2 = 512,
    Emote3 = 1024,
    Emote4 = 2048,
    GameClick = 4096
};
constexpr eInputAction operator|(eInputAction a, eInputAction b) { return eInputAction(int(a) | int(b)); }

// Read once a frame, before anything else. A reader can consume an action, so that later ones don't see it.
class InputManager {
public:
    void PollInput();

    bool HasDownAction(eInputAction action) const { return Has(down, action); }
    bool HasUpAction(eInputAction action) const { return Has(up, action); }
    bool HasHeldAction(eInputAction action) const { return Has(held, action); }
    bool SystemClicked() const { return HasDownAction(eInputAction::SystemClick); }
    bool SystemBack() const { return HasDownAction(eInputAction::SystemBack); }
    bool GameClicked() const { return HasDownAction(eInputAction::GameClick); }
    void ConsumeAction(eInputAction action);

private:
    static bool Has(int actions, eInputAction action) { return (actions & int(action)) == int(action); }
    int down = 0, up = 0, held = 0;
};
