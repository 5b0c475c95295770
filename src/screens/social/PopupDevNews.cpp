#include "screens/social/PopupDevNews.hpp"
#include "account/PlayerManager.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/NewsDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/ScrollView.hpp"
#include "screens/social/CmpDevNewsEntry.hpp"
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
    Entries_KivCmpGrid->Execute();
    List_ScrollView->ResetPosition();
    List_ScrollView->RestrictWithinBounds(true);
    PlayerManager::persistentDeviceData->SeenNewsItems();
}

void PopupDevNews::Tick(float dt) {
    for (const auto& entry : _newsEntries) entry->Tick(dt);
    PopupWindow::Tick(dt);
}

void PopupDevNews::Cleanup() { KivCmp::CleanupKivCmpList(_newsEntries); }
