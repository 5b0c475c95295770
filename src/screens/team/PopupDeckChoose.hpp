#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpDeckButton;
class Grid;
class KivButton;

// Asks with which deck the player wants to practise, and then searches for that match.
class PopupDeckChoose : public PopupWindow {
public:
    void OnCreated() override;
    void Init() override;
    void Cleanup() override;
    void OnClosed() override;

private:
    void OnDeckButtonClick(CmpDeckButton& button);
    void ClickedPractice();

    Ref<KivButton> StartPractice_KivButton;
    Ref<Grid> ContentGrid_Grid;
    std::vector<Ref<CmpDeckButton>> cmps;
    Ref<CmpDeckButton> currentSelection;
};
