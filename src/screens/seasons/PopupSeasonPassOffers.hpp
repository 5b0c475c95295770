#pragma once
#include "engine/scene/Component.hpp"
#include "ui/popups/PopupWindow.hpp"

class KivButton;
class Label;
class PriceButton;
class SeasonHero;
class SeasonPassDef;
class Sprite;
struct RewardData;

struct PopupSeasonPassOffersContent {
    int seasonId = 0;
};

// The snippet PassPrice: the foot of one offer.
class SeasonPassPrice : public Component {
public:
    Ref<PriceButton> buyButton;
    Ref<Transform> purchased;
    Ref<Label> noProductInfo;

    void Show(const SeasonPassDef& pass, bool canBuy, std::function<void()> onBuy);
};

// The season's three passes side by side. The page plays what one has brought when the popup has gone.
class PopupSeasonPassOffers : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    void OnClosed() override;

private:
    void Refresh();
    void ShowTopPass(const Ptr<SeasonPassDef>& pass);
    void PurchasePass(const Ptr<SeasonPassDef>& pass);
    void PurchaseForRealMoney(const SeasonPassDef& pass);
    void ConfirmedSeasonPassPurchase(const SeasonPassDef& pass);

    Ref<SeasonPassPrice> RookiePrice_SeasonPassPrice, ProPrice_SeasonPassPrice, VetPrice_SeasonPassPrice;
    Ref<KivButton> RookieSeasonPassIcon_KivButton, ProSeasonPassIcon_KivButton, VetSeasonPassIcon_KivButton,
        ProSeasonBoostIcon_KivButton, VetSeasonBoostIcon_KivButton, VetHero_KivButton, VetChest_KivButton;
    Ref<Transform> VipInfo_Transform;
    Ref<Label> VipAmountLabel_Label, VipLabel_Label, ProSeasonBoostAmountLabel_Label,
        VetSeasonBoostAmountLabel_Label, VetPreviousBoostAmountLabel_Label, VetBuyButtonValueLabel_Label,
        VetHeroAmountLabel_Label, VetHeroHeroName_Label, VetHeroSkinDescriptionLabel_Label,
        VetChestNameLabel_Label, VetChestDescriptionLabel_Label;
    Ref<Sprite> VetHeroPortrait_Sprite, VetChestIcon_Sprite;
    Ref<SeasonHero> HeroAnimation_SeasonHero;
    int seasonId = 0;
    bool madePurchase = false;
    Ptr<RewardData> goods;   // of the bought pass, which are still to be shown
};
