#include "account/records/SeasonRecords.hpp"
#include "definitions/SeasonDef.hpp"
#include "devtools/SceneSearch.hpp"
#include "engine/ui/Label.hpp"
#include "screens/seasons/SeasonTools.hpp"
#include "tests/app/StartedGame.hpp"
#include <ctime>
#include <doctest/doctest.h>

constexpr int64_t NEW_YEAR = 1767225600;   // of 2026; the next season begins on the ninth

static std::string Shown(const char* label) {
    const auto found = SceneSearch::FindVisible(label);
    return found ? found->GetComponent<Label>()->GetText() : "";
}

// The calendar has no such gap, so no script can play it.
TEST_CASE("a season that ends before the next one begins leaves a countdown, a way back and no badge") {
    StartedGame game;
    const auto run = [&](int seconds) {
        for (int i = 0; i < seconds * 60; ++i) game.Frame();
    };
    game.local.Dev("clock " + std::to_string(NEW_YEAR - std::time(nullptr)));
    REQUIRE(game.Start());
    game.Stop();
    game.local.Dev(R"(account 1 {"tier": 2, "highestTier": 2, "trophies": 400, "seenFlags": -1})");
    SceneLoader::Load("Game", false);
    for (int i = 0; i < 20000 && !(Morvane::instance && Morvane::instance->loadComplete); ++i) game.Frame();
    for (int i = 0; i < 15; ++i) {   // the season announces itself, and the day's challenges
        run(1);
        if (KivUI::IsShowingPopup()) KivUI::GetTopElement()->Close();
    }
    REQUIRE(ScreenMain::instance->NOT_IN_TRANSITION());
    const Ptr<SeasonDef> season = RunningSeason();
    REQUIRE(season);
    const auto challenge = LiveSeason().challenges.at(0);
    challenge->progress = challenge->goal;
    ScreenMain::instance->RefreshNotifFlags();
    run(2);
    REQUIRE(SceneSearch::FindVisible("eventNotif"));

    season->endDateTime = KivApiServer::CurrentDateTime();
    run(2);
    CHECK(Shown("NewSeasonInTime") == "9 days");
    CHECK_FALSE(SceneSearch::FindVisible("eventNotif"));

    ScreenMain::instance->CenterTo(eMainSelectionType::Events);
    run(2);
    CHECK(Shown("ComingSoonTimerLabel") == "Next season in 9 days");
    CHECK(SceneSearch::FindVisible("backButton"));
}
