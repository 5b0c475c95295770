// The script commands for battles. `server next` sets one up.
#include "app/Morvane.hpp"
#include "battle/Game.hpp"
#include "devtools/Script.hpp"

using eStep = Script::eStep;

constexpr float MATCH_SECONDS = 240;
constexpr std::array PHASES{"NotInitialized", "LoadingMatch", "IntroAnimation", "TutorialTips", "ReadyFight",
                            "Match",          "Overtime",     "PostMatch",      "Ended"};

// search, or search practice: as the buttons of the hub do.
static eStep Search(Script&, const Script::Line& line) {
    Morvane::nextMatchIsPracticeMatch = line.rest == "practice";
    Morvane::ShowSearchingPopup();
    return eStep::Done;
}
static const Script::Added SEARCH({"search", 0, Search});

// phase NAME: waits for that phase of a battle, like Match or PostMatch.
static eStep WaitForPhase(Script&, const Script::Line& line) {
    return Game::Running() && PHASES.at(size_t(Game::instance->gameState)) == line.words[0] ? eStep::Done
                                                                                            : eStep::Waits;
}
static const Script::Added PHASE({"phase", 1, WaitForPhase, MATCH_SECONDS});
