#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpSetting;
class Grid;

// The settings that the account keeps. A change counts at once, and the server hears of it when the popup goes, or the
// player does.
class PopupGameplaySettings : public PopupWindow {
public:
    void Init() override;
    void Cleanup() override;
    void OnFocused(bool focused) override {
        if (!focused) SaveChanges();
    }
    Routine TransOutCR() override;

private:
    void SaveChanges();

    Ref<Grid> Options_Grid;
    std::vector<Ref<CmpSetting>> _settingCmps;
};
