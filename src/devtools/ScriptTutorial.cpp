// The script commands that start lessons, and play them as somebody who only does what the finger shows.
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "devtools/SceneSearch.hpp"
#include "devtools/Script.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Screen.hpp"
#include "hub/ScreenMain.hpp"
#include "tutorial/Lessons.hpp"
#include "tutorial/PopupTutorialSkip.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

using eStep = Script::eStep;

constexpr int FRAMES_A_TAP = 12, FRAMES_HELD = 3;

// lesson battle|help|ask: the scripted battle, the same as from the help, or the question whether to skip it.
// lesson due: comes to the hub as after a match, with the guided flows that `account` has switched off.
// lesson lost, lesson card ID: before that, as if the match was lost, or that card is new.
static eStep StartLesson(Script&, const Script::Line& line) {
    if (line.rest == "due") {
        lessonsAreOffered = true;
        ScreenMain::ShowNavButtons(true);
        Morvane::instance->ShowMainScreen(eMainSelectionType::Home, true);
    } else if (line.rest == "lost")
        PlayerManager::playerData->lostPreviousMatch = true;
    else if (line.words[0] == "card")
        PlayerManager::persistentDeviceData->AddNewCard(std::stoi(line.words.at(1)));
    else if (line.rest == "ask")
        KivUI::Show<PopupTutorialSkip>();
    else
        TutorialManager::StartScriptedBattle(line.rest == "help");
    return eStep::Done;
}
static const Script::Added LESSON({"lesson", 1, StartLesson, 0, "battle help ask due lost card"});

static std::optional<Vec2> FingerInBattle() {
    const auto pointedAt = [](const auto& buttons) -> std::optional<Vec2> {
        for (const auto& button : buttons)
            if (button->PointerAlpha() > 0.9f) return SceneSearch::PixelAt(*button->Button()->object);
        return std::nullopt;
    };
    if (const auto& hand = BattleOverlay::instance->FtueHeroPointer_Transform; IsActive(hand))
        return SceneSearch::PixelAt(*hand->object);
    const auto card = pointedAt(ScreenGame::instance->cardButtons);
    return card ? card : pointedAt(ScreenGame::instance->abilityButtons);
}

static std::optional<Vec2> PlaceToTap() {
    for (const char* name : {"TutorialContainer/TapButton", "OkButton"})
        if (const auto button = SceneSearch::FindVisible(name)) return SceneSearch::PixelAt(*button);
    if (ScreenGame::instance && !SceneSearch::FindVisible("TutorialTapToContinue")) return FingerInBattle();
    return Vec2(Screen::Width(), Screen::Height()) * Vec2(0.02f, 0.5f);   // what waits for a tap anywhere
}

static void TapAtFinger(int frame) {
    if (frame == FRAMES_HELD) Input::SetButton(0, false);
    if (frame != 0) return;
    if (const auto place = PlaceToTap()) {
        Input::MovePointer(*place);
        Input::SetButton(0, true);
    }
}

// finger: one tap where it points.
static eStep TapOnce(Script& script, const Script::Line&) {
    TapAtFinger(script.phase);
    return ++script.phase < FRAMES_A_TAP ? eStep::Waits : eStep::Done;
}
static const Script::Added FINGER({"finger", 0, TapOnce});

// follow NAME [seconds]: until that is seen; `follow end`: until no flow runs.
static eStep Follow(Script& script, const Script::Line& line) {
    const int frame = script.phase++ % FRAMES_A_TAP;
    const std::string& goal = line.words[0];
    if (frame == 0 &&
        (goal == "end" ? !TutorialManager::InAnyTutorial() : bool(SceneSearch::FindVisible(goal))))
        return eStep::Done;
    TapAtFinger(frame);
    return eStep::Waits;
}
static const Script::Added FOLLOW({"follow", 1, Follow});
