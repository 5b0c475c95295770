#pragma once
#include "ui/OverlayView.hpp"
#include "ui/UIBase.hpp"

class CmpLimitedItem;
class KivButton;
class Label;
class Sprite;
struct LimitedShopInst;
struct LimitedShopItemInst;

// A few things for a few days, in the hub's place. Its content is a LimitedShopInst; the tiles show that listing for as
// long as it is open, whatever is bought.
class PopupLimitedShop : public UIBase {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void Tick(float dt) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void Cleanup() override;

private:
    void AddItem(const Ptr<LimitedShopItemInst>& inst);
    Routine TransTopBottomCR(bool in, float moveTime);
    Routine TransStarsCR(bool in, float fadeTime);

    Ref<KivButton> CloseButton_KivButton, Dim_KivButton;
    Ref<Sprite> Dim_Sprite;
    Ref<Widget> ContainerTop_Widget, ContainerBottom_Widget;
    Ref<Transform> Shelf_Transform, Stars_Transform;
    Ref<Label> TimeLeftLabel_Label;
    std::vector<Ref<KivButton>> StarButtons;
    Ptr<LimitedShopInst> InShopInst;
    std::vector<Ref<CmpLimitedItem>> Items;
    Vec3 ContainerTopStartP{0}, ContainerBottomStartP{0};
    OverlayView overlayBefore;
    float UpdateTimer = 0;   // seconds until the countdown is written again
    bool hidesHub = false;
};
