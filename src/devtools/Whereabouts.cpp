/*
 * Answers questions about the running game from the live state of the interface, the scene and the
 * match, and keeps nothing between calls. Places and taps are judged by SceneSearch, so an area
 * counts only if a touch would reach it. The longest answer, what keeps the player from Home, is a
 * chain of tests in which the first obstacle found is the one named.
 */
#include "devtools/Whereabouts.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/UnseenRewards.hpp"
#include "app/Morvane.hpp"
#include "battle/Game.hpp"
#include "content/KivLoc.hpp"
#include "devtools/SceneSearch.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/UICamera.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"

std::vector<Vec2> Whereabouts::PlacesToTouch(const Transform* below) {
    std::vector<Vec2> places;
    for (const Collider2D* area : Collider2D::Effective()) {
        if (below && !area->transform->IsBelow(*below)) continue;
        // The middle of the area decides: with an interface 720 wide, x must lie between -360 and
        // 360. An area that shows only an edge is left out.
        const Vec2 at = UICamera::UnitsAt(SceneSearch::BoundsOf(*area->object).center);
        const bool isOnScreen =
            std::abs(at.x) < KivUI::cachedSize.x / 2 && std::abs(at.y) < KivUI::cachedSize.y / 2;
        if (isOnScreen && SceneSearch::IsReachedByTouch(*area->object)) places.push_back(at);
    }
    return places;
}

bool Whereabouts::IsAskedToQuit() {
    if (!KivUI::IsTopUI<PopupConfirmChoice>()) return false;
    // The popup serves other questions too, so its text tells them apart. A label must equal the
    // whole localized text.
    return std::ranges::any_of(
        KivUI::GetTopElement()->object->GetComponentsInChildren<Label>(),
        [](auto& label) { return label->GetText() == KivLoc::GetText("ui_quit_confirm"); });
}

bool Whereabouts::IsInFight() {
    return Game::Running() && (Game::instance->gameState == eGameState::Match ||
                               Game::instance->gameState == eGameState::Overtime);
}

std::string Whereabouts::WinningChange() {
    // Needs a match, as the game instance is used without a test. For team 2 the text is: running
    // {"castle": 0, "team": 2}
    return R"(running {"castle": 0, "team": )" + std::to_string(Game::instance->TheirTeamId()) + "}";
}

std::string Whereabouts::WhatKeepsFromHome() {
    const auto& hub = ScreenMain::instance;
    const auto& overlay = ScreenOverlay::instance;
    // Has to stay first, because the tests below use the hub and the game instance without asking
    // whether they exist.
    if (!hub || !Morvane::instance || !Morvane::instance->loadComplete) return "the game loads";
    if (TutorialManager::InAnyTutorial()) return "a lesson runs";
    if (!KivUI::IsTopUI<ScreenMain>()) {
        const auto top = KivUI::GetTopElement();
        // Names the element on top, so that the answer tells what has to be closed.
        return (top ? top->object->name : "nothing") + " is shown";
    }
    if (hub->selected != eMainSelectionType::Home) return "another page is shown";
    if (Morvane::instance->inPopupCrazyLand) return "the hub's messages have not ended";
    if (!hub->NOT_IN_TRANSITION()) return "the hub moves";
    if (ScreenMain::IsBusy() || KivApiServer::WaitingRequests() > 0) return "the server is waited for";
    if (!UnseenRewards::waiting.empty()) return "a reward is yet to be shown";
    if (PlayerDataMediator::ExpectsResults()) return "the results of a match are yet to come";
    if (overlay->IsClickShieldUp()) return "the click shield is up";
    if (BalancePause::IsOn()) return "the balances stand still";
    if (!hub->IsRowShown()) return "the tabs are hidden";
    const auto play = SceneSearch::FindVisible("PlayButton");
    // Being visible is not enough: something above the button may still catch the tap. Only the
    // empty text means that nothing is in the way.
    return play && SceneSearch::IsReachedByTouch(*play) ? "" : "Play takes no tap";
}
