/*
 * Declares the popup that sells levels of a season and its chest. The season comes in as content,
 * the chest is looked up from it at each refresh, and both prices are computed on demand from
 * these two.
 */
#pragma once
#include "ui/popups/PopupWindow.hpp"

class ChestDef;
class KivButton;
class Label;
class SeasonDef;
class Sprite;

struct PopupSeasonShopContent {
    Ptr<SeasonDef> seasonDef;
};

// Sells levels of the season, and its chest.
class PopupSeasonShop : public PopupWindow {
public:
    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    void OnClosed() override;

    void Refresh();
    void PurchaseTierBoost();
    void PurchaseSeasonChest();
    void ShowChestDetails();

private:
    void RefreshBoost();
    void RefreshChest();
    int BoostPrice() const;
    int ChestPrice() const;
    void SetWaiting(bool waits) override;
    void ConfirmedChestPurchase();

    Ref<KivButton> BoostButton_KivButton, BoostIcon_KivButton, ChestButton_KivButton, ChestIcon_KivButton;
    Ref<Label> BoostSubTitle_Label, BoostGemCostLabel_Label, BoostGemSaleCostLabel_Label, ChestSubTitle_Label,
        ChestGemCostLabel_Label, ChestGemSaleCostLabel_Label;
    Ref<Transform> BoostSaleContainer_Transform, ChestSaleContainer_Transform,
        BoostCanPurchaseContainer_Transform, BoostMaxLevelContainer_Transform, ChestOffer_Transform;
    Ref<Sprite> ChestIcon_Sprite, ChestGemIcon_Sprite, ChestGemSaleIcon_Sprite;
    Ptr<SeasonDef> season;
    // Null until the first refresh, and for a season whose chest is unknown.
    Ptr<ChestDef> chest;
    // Tick compares these with fresh prices and refreshes when either differs.
    std::pair<int, int> shownPrices;   // of a boost, of the chest
    // Empty means that nothing was bought, while 0 means a purchase that brought no points.
    std::optional<int> boughtPoints;   // fly when the popup has gone
};
