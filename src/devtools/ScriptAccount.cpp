// The script commands that say who plays, and when.
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "app/Morvane.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/DefinitionDate.hpp"
#include "devtools/Script.hpp"
#include "engine/core/Clock.hpp"
#include "hub/ScreenMain.hpp"
#include "platform/KivPlatform.hpp"
#include "tutorial/Lessons.hpp"
#include "ui/KivUI.hpp"

using eStep = Script::eStep;

constexpr float LOADING_SECONDS = 60, ANSWER_SECONDS = 10;

// account TIER [cards[=LEVEL]] [coins=N] [gems=N] [level=N] [chests=N] [tips] [bonus] [JSON]
// Before anything that waits. The player has consented and has the first-time flow behind them; done on the hub.
static eStep BeginGrown(Script& script, const Script::Line& line) {
    if (script.phase == 0) {
        const auto guid = script.AskServer("grown " + line.rest);
        if (!guid) return eStep::Waits;
        if (PlayerManager::PlayerId() != 0) throw std::runtime_error("the game has logged in already");
        KivPlatform::Instance().CreateNewSaveFile(*guid, false);
        lessonsAreOffered = false;
        script.phase = 1;
    }
    if (Morvane::localSettings) Morvane::localSettings->sawGDPRPopup = true;
    const auto& device = PlayerManager::persistentDeviceData;
    if (DefManager::initialized && device && device->HasNews()) device->SeenNewsItems();
    const bool isOnHub = ScreenMain::instance && Morvane::instance->loadComplete;
    return isOnHub && (ScreenMain::instance->NOT_IN_TRANSITION() || KivUI::IsShowingPopup()) ? eStep::Done
                                                                                             : eStep::Waits;
}
static const Script::Added ACCOUNT({"account", 1, BeginGrown, LOADING_SECONDS});

// How far it is to "2027-06-01" or "2027-06-01 15:00:00"; or "90", "-30s", "10m", "4h", "7d" in seconds.
static int64_t SecondsOf(const std::string& text) {
    if (IsDay(text)) return SecondsOf(text + " 00:00:00");
    if (IsDate(text)) return ReadDate(text).UnixSeconds() - Clock::UnixSeconds();
    size_t digits = 0;
    const int64_t number = std::stoll(text, &digits);
    const std::pair<std::string_view, int> UNITS[] = {
        {"", 1}, {"s", 1}, {"m", 60}, {"h", 3600}, {"d", 86400}};
    for (const auto& [unit, seconds] : UNITS)
        if (text.substr(digits) == unit) return number * seconds;
    throw std::runtime_error("neither a date nor a time like 90s, 10m, 4h, 7d");
}

// The server's time from then on, in Unix seconds.
static std::optional<int64_t> MoveServerClock(Script& script, int64_t seconds) {
    const auto answer = script.AskServer("clock " + std::to_string(seconds));
    return answer ? std::optional(std::stoll(*answer)) : std::nullopt;
}

// clock TIME: game and server together, as if that time had passed in one frame.
static eStep MoveClocks(Script& script, const Script::Line& line) {
    // An answer under way would set the game's clock back.
    if (script.phase == 0 && KivApiServer::WaitingRequests() > 0) return eStep::Waits;
    const int64_t seconds = SecondsOf(line.rest);
    const auto serverTime = MoveServerClock(script, seconds);
    if (!serverTime) return eStep::Waits;
    Clock::MoveWallClockBy(seconds);
    // An answer that crossed this request may have told the time of before, or the new one already.
    KivApiServer::MoveClockBy(*serverTime - KivApiServer::CurrentUnixTime());
    return eStep::Done;
}
static const Script::Added CLOCK({"clock", 1, MoveClocks, ANSWER_SECONDS});

// skew game|server TIME: one of them alone. The game hears of the server's with the next answer.
static eStep MoveOneClock(Script& script, const Script::Line& line) {
    const int64_t seconds = SecondsOf(line.rest.substr(line.words[0].size() + 1));
    if (line.words[0] == "server") return MoveServerClock(script, seconds) ? eStep::Done : eStep::Waits;
    Clock::MoveWallClockBy(seconds);
    return eStep::Done;
}
static const Script::Added SKEW({"skew", 2, MoveOneClock, ANSWER_SECONDS, "game server"});

// relogin: something new on the server, which the game offers to load when the player comes back to it.
static eStep LogInAgain(Script& script, const Script::Line&) {
    script.Then({"server touch data.tar.gz", "focus off", "sleep 0.2", "focus on", "wait yesButton 30",
                 "tap yesButton", "gone PlayButton", "wait PlayButton 30"});
    return eStep::Done;
}
static const Script::Added RELOGIN({"relogin", 0, LogInAgain});
