#pragma once
#include "engine/core/Routine.hpp"
#include "ui/popups/PopupWindow.hpp"
#include <optional>

class BundlePicture;
class CardDef;
class CmpBundleAbility;
class CmpHeroPackage;
class Grid;
class HeroFigure;
class IAPOfferDef;
class Label;
struct PlayerScheduledOfferData;

struct PopupNewTierBundleContent {
    Ptr<IAPOfferDef> offerDef;
    Ptr<PlayerScheduledOfferData> playerOfferData;
    bool showCinematic = true;
};

// The offer of a hero: the hero, what the hero can do, and the packages of the player's spend tier.
class PopupNewTierBundle : public PopupWindow {
public:
    static inline Ref<PopupNewTierBundle> instance;   // while it is shown

    // Once more after a package's chest, whose screen has closed the popup; not when the offer is over.
    static void ShowPurchasingPopup(const Ptr<IAPOfferDef>& offerDef,
                                    const Ptr<PlayerScheduledOfferData>& offer);

    void Refresh();
    void ShowInfoPanel(bool show);
    void ToggleInfoSlider();

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void Tick(float dt) override;
    void Cleanup() override;

private:
    void CreateOfferComponents();
    void SetRuvududoDetails();
    void ShowBundle(const CardDef& heroCard);
    void ShowTimeLeft();
    Vec3 InfoContainerOffscreenPos() const;

    Ref<Label> TitleLabel_Label, TimeLabel_Label, NameLabel_Label, DescriptionLabel_Label;
    Ref<KivButton> InfoButton_KivButton;
    Ref<Grid> BundleGrid_Grid, AbilityGrid_Grid;
    Ref<BundlePicture> Stage_BundlePicture;
    Ref<HeroFigure> HeroAnimation_HeroFigure;
    Ref<Transform> FGPanel_Transform;
    Ref<Sprite> InfoContainer_Sprite;

    Ptr<PopupNewTierBundleContent> _content;
    std::vector<Ref<CmpHeroPackage>> _packageComponents;
    std::vector<Ref<CmpBundleAbility>> _abilityComponents;
    Vec3 _infoContainerShowingPos{0};
    RoutineHandle _infoContainerCR;
    bool _infoContainerShowing = false;
    std::optional<int> shownSeconds;
};
