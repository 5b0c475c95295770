#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpToggleEntry;
class Grid;

// Which kinds of notifications this device shows.
class PopupNotificationSettings : public PopupWindow {
public:
    void Init() override;
    void Cleanup() override;

private:
    Ref<Grid> Options_Grid;
    std::vector<Ref<CmpToggleEntry>> _toggleEntries;
};
