#pragma once
#include "ui/KivCmp.hpp"

class KivButton;
class Label;
class Sprite;
class UILiveEffect;

// One value of a card, 350 x 66: its name, what it is, and what the next level adds.
class CmpUnitAttributeDisplay : public KivCmp {
public:
    struct Content {
        std::string iconName, label, value, addedAmount;
        std::string tapText;   // floats up when the row is tapped
        int order = 0;
        bool suppressAddedAmount = false, showUpgradeGlow = false;
    };
    int displayOrder = 0;

    static Ref<CmpUnitAttributeDisplay> Spawn(const Ref<Transform>& parent);
    void SetContent(const Content& content);
    void SetHeight(int height);   // lower, where many must fit

protected:
    void OnFirstSpawn() override;

private:
    void BackingClicked();

    Ref<KivButton> backing_KivButton;
    Ref<Sprite> backing_Sprite, UpgradeGlow_Sprite, UpgradeRing_Sprite, attributeIcon_Sprite;
    Ref<UILiveEffect> UpgradeGlow_UILiveEffect;
    Ref<Label> label_Label, amountLabel_Label, addedAmountLabel_Label;
    std::string tapScrollText;
};
