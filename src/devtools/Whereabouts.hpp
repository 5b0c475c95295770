#pragma once
#include "engine/core/Math.hpp"
#include <string>
#include <vector>

class Transform;

// What a player sees of where they are, for the script commands that play by themselves.
struct Whereabouts {
    // In units of the interface: the middles of all that a touch would reach, or of what lies below that transform.
    static std::vector<Vec2> PlacesToTouch(const Transform* below = nullptr);
    static bool IsAskedToQuit();
    static bool IsInFight();
    static std::string WinningChange();   // of the match that runs, in the words of the server's controls

    // Empty when the player is on Home, nothing moves or waits, and Play would take a tap.
    static std::string WhatKeepsFromHome();
};
