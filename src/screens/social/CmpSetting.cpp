/*
 * Shows one setting as a switch or as a stepper through a list of values, and stores a change at
 * once. A tap goes through Choose, which hands the new index to PlayerManager and then redraws
 * from what PlayerManager returns. The index, not the displayed value, is what is stored.
 * SetContent must run before a tap, since all of this needs the definition.
 */
#include "screens/social/CmpSetting.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/SettingsDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"

KV_RECORD(CmpSetting, KivCmp, NameLabel_KivLabel, ValueLabel_Label, Switch_KivButton, Less_KivButton,
          More_KivButton, Stepper_Transform, ButtonBlueDarkened_Transform, ButtonRedDarkened_Transform,
          LessDarkened_Transform, MoreDarkened_Transform)

static std::string ValueText(const SettingsDef& def, int index) {
    // Two decimals make the pattern {0:0.00}, and none makes {0:0}.
    const std::string decimals =
        def.displayDecimals > 0 ? "." + std::string(size_t(def.displayDecimals), '0') : "";
    const std::string number = Localized(
        Formatted("{0:0" + decimals + "}", GetValueClampedAt(def.settingRanges, index).displayValue));
    return def.valueToken.empty() ? number : TextWith(def.valueToken, "{VALUE}", number);
}

Ref<CmpSetting> CmpSetting::Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpSetting>(parent); }

void CmpSetting::OnFirstSpawn() {
    // Any index but 0 counts as on, so a tap turns 0 into 1 and anything else into 0.
    Switch_KivButton->clickCallback = [this] { Choose(_curVal == 0 ? 1 : 0); };
    // Neither arrow checks the range, because UpdateDisplay hides the one that would lead out of
    // it.
    Less_KivButton->clickCallback = [this] { Choose(_curVal - 1); };
    More_KivButton->clickCallback = [this] { Choose(_curVal + 1); };
}

void CmpSetting::SetContent(const Ptr<SettingsDef>& def) {
    _def = def;
    isDirty = false;
    NameLabel_KivLabel->SetToken(def->visibleNameLocToken);
    UpdateDisplay();
}

Ptr<SettingsInst> CmpSetting::GetSettingInstance() const {
    return Ptr<SettingsInst>::Make(_def->id, _curVal);
}

void CmpSetting::Choose(int index) {
    _curVal = index;
    // Has to come before UpdateDisplay, which reads the index back and would otherwise restore the
    // old one.
    PlayerManager::UpdateSettingInst(GetSettingInstance());
    UpdateDisplay();
    // Stays set even if the player returns to the first value; only SetContent clears it.
    isDirty = true;
}

void CmpSetting::UpdateDisplay() {
    _curVal = PlayerManager::GetSettingIndexOrDefault(_def->id);
    const bool isToggle = _def->settingType == eSettingDataType::Toggle;
    SetActiveTo(Switch_KivButton, isToggle);
    SetActiveTo(Stepper_Transform, !isToggle);
    if (isToggle) {
        // On darkens the red part, off the blue one.
        SetActiveTo(ButtonRedDarkened_Transform, _curVal != 0);
        SetActiveTo(ButtonBlueDarkened_Transform, _curVal == 0);
        return;
    }
    // Four values give 3. An empty list gives 0 instead of -1, since std::clamp needs an upper
    // bound not below the lower; both arrows are then hidden.
    const int last = std::max(int(_def->settingRanges.size()) - 1, 0);
    // A stored index of 7 with four values shows as 3; drawing alone does not write that back.
    _curVal = std::clamp(_curVal, 0, last);
    SetActiveTo(Less_KivButton, _curVal > 0);
    SetActiveTo(LessDarkened_Transform, _curVal == 0);
    SetActiveTo(More_KivButton, _curVal < last);
    SetActiveTo(MoreDarkened_Transform, _curVal == last);
    ValueLabel_Label->SetText(ValueText(*_def, _curVal));
}
