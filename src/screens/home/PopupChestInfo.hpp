#pragma once
#include "ui/popups/PopupWindow.hpp"

class ChestDef;
class Grid;
class KivCmp;
class Label;
class RaritySparkles;
class TextureWidget;
struct ChestInst;
struct ParticleEffectArgs;
struct RewardInst;

RewardInst WildcardsOf(const ChestDef& chest);   // those that it surely holds

struct ChestInfoContent {
    Ptr<ChestInst> inst;   // one that the player holds, or else
    Ptr<ChestDef> def;
    std::function<void()> onPurchaseClick;   // none: the held chest is finished with gems
    bool showPurchaseButton = true;
    std::function<void()> closeCallback;
    int overrideCost = 0;
    int seasonId = -1;
};

// What a chest can hold, and what it costs to open it now.
class PopupChestInfo : public PopupWindow {
public:
    static inline Ref<PopupChestInfo> instance;
    bool openingChest = false;   // it closes because the chest was bought: the overlay stays as it is

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void OnClosed() override;
    void Cleanup() override;

protected:
    void RestoreOverlay() override;

private:
    void AddRows(int tier);
    void UpdateChestCost();
    void PurchaseClick();
    void ShowWildCardDescPopup();
    const ParticleEffectArgs* Burst() const;

    Ref<Sprite> ChestIcon_Sprite, ChestBacking_Sprite, CurrencyIcon_Sprite, WildcardIcon_Sprite;
    Ref<TextureWidget> RayBack_TextureWidget;
    Ref<RaritySparkles> Sparkles_RaritySparkles;
    Ref<Label> TitleLabel_Label, ArenaLabel_Label, CanContainLabel_Label, WildCardLabel_Label,
        CostLabel_Label;
    Ref<Transform> ArenaBacking_Transform, BuyButtonContainer_Transform, BuyButtonCostContainer_Transform,
        OpenNow_Transform, Rarities_Transform;
    Ref<Grid> CurrencyGrid_Grid, OtherGrid_Grid;
    Ref<KivButton> BuyButton_KivButton, WildCardInfo_KivButton;
    Ptr<ChestInfoContent> currentContent;
    Ptr<ChestDef> currentChestDef;
    std::vector<Ref<KivCmp>> rows;   // amounts, then rarities
};
