/*
 * Declares the popup that shows a card's details and the request that opens it. The request says
 * which card to show, which buttons to offer and whom to call back; the popup keeps it until the
 * next SetContent and gathers in levelUp what the level-up screen will need.
 */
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
struct CardInfo_t;
struct CardInst;

struct PopupCardDetailsRequest {
    Ref<SceneProp> sceneProp;   // that shows the card in the hub, if one does
    Ptr<CardInst> card;         // none when the player lacks it
    Ptr<CardDef> cardDef;
    // onUpgradeClick runs once the price can be paid, before the request is sent; onLevelUpStart
    // just before the level-up screen opens; onUseCallback after the popup has been told to close.
    // onLevelUpClose is not called here but handed on in levelUp.
    std::function<void()> onLevelUpClose, onLevelUpStart, onUpgradeClick, onUseCallback;
    bool hideUpgradeButton = false, showUseButton = false;
};

// A card with its values, and what its next level costs and brings.
class PopupCardDetails : public PopupWindow {
public:
    static inline Ref<PopupCardDetails> instance;
    Ref<KivButton> UpgradeButtonFG_KivButton, WCUpgradeButtonFG_KivButton, UseButtonFG_KivButton;

    Ref<KivButton> OfferedUpgradeButton() const;   // with wildcards, or for coins alone

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    bool CanCloseWithEscape() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void Cleanup() override;

private:
    void RestoreOverlay() override;
    void ShowTexts(const CardDef& card);
    void ShowPortrait(const Ptr<CardDef>& card);
    bool OfferUpgrade(const CardDef& card, const CardInfo_t& info);
    void HideUpgradeButtons();
    void ShowValues(const CardDef& card, bool withGains);
    void OnUpgradeClick();
    void OnUpgradeAnswer(bool success);
    void OnUseClick();
    void ShowLevelUpScreen();

    Ref<Label> unitNameLabel_Label, descriptionLabel_Label, rarityTypeLabel_Label, foundTypeLabel_Label,
        familyTypeLabel_Label, XPAmount_Label, UpgradeButtonAmountLabel_Label,
        WCUpgradeButtonAmountLabel_Label, WCUpgradeButtonWCAmountLabel_Label;
    Ref<Transform> rosterDock_Transform, familyLabel_Transform, foundLabel_Transform, maxLevelLabel_Transform,
        UpgradeButton_Transform, WildcardUpgradeButton_Transform, XPContainer_Transform, StarLeft_Transform,
        StarRight_Transform;
    Ref<Sprite> WCUpgradeButtonWCIcon_Sprite, familyIcon_Sprite, Paper_Sprite;
    Ref<TextureWidget> Rays_TextureWidget;
    Ref<Grid> attributeGrid_Grid, ButtonGrid_Grid;

    Ptr<PopupCardDetailsRequest> request;
    LevelUpContent levelUp;   // as it will be when the server agrees
    // Set by OnUpgradeAnswer before it closes the popup; tells the closing steps that the level-up
    // screen comes next.
    bool levelUpOnClose = false;
    // In soft currency; OfferUpgrade sets it before an upgrade button can be seen.
    int cost = 0;
    Ref<CmpUnitRosterPortrait> _roster;
    // Spawned by ShowValues, one for each value, and given back in Cleanup.
    std::vector<Ref<CmpUnitAttributeDisplay>> attributes;
};
