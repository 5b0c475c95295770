/*
 * Lists the player's decks as buttons with one of them selected, and leads to a practice match
 * with that deck. Init builds the buttons, a click moves the selection, and the start button
 * stores the choice in App and closes. OnClosed then opens the search.
 */
#include "screens/team/PopupDeckChoose.hpp"
#include "account/PlayerManager.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "hub/App.hpp"
#include "screens/team/CmpDeckButton.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupDeckChoose, PopupWindow, StartPractice_KivButton, ContentGrid_Grid)

void PopupDeckChoose::OnCreated() {
    StartPractice_KivButton->clickCallback = [this] { ClickedPractice(); };
}

void PopupDeckChoose::Init() {
    PopupWindow::Init();
    // Reset so that a flag left from an earlier match can't start a search when the popup is
    // merely dismissed.
    App::nextMatchIsPracticeMatch = false;
    auto teams = PlayerManager::teams.GetList();
    // The extra empty team keeps the list from being empty, so cmps.front() below is valid even
    // without decks.
    teams.emplace_back();
    for (const auto& team : teams) {
        cmps.push_back(CmpDeckButton::Spawn(ContentGrid_Grid->transform));
        cmps.back()->SetContent(team, [this](CmpDeckButton& button) { OnDeckButtonClick(button); });
    }
    ContentGrid_Grid->Reposition();
    currentSelection = cmps.front();
    currentSelection->SetSelection(true, false);
}

void PopupDeckChoose::Cleanup() { KivCmp::CleanupKivCmpList(cmps); }

void PopupDeckChoose::OnClosed() {
    if (App::nextMatchIsPracticeMatch) App::ShowSearchingPopup();
}

void PopupDeckChoose::OnDeckButtonClick(CmpDeckButton& button) {
    if (button.selected) return;
    currentSelection->SetSelection(false, false);
    currentSelection = &button;
    button.SetSelection(true, true);
}

void PopupDeckChoose::ClickedPractice() {
    App::nextMatchIsPracticeMatch = true;
    App::nextMatchDeckIndex = currentSelection->index;
    Close();
}
