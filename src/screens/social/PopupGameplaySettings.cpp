/*
 * Builds a row for each setting that is not disabled on this platform, and sends the changed ones
 * together. SaveChanges runs on loss of focus, on closing and in Cleanup; clearing each row's
 * isDirty keeps a change from going out twice.
 */
#include "screens/social/PopupGameplaySettings.hpp"
#include "account/PlayerDataMediator.hpp"
#include "app/Morvane.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SettingsDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/social/CmpSetting.hpp"

KV_RECORD(PopupGameplaySettings, PopupWindow, Options_Grid)

void PopupGameplaySettings::Init() {
    PopupWindow::Init();
    auto defs = DefManager::globalGameDefs->settings;
    // Settings with the same sortOrder keep the order of their definitions.
    std::ranges::stable_sort(defs, {}, [](auto& def) { return def->sortOrder; });
    for (const auto& def : defs) {
        if (def->IsDisabled(KivPlatform::Instance().GetPlatformFlags())) continue;
        _settingCmps.push_back(CmpSetting::Spawn(Options_Grid->transform));
        _settingCmps.back()->SetContent(def);
    }
    Options_Grid->Reposition();
}

void PopupGameplaySettings::SaveChanges() {
    std::vector<Ptr<SettingsInst>> changed;
    for (const auto& row : _settingCmps)
        if (row && std::exchange(row->isDirty, false)) changed.push_back(row->GetSettingInstance());
    // The later calls usually end here, with nothing left to send.
    if (changed.empty()) return;
    PlayerDataMediator::SetSettingValue(std::move(changed));
    Morvane::EnableExtraFX();
}

Routine PopupGameplaySettings::TransOutCR() {
    SaveChanges();
    return PopupWindow::TransOutCR();
}

void PopupGameplaySettings::Cleanup() {
    // Has to come before the rows are cleaned up, since they hold the unsaved changes.
    SaveChanges();   // when another screen has cleared it away
    KivCmp::CleanupKivCmpList(_settingCmps);
}
