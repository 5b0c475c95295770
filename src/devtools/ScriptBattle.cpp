// The script commands for battles. `server next` sets one up.
#include "account/PlayerManager.hpp"
#include "account/records/FriendRecords.hpp"
#include "app/Morvane.hpp"
#include "app/Options.hpp"
#include "battle/Game.hpp"
#include "devtools/Script.hpp"
#include "platform/InputManager.hpp"
#include "tuning/GameDef.hpp"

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
static const Script::Added SEARCH({"search", 0, Search, 0, "practice"});

// dropped: as if the connection had said that it was lost. The battle joins its match again.
static eStep Drop(Script&, const Script::Line&) {
    KVServerConnection& connection = *Morvane::serverConnection;
    connection.RaiseEvent(eServerConnectionEvent::Disconnect, connection.State());
    return eStep::Done;
}
static const Script::Added DROPPED({"dropped", 0, Drop});

// road LOST,DAMAGED,DELAY[,REPEATED]: changes the road of a game that was started with `--set road=0,0,0`. See BadRoad.
static eStep ChangeRoad(Script&, const Script::Line& line) {
    Options::Set("road", line.rest);
    return eStep::Done;
}
static const Script::Added ROAD({"road", 1, ChangeRoad});

// phase NAME: waits for that phase of a battle, like Match or PostMatch.
static eStep WaitForPhase(Script&, const Script::Line& line) {
    return Game::Running() && PHASES.at(size_t(Game::instance->gameState)) == line.words[0] ? eStep::Done
                                                                                            : eStep::Waits;
}
static const Script::Added PHASE({"phase", 1, WaitForPhase, MATCH_SECONDS});

// hero CARD: the player fights as that hero.
static eStep CheckHero(Script&, const Script::Line& line) {
    const Game* game = Game::Running();
    return game && game->myPlayerData.heroCard->cardDefId == std::stoi(line.rest) ? eStep::Done
                                                                                  : eStep::Waits;
}
static const Script::Added HERO({"hero", 1, CheckHero, 1});

// challenge PLAYER: waits for that friend, as after a challenge. After `server next` the computer comes in the friend's
// place.
static eStep Challenge(Script& script, const Script::Line& line) {
    const auto answer =
        script.AskServer("challenge " + std::to_string(PlayerManager::PlayerId()) + ' ' + line.rest);
    if (!answer) return eStep::Waits;
    const auto challenge = Ptr<FriendChallengeData>::Make();
    Json::Read(*answer, *challenge);
    Morvane::ShowSearchingPopup(challenge);
    return eStep::Done;
}
static const Script::Added CHALLENGE({"challenge", 1, Challenge});

// ready SECONDS: so long the game takes to get ready for a battle.
static eStep TakeLong(Script&, const Script::Line& line) {
    GameDefinition().overlayFadeInTime = std::stof(line.rest);
    return eStep::Done;
}
static const Script::Added READY({"ready", 1, TakeLong});

// Knows what a pad would, and presses it for one frame.
struct ScriptedPad : InputManager {
    int pressed = 0;

    void PollInput(PlayerInput& input) override {
        InputManager::PollInput(input);
        input.downActions |= std::exchange(pressed, 0);
    }
};

// action Card|Ability|Emote NUMBER, counted from 1.
static eStep RaiseAction(Script& script, const Script::Line& line) {
    static ScriptedPad pad;
    if (script.phase++ > 0) return eStep::Done;
    const std::map<std::string, eInputAction> rows{
        {"Card", eInputAction::Card1}, {"Ability", eInputAction::Ability1}, {"Emote", eInputAction::Emote1}};
    const int slot = std::stoi(line.words[1]) - 1;
    if (slot < 0 || slot > 3) throw std::runtime_error("there are four of them");
    pad.pressed = int(ActionOfSlot(rows.at(line.words[0]), slot));
    Morvane::input = &pad;
    return eStep::Waits;
}
static const Script::Added ACTION({"action", 2, RaiseAction, 1, "Card Ability Emote"});
