/*
 * Declares a popup that offers a season's three passes, and the small entry component that shows
 * each one as a price or as bought. The content carries only a season id, while the purchase
 * methods pass the pass definitions about, with separate paths for real money and for gems. The
 * popup itself remembers the season's id and whether a purchase was made.
 */
#pragma once
#include "engine/scene/Component.hpp"
#include "ui/popups/PopupWindow.hpp"

class KivButton;
class Label;
class PriceButton;
class HeroFigure;
class SeasonPassDef;
class Sprite;
struct RewardData;

struct PopupSeasonPassOffersContent {
    int seasonId = 0;
};

// One of the three offers: its price, or the look of one that was bought.
class SeasonPassEntry : public Component {
public:
    Ref<PriceButton> buyButton;
    Ref<Transform> purchased, backingPurchased;   // the top pass has no such backing
    Ref<Label> noProductInfo;

    // The entry is handed its purchase as a callback, so it need not know the currency or the
    // popup it sits in.
    void Show(const SeasonPassDef& pass, bool canBuy, std::function<void()> onBuy);
};

// The season's three passes side by side. The page plays what one has unlocked when the popup has gone.
class PopupSeasonPassOffers : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    void OnClosed() override;

    void Refresh();
    void PurchasePass(const Ptr<SeasonPassDef>& pass);
    // Static, like the one below, so that it can be called without an open offers popup.
    static void ShowSeasonPassInfoPopup();
    static void ShowSPBonusInfoPopup(float spMultiplier);

private:
    void ShowTopPass(const SeasonPassDef& pass);
    void ShowHero(const SeasonPassDef& pass);
    void ShowChest(const SeasonPassDef& pass);

    void PurchaseFirstPass(const Ptr<SeasonPassDef>& pass);
    void PurchaseForRealMoney(const SeasonPassDef& pass);
    void PurchaseForGems(const Ptr<SeasonPassDef>& pass);
    void ConfirmedSeasonPassPurchase(const SeasonPassDef& pass);
    void ShowGoods(const Ptr<RewardData>& goods);
    // Static, with the popup passed as a Ref by value: a coroutine copies its parameters into its
    // frame, whereas a member coroutine would hold a bare this across its waits. The goods stay
    // alive through their Ptr in the same way.
    static Routine DelayedClose(Ref<PopupSeasonPassOffers> popup, Ptr<RewardData> goods);

    Ref<SeasonPassEntry> Rookie_SeasonPassEntry, Pro_SeasonPassEntry, Vet_SeasonPassEntry;
    Ref<KivButton> RookieSeasonPassIcon_KivButton, ProSeasonPassIcon_KivButton, VetSeasonPassIcon_KivButton,
        ProSeasonBoostIcon_KivButton, VetSeasonBoostIcon_KivButton, VetHeroFrame_KivButton,
        VetChest_KivButton;
    Ref<Transform> VipInfo_Transform, NoVipInfo_Transform, VetHeroSkin_Transform, VetHeroName_Transform,
        VetPreviousBoost_Transform, VetSavings_Transform;
    Ref<Label> VipAmountLabel_Label, VipLabel_Label, ProSeasonBoostAmountLabel_Label, ProGoodsLabel_Label,
        VetGoodsLabel_Label, VetSeasonBoostAmountLabel_Label, VetPreviousBoostAmountLabel_Label,
        VetBuyButtonValueLabel_Label, VetHeroAmountLabel_Label, VetHeroHeroName_Label,
        VetHeroSkinHeroName_Label, VetHeroSkinName_Label, VetHeroSkinDescriptionLabel_Label,
        VetChestNameLabel_Label, VetChestDescriptionLabel_Label;
    Ref<Sprite> VetHeroPortrait_Sprite, VetChestIcon_Sprite;
    Ref<HeroFigure> HeroAnimation_HeroFigure;
    int seasonId = 0;
    bool madePurchase = false;
};
