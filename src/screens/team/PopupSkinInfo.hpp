#pragma once
#include "ui/popups/PopupWindow.hpp"

class CardDef;
class CardPicture;
class Grid;
class HeroFigure;
class KivButton;
class Label;
class PriceButton;
class SkinDef;
class UIContent;

struct PopupSkinInfoContent {
    int skinDefId = 0;
    int slotIndex = -1;   // of the daily store; below 0 it is only shown
    bool hideTime = false;
    std::function<void()> onPurchase;
};

// A hero in an outfit, which can be bought here and put on.
class PopupSkinInfo : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void Tick(float dt) override;

private:
    void ShowButtons();
    void ClickedOnCard();
    void PurchasePostCurrencyCheck();   // the price buttons have seen to the balance
    void PurchaseDailySkin(bool purchaseCard);
    void OnPurchased();
    void Equip();
    Routine FlashAndCloseCR();

    Ref<Label> TitleLabel_Label, SkinLabel_Label, DescriptionLabel_Label, CardDescriptionLabel_Label,
        TimeLabel_Label;
    Ref<PriceButton> BuyButton_PriceButton, BuyWithCardButton_PriceButton;
    Ref<KivButton> EquipButton_KivButton, HeroFrame_KivButton;
    Ref<CardPicture> HeroFrame_CardPicture;
    Ref<Grid> ButtonGrid_Grid;
    Ref<HeroFigure> HeroAnimation_HeroFigure;

    Ptr<PopupSkinInfoContent> _content;
    Ptr<SkinDef> _skinDef;
    Ptr<CardDef> def;   // of the hero
    int secondsShown = -1;
};
