#pragma once
#include "screens/team/ScreenLevelUp.hpp"
#include "ui/popups/PopupWindow.hpp"

class CardDef;
class CmpUnitAttributeDisplay;
class CmpUnitRosterPortrait;
class Grid;
class KivButton;
class Label;
class Sprite;
class UIContent;
class TextureWidget;
struct CardInst;

struct PopupCardDetailsRequest {
    Ptr<CardInst> card;   // none when the player lacks it
    Ptr<CardDef> cardDef;
    std::function<void()> onLevelUpClose, onLevelUpStart, onUpgradeClick, onUseCallback;
    bool hideUpgradeButton = false, showUseButton = false;
};

// A card with its values, and what its next level costs and brings.
class PopupCardDetails : public PopupWindow {
public:
    static inline Ref<PopupCardDetails> instance;
    bool levelUpOnClose = false;
    Ref<KivButton> UpgradeButtonFG_KivButton, UseButtonFG_KivButton;

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    bool CanCloseWithEscape() override;
    Routine TransInCR() override;
    void Cleanup() override;
    void OnClosed() override;

private:
    void RestoreOverlay() override;
    void ShowTexts(const CardDef& card);
    bool OfferUpgrade(const CardDef& card);
    void ShowValues(const CardDef& card, bool withGains);
    void OnUpgradeClick();
    void OnUpgradeAnswer(bool success);
    void OnUseClick();

    Ref<Label> unitNameLabel_Label, descriptionLabel_Label, rarityTypeLabel_Label, foundTypeLabel_Label,
        familyTypeLabel_Label, XPAmount_Label, UpgradeButtonAmountLabel_Label, WCAmountLabel_Label;
    Ref<Transform> rosterDock_Transform, familyLabel_Transform, maxLevelLabel_Transform,
        UpgradeButton_Transform, Price_Transform, StarLeft_Transform, StarRight_Transform;
    Ref<Sprite> WCIcon_Sprite, familyIcon_Sprite;
    Ref<TextureWidget> Rays_TextureWidget;
    Ref<Grid> attributeGrid_Grid, ButtonGrid_Grid;

    Ptr<PopupCardDetailsRequest> request;
    LevelUpContent levelUp;   // as it will be when the server agrees
    int cost = 0;
    Ref<CmpUnitRosterPortrait> _roster;
    std::vector<Ref<CmpUnitAttributeDisplay>> attributes;
};
