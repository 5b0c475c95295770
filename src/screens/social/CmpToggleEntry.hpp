#pragma once
#include "ui/KivCmp.hpp"

class KivButton;
class KivLabel;
enum class eKivLocalNotifCategoryType;

// Switches one kind of notifications. The device's record is saved with every tap.
class CmpToggleEntry : public KivCmp {
public:
    static Ref<CmpToggleEntry> Spawn(const Ref<Transform>& parent);
    void SetContent(eKivLocalNotifCategoryType category);

protected:
    void OnFirstSpawn() override;

private:
    void ToggleSetting();
    void UpdateDisplay();

    Ref<KivLabel> NameLabel_KivLabel;
    Ref<KivButton> Switch_KivButton;
    Ref<Transform> ButtonBlueDarkened_Transform, ButtonRedDarkened_Transform;
    eKivLocalNotifCategoryType _category{};
    bool _enabled = true;
};
