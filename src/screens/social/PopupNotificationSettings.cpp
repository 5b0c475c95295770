/*
 * Fills the window with one toggle row per notification category. The loop starts at 1, so the
 * category with the value 0 gets no row, and Cleanup hands the same list of rows back.
 */
#include "screens/social/PopupNotificationSettings.hpp"
#include "definitions/KivLocalNotifDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "screens/social/CmpToggleEntry.hpp"

KV_RECORD(PopupNotificationSettings, PopupWindow, Options_Grid)

void PopupNotificationSettings::Init() {
    PopupWindow::Init();
    for (int category = 1; category < int(eKivLocalNotifCategoryType::COUNT); ++category) {
        _toggleEntries.push_back(CmpToggleEntry::Spawn(Options_Grid->transform));
        _toggleEntries.back()->SetContent(eKivLocalNotifCategoryType(category));
    }
    Options_Grid->Reposition();
}

void PopupNotificationSettings::Cleanup() { KivCmp::CleanupKivCmpList(_toggleEntries); }
