#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpDevNewsEntry;
class KivCmpGrid;
class ScrollView;

// All the news that there is, the latest first. Opening it counts as having seen them.
class PopupDevNews : public PopupWindow {
public:
    void Init() override;
    void Tick(float dt) override;
    void Cleanup() override;

private:
    Ref<ScrollView> List_ScrollView;
    Ref<KivCmpGrid> Entries_KivCmpGrid;
    std::vector<Ref<CmpDevNewsEntry>> _newsEntries;
};
