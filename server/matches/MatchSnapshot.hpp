#pragma once

class Match;
class MatchUpdate;

// Fills the snapshot with the match after its last step as that team sees it, all but its number. To introduce is to
// describe the units as new: a game that has just come does not know them.
void Describe(const Match& match, int viewer, bool introduce, MatchUpdate& update);
