#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpSetting;
class Grid;

// The settings that the account keeps. A change counts at once, and the server hears of it when the popup goes.
class PopupGameplaySettings : public PopupWindow {
public:
    void Init() override;
    void Cleanup() override;
    Routine TransOutCR() override;

private:
    void SaveChanges();

    Ref<Grid> Options_Grid;
    std::vector<Ref<CmpSetting>> _settingCmps;
};
