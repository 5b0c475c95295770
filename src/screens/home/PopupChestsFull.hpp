#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/UIBase.hpp"

class CmpChestSlot;
class KivButton;
class Sprite;
struct ChestInst;

struct PopupChestsFullContent {
    Ptr<ChestInst> chest;   // ready to be opened
    std::function<void()> clickedNo;
};

// All places for chests are taken when the player goes to battle: one can be opened first.
class PopupChestsFull : public UIBase {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    enum class eAnswer { None, Open, PlayAnyway };
    std::function<void()> CloseWith(eAnswer answer);
    static Routine OpenChestCR(Ref<CmpChestSlot> slot);

    Ref<Sprite> Dim_Sprite, ChestIcon_Sprite;
    Ref<KivButton> Dim_KivButton, yesButton_KivButton, noButton_KivButton, exitButtonBacking_KivButton;
    Ptr<PopupChestsFullContent> content;
    eAnswer answer = eAnswer::None;
};
