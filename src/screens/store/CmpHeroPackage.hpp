/*
 * Holds the widgets of one package tile and the definitions it was last filled with. Spawn comes
 * first and SetContent next; after that Refresh can redraw at will from the stored pointers.
 */
#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

// The header names these types just as arguments of Ptr and Ref, so declarations are enough here.
class CardDef;
class CardPicture;
class ChestDef;
class Grid;
class IAPHeroPackageDef;
class IAPOfferDef;
class KivButton;
class Label;
class RaritySparkles;
class Sprite;
struct PlayerScheduledOfferData;

// One package of a hero's offer: cards of the hero, a chest, gems and coins, for money.
class CmpHeroPackage : public KivCmp {
public:
    static Ref<CmpHeroPackage> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<PlayerScheduledOfferData>& playerScheduledOfferData,
                    const Ptr<IAPOfferDef>& offerDef, const Ptr<IAPHeroPackageDef>& packageDef, int index);
    void Refresh();
    void EndSale();
    void Destroy() override;

private:
    void OnFirstSpawn() override;
    void ShowStock();
    void ShowHeroCards();
    void ShowCurrencies();
    void ShowChest();
    void OpenChestDetails();
    void OpenHeroDetails();
    void PurchaseButtonClicked();

    // The widgets are listed under the same names in the KV_RECORD of the source file, so a
    // renamed field has to be renamed there too.
    Ref<KivButton> PurchaseButton_KivButton, HeroFrame_KivButton, ChestIcon_KivButton;
    Ref<CardPicture> HeroFrame_CardPicture;
    Ref<Sprite> ChestIcon_Sprite, ShardIcon_Sprite, CoinIcon_Sprite;
    Ref<Label> TitleLabel_Label, ValueLabel_Label, CostLabel_Label, HeroAmountLabel_Label, ShardLabel_Label,
        CoinLabel_Label, LeftLabel_Label;
    Ref<Transform> Level1Backing_Transform, Level2Backing_Transform, Level3Backing_Transform,
        SoldOutBacking_Transform, SoldOutCheckMark_Transform, ValueContainer_Transform,
        ChestBackingSprite_Transform, StarIcon_Transform, ShardContainer_Transform, GoldContainer_Transform;
    Ref<Grid> CurrencyGrid_Grid;
    Ref<RaritySparkles> Sparkles_RaritySparkles;

    Ptr<PlayerScheduledOfferData> _playerScheduledOfferData;
    Ptr<IAPOfferDef> _offerDef;
    Ptr<IAPHeroPackageDef> _packageDef;
    // This and heroCard are derived from _packageDef at each refresh. Null means that there is
    // nothing to explain, and a tap does nothing.
    Ptr<ChestDef> _chestDef;
    Ptr<CardDef> heroCard;
    int _index = 0;   // its place in the popup
    // Written by ShowStock alone; the other methods read it.
    bool soldOut = false;
};
