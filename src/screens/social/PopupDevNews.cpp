/*
 * Spawns an entry for each available news item, lays them out and marks the news as seen. Init
 * only appends entries, so it relies on Cleanup to clear those of the last opening. While open,
 * Tick watches for the end of the list.
 */
#include "screens/social/PopupDevNews.hpp"
#include "account/PlayerManager.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/NewsDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "screens/social/CmpDevNewsEntry.hpp"
#include "screens/team/KSecrets.hpp"
#include "ui/KivCmpGrid.hpp"

KV_RECORD(PopupDevNews, PopupWindow, List_ScrollView, Entries_KivCmpGrid)

void PopupDevNews::Init() {
    PopupWindow::Init();
    if (DefManager::newsDataFile)
        for (const auto& news : DefManager::newsDataFile->GetSortedAvailableNews()) {
            _newsEntries.push_back(CmpDevNewsEntry::Spawn(Entries_KivCmpGrid->transform));
            _newsEntries.back()->SetContent(news);
            _newsEntries.back()->SetPositions();
        }
    // Comes after the entries are filled and before the scroll view is reset, which needs their
    // final places.
    Entries_KivCmpGrid->Execute();
    List_ScrollView->ResetPosition();
    List_ScrollView->RestrictWithinBounds(true);
    PlayerManager::persistentDeviceData->SeenNewsItems();
}

void PopupDevNews::Tick(float dt) {
    PopupWindow::Tick(dt);
    constexpr float NEARLY = 8;   // units before the end of the list
    // With the window's value at -200, a lowest edge at -208 just counts.
    if (IsOpen() &&
        List_ScrollView->ContentBounds().Min().y + NEARLY >= List_ScrollView->OwnPanel()->Window().y)
        KSecrets::Tick(eSecretType::YouOnTheNews);
}

void PopupDevNews::Cleanup() { KivCmp::CleanupKivCmpList(_newsEntries); }
