#pragma once

struct EqualMatch;

// Ways to play that take no skill look for their best decks against the computer at full strength: after each round the
// worse half gives way to copies of the better half, with one change each. Prints how often the best ones
// win so many further matches.
void PrintEasyWays(const EqualMatch& equals, int rounds, int matches, int seed);
