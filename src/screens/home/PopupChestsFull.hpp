#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpChestSlot;
struct ChestInst;

struct PopupChestsFullContent {
    Ptr<ChestInst> chest;   // ready to be opened
    std::function<void()> clickedNo;
};

// All places for chests are taken when the player goes to battle: one can be opened first.
class PopupChestsFull : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    void OnCreated() override;
    void OpenSound() override;
    Routine TransOutCR() override;

private:
    enum class eAnswer { None, Open, PlayAnyway };
    void CloseWith(eAnswer answer);
    void ClickedYes() { CloseWith(eAnswer::Open); }
    void ClickedNo() { CloseWith(eAnswer::PlayAnyway); }
    void OnDimClicked() override { ClickedNo(); }
    void RestoreOverlay() override;
    static Routine OpenChestCR(Ref<CmpChestSlot> slot);

    Ref<Sprite> ChestIcon_Sprite;
    Ref<KivButton> yesButton_KivButton, noButton_KivButton;
    Ptr<PopupChestsFullContent> content;
    eAnswer answer = eAnswer::None;
};
