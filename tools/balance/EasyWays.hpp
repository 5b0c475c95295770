#pragma once

struct EqualMatch;

// Ways to play that take no skill look for their best decks against the computer at full strength: so many rounds long,
// each with one change to every second deck. Prints how often the best ones win so many further matches.
void PrintEasyWays(const EqualMatch& equals, int rounds, int matches, int seed);
