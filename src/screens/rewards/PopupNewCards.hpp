#pragma once
#include "ui/popups/PopupWindow.hpp"

class Label;
class RaritySparkles;

// Tells that a new arena brings new cards. It needs no content.
class PopupNewCards : public PopupWindow {
public:
    void Tick(float dt) override;
    Routine TransInCR() override;
    void Cleanup() override;

private:
    Ref<Label> TitleLabel_Label, BackLabel_Label;
    Ref<Sprite> Controller_Sprite;
    Ref<RaritySparkles> Sparkles_RaritySparkles;
};
