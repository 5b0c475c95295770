#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class BundlePicture;
class CmpIAPCurrency;
class CountdownLabel;
class Grid;
class HeroFigure;
class IAPOfferDef;
class IAPValueBundleDef;
class KivButton;
class Label;
class Sprite;
struct PlayerScheduledOfferData;

// The tile of an offer: a value bundle, which a tap buys, or a hero, whose packages a tap shows.
class CmpOffer : public KivCmp {
public:
    Ptr<IAPOfferDef> offerDef;

    static Ref<CmpOffer> Spawn(const Ref<Transform>& parent);
    void SetContent(const Ptr<IAPOfferDef>& def, const Ptr<PlayerScheduledOfferData>& playerOfferData);
    void SetContent(const Ptr<PlayerScheduledOfferData>& playerOfferData);
    void ShowStock();   // as the record has it, into which purchases are merged
    void Tick(float dt);
    void FadeSkeleton(bool fadeIn);

private:
    void OnFirstSpawn() override;
    void ShowValueBundle();
    void ShowHero();
    void SetSavingLabel(int percent);   // hidden below 1
    void OnBundleClicked();
    void PurchaseButtonClicked();

    Ref<Sprite> Frame_Sprite;
    Ref<KivButton> BgImage_KivButton;
    Ref<BundlePicture> BgImage_BundlePicture;
    Ref<Label> Title_Label, Descriptor_Label, InfoLabel_Label, ValueLabel_Label, QuantityLeftValue_Label,
        NoProductInfoLabel_Label;
    Ref<Transform> InfoButton_Transform, NoProductInfoContainer_Transform, ValueContainer_Transform,
        TimeLeftContainer_Transform, QuantityLeftContainer_Transform, PurchasedContainer_Transform;
    Ref<CountdownLabel> TimeLeftValue_CountdownLabel;
    Ref<Grid> ValueBundleContainer_Grid;
    Ref<HeroFigure> HeroAnimation_HeroFigure;

    Ptr<PlayerScheduledOfferData> _playerOfferData;
    Ptr<IAPValueBundleDef> _iapValueBundle;
    std::vector<Ref<CmpIAPCurrency>> _valueBundleCmps;
};
