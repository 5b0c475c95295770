#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpUnlockedItem;
class Label;
class TextureWidget;
struct RewardInst;

struct ItemRevealContent {
    Ptr<RewardInst> rewardInst;
    Vec2 pipSpawnPoint{0};   // in the interface's world
    bool isNew = false;
    bool showCardReveal = false;   // light gathers for epic cards, too
};

// One reward at full size. Morvane::ShowItemReveal leads here.
class PopupItemReveal : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    bool HandlesEscapeManually() override { return true; }
    void Tick(float dt) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void Cleanup() override;

private:
    Routine RevealCR();

    Ref<Label> ContinueLabel_Label;
    Ref<Transform> itemPosition_Transform, pipSpawnPoint_Transform;
    Ref<TextureWidget> Rays_TextureWidget;
    Ptr<ItemRevealContent> currentContent;
    Ref<CmpUnlockedItem> cmp;
    bool finished = false;
};
