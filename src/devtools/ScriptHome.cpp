// The script commands that lead back to Home from anywhere, and that hold the game's account against the server's.
#include "account/CrownEnergy.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/SeenFlags.hpp"
#include "account/records/PlayerClientData.hpp"
#include "battle_hud/PopupVersus.hpp"
#include "core/NumberExtensions.hpp"
#include "definitions/QuestDef.hpp"
#include "devtools/SceneSearch.hpp"
#include "devtools/Script.hpp"
#include "devtools/Whereabouts.hpp"
#include "engine/core/Json.hpp"
#include "engine/ui/Label.hpp"
#include "hub/ScreenMain.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUI.hpp"
#include <map>

using eStep = Script::eStep;

constexpr int CALM_FRAMES = 20;      // some of the hub's steps begin a few frames after the last one
constexpr int FRAMES_TO_LOOK = 40;   // before the next attempt to get on
constexpr int ATTEMPTS = 500;        // enough for the whole first-time flow
constexpr float ANSWER_SECONDS = 10;

// What somebody who wants to go on would do about the screen on top: go back; where that does not help, try its buttons.
static std::string WayOut(int attempt) {
    if (Whereabouts::IsInFight()) return "server " + Whereabouts::WinningChange();
    if (TutorialManager::InAnyTutorial() && attempt % 4 != 3) return "finger";   // the fourth is for messages
    const auto top = KivUI::GetTopElement();
    if (!top || !top->IsOpen() || KivUI::IsTopUI<PopupVersus>()) return "";
    if (top == ScreenMain::instance)
        return ScreenMain::instance->selected == eMainSelectionType::Home ? "" : "key escape";
    if (Whereabouts::IsAskedToQuit() || attempt % 3 != 2) return "key escape";
    const std::vector<Vec2> places = Whereabouts::PlacesToTouch(top->transform.Get());
    const Vec2 at = places.empty() ? Vec2(0) : places[size_t(attempt / 3) % places.size()];
    return "tap " + std::to_string(at.x) + ' ' + std::to_string(at.y);
}

// home: wins the match, follows the lesson and closes what comes, until Home is calm.
static eStep GoHome(Script& script, const Script::Line& line) {
    static int calmFrames = 0;
    const std::string obstacle = Whereabouts::WhatKeepsFromHome();
    calmFrames = obstacle.empty() && script.phase > 0 ? calmFrames + 1 : 0;
    if (calmFrames >= CALM_FRAMES) return eStep::Done;
    if (++script.phase < FRAMES_TO_LOOK || obstacle.empty()) return eStep::Waits;
    const int attempt = line.words.empty() ? 0 : std::stoi(line.words[0]);
    if (attempt >= ATTEMPTS) throw std::runtime_error(obstacle);
    script.Then({WayOut(attempt), "home " + std::to_string(attempt + 1)});
    return eStep::Done;
}
static const Script::Added HOME({"home", 0, GoHome, ANSWER_SECONDS});

using Holdings = std::map<std::string, std::string>;

// What the two ends may hold apart: secrets of the session, what only a login tells, what grows with the clock, who is
// online just now, and what this device has chosen whatever the server says.
constexpr std::string_view NOT_COMPARED[] = {
    "friendPingData", "serverWriteKeyEncoded",  "clientWriteKeyEncoded", "connectedWithPlatform",
    "authToken",      "numIdleCrowns",          "isFirstSession",        "lastCrownUpdateUnix",
    "friendData",     "unclaimedSeasonRewards", "changeNameAfterUnix"};

// Counted, marked as news, kept secret, or chosen for this device, by one end alone.
constexpr std::string_view UNTOLD[] = {
    "changed",         "showHeroEventOffer",      "showValueEventOffer", "newSeason",   "enableShowPing",
    "resolutionIndex", "initialLanguageSelected", "setDefaultExtraFX",   "guid",        "sawGDPRPopup",
    "controllerIndex", "currentPlayerTier",       "musicVolume",         "soundVolume", "timesUsed"};

static std::string WithoutUntold(std::string json) {
    for (const std::string_view name : UNTOLD) {
        const std::string key = "\"" + std::string(name) + "\":";
        for (size_t at = json.find(key); at != json.npos; at = json.find(key, at))
            json.erase(at, json.find_first_of(",}", at) - at);
    }
    return json;
}

// Each field of the login's record, and each record of its lists by itself, as JSON.
static Holdings HoldingsOf(PlayerClientData player) {
    RegainCrowns(player, KivApiServer::CurrentUnixTime());
    Holdings held;
    // The game makes the record of a quest when it shows it, and keeps what is over.
    std::erase_if(player.scheduledOfferData,
                  [](const auto& offer) { return !offer->IsActive(KivApiServer::CurrentUnixTime()); });
    std::erase_if(player.quests, [](const auto& quest) {
        const auto schedule = quest->ScheduleDef();
        return !schedule || !schedule->IsRunning(KivApiServer::CurrentDateTime()) ||
               quest->progress + quest->level == 0;
    });
    for (const Field& field : TypeOf<PlayerClientData>().fields) {
        if (std::ranges::count(NOT_COMPARED, field.name) > 0 || field.Has(NotSaved)) continue;
        const TypeInfo& type = field.type();
        const void* value = field.In(&player);
        const std::string name(field.name);
        if (type.kind != eKind::List || type.element().kind != eKind::Ptr) {
            held[name] = WithoutUntold(Json::Write(value, type));
            continue;
        }
        for (size_t i = 0; i < type.list->size(value); ++i) {
            const std::string record =
                WithoutUntold(Json::Write(type.list->at(const_cast<void*>(value), i), type.element()));
            const size_t keyEnd =
                std::min(record.find(','), record.size());   // the first field tells them apart
            held[name + ' ' + record.substr(1, keyEnd - 1)] = record.substr(keyEnd);
        }
    }
    return held;
}

static std::string Differences(Holdings game, Holdings server) {
    std::string differences;
    for (const auto& [what, amount] : server) game[what];
    for (const auto& [what, amount] : game) {
        if (amount != server[what])
            differences += what + ": [" + amount + "] here, [" + server[what] + "] on the server; ";
    }
    return differences;
}

static std::string WrongBalance(const char* labelName, int64_t amount) {
    const auto object = SceneSearch::FindVisible(labelName);
    const std::string shown = object ? object->GetComponent<Label>()->GetText() : "nothing";
    return shown == ToCommaString(amount) ? "" : labelName + (" shows " + shown + "; ");
}

// agrees: the account and the balances on the screen are the server's, and no other error was logged since the last time.
static eStep Agree(Script& script, const Script::Line&) {
    if (KivApiServer::WaitingRequests() > 0) return eStep::Waits;
    const auto answer = script.AskServer("account " + std::to_string(PlayerManager::PlayerId()));
    if (!answer) return eStep::Waits;
    script.CheckErrors();
    PlayerClientData stored;
    Json::Read(*answer, stored);
    PlayerManager::playerData->seenFlags = int64_t(SeenFlags::currentFlags);
    script.obstacle = Differences(HoldingsOf(*PlayerManager::playerData), HoldingsOf(stored)) +
                      WrongBalance("softCurVal", stored.softCurrency) +
                      WrongBalance("hardCurVal", stored.hardCurrency);
    return script.obstacle.empty() ? eStep::Done : eStep::Waits;   // a counter may still run
}
static const Script::Added AGREES({"agrees", 0, Agree, ANSWER_SECONDS});

// suffered: until the faults that the server was asked for have all happened.
static eStep WaitForFaults(Script& script, const Script::Line&) {
    const auto left = script.AskServer("faults");
    if (left) script.obstacle = "never sent: " + *left;
    return left && left->empty() ? eStep::Done : eStep::Waits;
}
static const Script::Added SUFFERED({"suffered", 0, WaitForFaults, 30});

// request OPERATION STEP; STEP; ...: takes these steps from Home three times. The request that they cause is refused,
// then never carried out, and at last carried out with all its answers lost. After each the player gets back to Home and
// has what the server says.
static eStep TryRequest(Script& script, const Script::Line& line) {
    const std::string& operation = line.words[0];
    for (const std::string& fault :
         {"refuse " + operation, "drop " + operation + " 3", "fail " + operation + " 3"}) {
        script.Then({"server " + fault});
        script.ThenRestOf(line);
        script.Then({"suffered", "home", "agrees"});
    }
    return eStep::Done;
}
static const Script::Added REQUEST({"request", 2, TryRequest});
