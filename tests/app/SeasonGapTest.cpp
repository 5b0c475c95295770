/*
 * Ends the running season by hand, eight days before the next, and checks what the hub and the
 * Events page then show. Each change is followed by seconds of play before the labels are read.
 */
#include "account/records/SeasonRecords.hpp"
#include "definitions/SeasonDef.hpp"
#include "devtools/SceneSearch.hpp"
#include "engine/ui/Label.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tests/app/StartedGame.hpp"
#include <doctest/doctest.h>

// The same moment that StartedGame gives its clock, there in milliseconds.
constexpr int64_t NEW_YEAR = 1767225600;   // of 2026; the next season begins on the ninth

static std::string Shown(const char* label) {
    const auto found = SceneSearch::FindVisible(label);
    return found ? found->GetComponent<Label>()->GetText() : "";
}

// The calendar has no such gap, so no script can play it.
TEST_CASE("a season that ends before the next one begins leaves a countdown, a way back and no badge") {
    StartedGame game;
    game.local.MoveClockTo(DateTime::FromUnixSeconds(NEW_YEAR));
    REQUIRE(game.Start());
    game.Stop();
    game.local.Dev(R"(account 1 {"tier": 2, "highestTier": 2, "trophies": 400, "seenFlags": -1})");
    REQUIRE(game.Load());
    for (int i = 0; i < 15; ++i) {   // the season announces itself, and the day's challenges
        game.Run(1);
        if (KivUI::IsShowingPopup()) KivUI::GetTopElement()->Close();
    }
    REQUIRE(ScreenMain::instance->NOT_IN_TRANSITION());
    const Ptr<SeasonDef> season = RunningSeason();
    REQUIRE(season);
    // A finished challenge puts the badge on the hub first; otherwise its absence after the end
    // would prove nothing.
    const auto challenge = LiveSeason().challenges.at(0);
    challenge->progress = challenge->goal;
    ScreenMain::instance->RefreshNotifFlags();
    game.Run(2);
    REQUIRE(SceneSearch::FindVisible("eventNotif"));

    // Only the record in memory changes, so the game must notice the end by comparing times.
    season->endDateTime = KivApiServer::CurrentDateTime();
    game.Run(2);
    CHECK(Shown("NewSeasonInTime") == "8 days");
    CHECK_FALSE(SceneSearch::FindVisible("eventNotif"));

    ScreenMain::instance->CenterTo(eMainSelectionType::Events);
    game.Run(2);
    CHECK(Shown("ComingSoonTimerLabel") == "Next season in 8 days");
    CHECK(SceneSearch::FindVisible("backButton"));
}
