#pragma once
#include "server/matches/MatchSetup.hpp"

// Between two computers at full strength, with cards of equal levels.
struct EqualMatch {
    int tier = 3, level = 3;

    MatchSetup Deal(uint32_t seed) const;   // throws when there is no such arena
};
