#pragma once
#include "ui/popups/PopupWindow.hpp"

class Label;

struct PopupCollectIdleCrownsContent {
    int numIdleCrowns = 0;
};

// The crowns that have gathered while the player was away. Collected, they go into the chests.
class PopupCollectIdleCrowns : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;

private:
    void OnDimClicked() override { CollectClicked(); }
    void CollectClicked();

    Ref<Label> MessageLabel_Label;
    Ref<KivButton> CollectButton_KivButton;
};
