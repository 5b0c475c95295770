#pragma once

struct EqualMatch;

// How often a side wins that uses one of its hero's abilities whenever it hits, against a computer that has the same
// hero, castle and deck. Much more than half says that the computer uses it badly; little, that it harms who has it.
float ShareWithHabit(const EqualMatch& equals, int heroCardDefId, int slot, int matches, int seed);
