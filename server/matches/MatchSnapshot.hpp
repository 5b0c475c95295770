#pragma once

class Match;
class MatchUpdate;

// Fills the snapshot with the match after its last step, all but its number. To introduce is to describe the units as
// new: a game that has just come does not know them.
void Describe(const Match& match, bool introduce, MatchUpdate& update);
