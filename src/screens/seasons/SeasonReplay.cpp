/*
 * Works out the steps a season's bars must play to get from the state on show to the current one.
 * StepsBetween takes the tracks in turn, and BarOf tells it which fields of the record belong to
 * each. Neither record is changed.
 */
#include "screens/seasons/SeasonReplay.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"

using enum eSeasonTrack;

// Member pointers let the same code read a bar from either record.
SeasonBar BarOf(eSeasonTrack track) {
    using Season = PlayerSeasonInst;
    if (track == OverdriveBasic) return {&Season::overdriveBasicLevel, &Season::overdriveBasicSP};
    if (track == OverdrivePremium) return {&Season::overdrivePremLevel, &Season::overdrivePremSP};
    return {&Season::level, &Season::sp};
}

static int PointsToLeave(int level, eSeasonTrack track, const SeasonDef& season) {
    if (track == OverdriveBasic) return season.overdriveBasicSpRequired;
    // Clamped, so a level past the end of the list asks for as much as its last entry.
    if (track == OverdrivePremium) return ClampedElement(season.premiumRewards, level).spRequired;
    return DefManager::seasonsDataFile->GetLevelDef(level + 1)->spRequired;
}

std::vector<SeasonStep> StepsBetween(const PlayerSeasonInst& shown, const PlayerSeasonInst& now) {
    std::vector<SeasonStep> steps;
    for (const eSeasonTrack track : {Basic, OverdriveBasic, OverdrivePremium}) {
        const SeasonBar bar = BarOf(track);
        int level = shown.*bar.level, points = shown.*bar.points;
        // From level 3 to level 5 with 20 points, this adds a full step to 4 and one to 5, and the
        // line below a last step up to 20.
        for (; level < now.*bar.level; points = 0) {
            const int full = PointsToLeave(level, track, *now.Def());
            steps.push_back({track, ++level, full, true});
        }
        if (points != now.*bar.points) steps.push_back({track, level, now.*bar.points});
    }
    return steps;
}
