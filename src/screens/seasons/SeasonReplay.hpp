#pragma once
#include "account/records/SeasonServiceRecords.hpp"

// The record's fields for a bar that fills from level to level. The two tracks of the levels share one.
struct SeasonBar {
    int PlayerSeasonInst::*level, PlayerSeasonInst::*points;
};
SeasonBar BarOf(eSeasonTrack track);

// What the season's page has yet to play: a bar fills up to so many points. A full one reaches the next level.
struct SeasonStep {
    eSeasonTrack track{};
    int level = 0;    // when it ends
    int points = 0;   // that it counts up to
    bool isFull = false;

    bool operator==(const SeasonStep&) const = default;
};
std::vector<SeasonStep> StepsBetween(const PlayerSeasonInst& shown, const PlayerSeasonInst& now);
