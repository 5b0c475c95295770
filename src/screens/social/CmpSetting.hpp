#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class KivButton;
class KivLabel;
class Label;
class SettingsDef;
struct SettingsInst;

// One setting of the game: a switch, or a value between two arrows.
class CmpSetting : public KivCmp {
public:
    bool isDirty = false;   // the player has changed it

    static Ref<CmpSetting> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<SettingsDef>& def);
    Ptr<SettingsInst> GetSettingInstance() const;

protected:
    void OnFirstSpawn() override;

private:
    void Choose(int index);
    void UpdateDisplay();

    Ref<KivLabel> NameLabel_KivLabel;
    Ref<Label> ValueLabel_Label;
    Ref<KivButton> Switch_KivButton, Less_KivButton, More_KivButton;
    Ref<Transform> Stepper_Transform, ButtonBlueDarkened_Transform, ButtonRedDarkened_Transform,
        LessDarkened_Transform, MoreDarkened_Transform;
    Ptr<SettingsDef> _def;
    int _curVal = 0;
};
