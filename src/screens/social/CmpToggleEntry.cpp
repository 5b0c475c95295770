/*
 * Switches one notification category on or off. SetContent reads the state from PlayerManager; a
 * tap flips the local copy, passes it on and redraws. The display follows that copy, so a change
 * made elsewhere shows only after another SetContent.
 */
#include "screens/social/CmpToggleEntry.hpp"
#include "account/PlayerManager.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpToggleEntry, KivCmp, NameLabel_KivLabel, Switch_KivButton, ButtonBlueDarkened_Transform,
          ButtonRedDarkened_Transform)

Ref<CmpToggleEntry> CmpToggleEntry::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpToggleEntry>(parent);
}

void CmpToggleEntry::OnFirstSpawn() {
    Switch_KivButton->clickCallback = [this] { ToggleSetting(); };
}

void CmpToggleEntry::SetContent(eKivLocalNotifCategoryType category) {
    _category = category;
    // The token is built from the enum's number, so category 2 uses local_notif_group_2 and
    // renumbering would change the names.
    NameLabel_KivLabel->SetToken("local_notif_group_" + std::to_string(int(category)));
    _enabled = PlayerManager::IsNotifCategoryEnabled(category);
    UpdateDisplay();
}

void CmpToggleEntry::ToggleSetting() {
    _enabled = !_enabled;
    // PlayerManager takes the disabled state, hence the negation.
    PlayerManager::SetNotifCategoryDisabled(!_enabled, _category);
    UpdateDisplay();
}

void CmpToggleEntry::UpdateDisplay() {
    SetActiveTo(ButtonRedDarkened_Transform, _enabled);
    SetActiveTo(ButtonBlueDarkened_Transform, !_enabled);
}
