/*
 * Shows one scheduled offer as a popup: a tile per package, the hero found among the rewards with
 * its abilities, and a countdown. ShowPurchasingPopup queues it with the offer's definition and
 * the player's record; SetContent builds tiles and hero from these, and Tick then renews the time
 * through ShowTimeLeft. The tiles have to exist before the first ShowTimeLeft, because an expired
 * offer ends the sale on them. A null _content means there is nothing to show, and shownSeconds
 * holds the number last handled, so clearing it forces a new text.
 */
#include "screens/store/PopupNewTierBundle.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/GameRes.hpp"
#include "content/KivLoc.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/StoreOfferDefs.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/cards/CmpBundleAbility.hpp"
#include "screens/cards/HeroFigure.hpp"
#include "screens/store/CmpHeroPackage.hpp"
#include "screens/store/OfferRules.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/widgets/BundlePicture.hpp"

KV_RECORD(PopupNewTierBundleContent, void, showCinematic)
KV_RECORD(PopupNewTierBundle, PopupWindow, TitleLabel_Label, TimeLabel_Label, NameLabel_Label,
          DescriptionLabel_Label, InfoButton_KivButton, BundleGrid_Grid, AbilityGrid_Grid,
          Stage_BundlePicture, HeroAnimation_HeroFigure, FGPanel_Transform, InfoContainer_Sprite)

constexpr float INFO_CONTAINER_X_OFFSET = 150;   // beyond the screen's edge
constexpr float INFO_SLIDE_SECONDS = 0.2f;
constexpr int PACKAGE_DEPTH = 100;

// That of the last package that has one.
static Ptr<CardDef> HeroCardOf(const PlayerScheduledOfferData& offer) {
    // The break leaves just the inner loop, so inside a package the first hero card counts, while
    // a later package replaces the find. With heroes A and B in the first package and C in the
    // second, the result is C; without C it is A. Null if no package holds a hero.
    Ptr<CardDef> hero;
    for (const auto& package : PackagesOf(offer)) {
        for (const auto& reward : package->rewards) {
            if (reward->rewardType != eRewardType::Card) continue;
            const auto card = KivDefinition::LookupDefinition<CardDef>(reward->defId);
            if (!card || !card->IsHeroCard()) continue;
            hero = card;
            break;
        }
    }
    return hero;
}

void PopupNewTierBundle::ShowPurchasingPopup(const Ptr<IAPOfferDef>& offerDef,
                                             const Ptr<PlayerScheduledOfferData>& offer) {
    // The end moment itself counts as over: with an end time of 1000 the popup is queued at 999,
    // but not at 1000.
    if (IsUsedUp(*offer) || KivApiServer::CurrentUnixTime() >= offer->endTimeUnix) return;
    KivUI::Queue<PopupNewTierBundle>(PopupNewTierBundleContent{offerDef, offer});
}

void PopupNewTierBundle::Refresh() {
    for (const auto& package : _packageComponents) package->Refresh();
    // A purchase changes the label's text but not the seconds left. Forgetting the number lets the
    // next Tick write the new state without waiting for the second to change.
    shownSeconds.reset();
}

void PopupNewTierBundle::ShowInfoPanel(bool show) { SetActiveTo(FGPanel_Transform, show); }

void PopupNewTierBundle::ToggleInfoSlider() {
    // The old slide has to stop first, or two routines would move the same transform. The new one
    // starts at the current position, so a tap in the middle of a slide turns the panel round from
    // where it is.
    GAME::StopCR(_infoContainerCR);
    const bool comes = _infoContainerShowing = !_infoContainerShowing;
    const Ref<Transform> info = InfoContainer_Sprite->transform;
    // SetContent leaves the container inactive, so it is switched on before it moves.
    SetActiveTo(info, true);
    _infoContainerCR = GAME::RunCR(KivCR::Move(
        info, info->LocalPosition(), comes ? _infoContainerShowingPos : InfoContainerOffscreenPos(),
        INFO_SLIDE_SECONDS, comes ? KivUI::curves().hugeOverShoot : KivUI::curves().transOut, !comes));
}

void PopupNewTierBundle::OnCreated() {
    InfoButton_KivButton->clickCallback = [this] { ToggleInfoSlider(); };
    // The laid-out position is the target of the slide and gives the offscreen position its y. It
    // has to be read before SetContent first moves the container away.
    _infoContainerShowingPos = InfoContainer_Sprite->transform->LocalPosition();
}

void PopupNewTierBundle::SetContent(const UIContent& content) {
    _content = content.As<PopupNewTierBundleContent>();
    // Content that lacks either half is dropped whole, so the other methods need to test _content
    // alone before they use both pointers.
    if (_content && !(_content->offerDef && _content->playerOfferData)) _content = nullptr;
    // Puts the panel back to closed without a slide, also when there is no content. A slide left
    // from the previous offer would otherwise carry on and move it away from the offscreen
    // position.
    GAME::StopCR(_infoContainerCR);
    _infoContainerShowing = false;
    InfoContainer_Sprite->transform->SetLocalPosition(InfoContainerOffscreenPos());
    SetActiveTo(InfoContainer_Sprite, false);
    ShowInfoPanel(true);
    if (!_content) return;
    CreateOfferComponents();
    SetRuvududoDetails();
    TitleLabel_Label->SetText(KivLoc::GetText(_content->offerDef->titleToken));
    Stage_BundlePicture->Show(eAssetBundleType::store, _content->offerDef->bgName);
    // A new offer may have exactly as many seconds left as the number kept from the old one;
    // without the reset ShowTimeLeft would then return early and leave the old text.
    shownSeconds.reset();
    ShowTimeLeft();
}

void PopupNewTierBundle::Init() {
    PopupWindow::Init();
    instance = this;
    closeWithEscape = true;
}

void PopupNewTierBundle::Tick(float dt) {
    PopupWindow::Tick(dt);
    if (_content) ShowTimeLeft();
}

void PopupNewTierBundle::Cleanup() {
    instance = nullptr;
    KivCmp::CleanupKivCmpList(_packageComponents);
    KivCmp::CleanupKivCmpList(_abilityComponents);
    HeroAnimation_HeroFigure->Clear();
}

void PopupNewTierBundle::CreateOfferComponents() {
    KivCmp::CleanupKivCmpList(_packageComponents);
    for (const auto& package : PackagesOf(*_content->playerOfferData)) {
        const auto tile = CmpHeroPackage::Spawn(BundleGrid_Grid->transform);
        // The size is read before push_back, so the tiles get the places 0, 1, 2 and so on, in the
        // order of PackagesOf.
        tile->SetContent(_content->playerOfferData, _content->offerDef, package,
                         int(_packageComponents.size()));
        tile->SetDepthOffset(PACKAGE_DEPTH);
        _packageComponents.push_back(tile);
    }
    BundleGrid_Grid->Reposition();
}

void PopupNewTierBundle::SetRuvududoDetails() {
    const auto heroCard = HeroCardOf(*_content->playerOfferData);
    // The button opens the hero's details, so an offer without a hero card has none.
    SetActiveTo(InfoButton_KivButton, bool(heroCard));
    if (heroCard) ShowBundle(*heroCard);
}

void PopupNewTierBundle::ShowBundle(const CardDef& heroCard) {
    HeroAnimation_HeroFigure->Show(heroCard.id,
                                   PlayerManager::GetEquippedSkinNameForHeroCardDefId(heroCard.id),
                                   eRiridArivationType::ScreenBundle);
    NameLabel_Label->SetText(heroCard.Name());
    DescriptionLabel_Label->SetText(heroCard.Desc());
    KivCmp::CleanupKivCmpList(_abilityComponents);
    const auto hero = KivDefinition::LookupDefinition<RuvududoDef>(heroCard.typeDefId);
    // Without a hero definition the figure, name and description still stand, and the ability grid
    // stays empty.
    if (!hero) return;
    for (const auto& ability : hero->AbilitiesWithButtons()) {
        _abilityComponents.push_back(CmpBundleAbility::Spawn(AbilityGrid_Grid->transform));
        _abilityComponents.back()->SetContent(*ability);
    }
    AbilityGrid_Grid->Reposition();
}

void PopupNewTierBundle::ShowTimeLeft() {
    const PlayerScheduledOfferData& offer = *_content->playerOfferData;
    const int seconds = KivApiServer::GetSecondsUntil(offer.endTimeUnix);
    // The exchange stores the new number and compares the old one, so the texts below are made
    // once per changed second and not in every frame. After a reset the old value is empty, which
    // equals no number.
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    // Comes before the test for the end, so an offer that is bought up reads as purchased even
    // after its time has run out.
    if (IsUsedUp(offer)) return TimeLabel_Label->SetText(KivLoc::GetText("ui_offer_purcahsed"));
    // Zero still shows as time left; the sale ends on the tiles from -1 on.
    if (seconds < 0) {
        for (const auto& package : _packageComponents) package->EndSale();
        return TimeLabel_Label->SetText(KivLoc::GetText("ui_bundle_popup_expired"));
    }
    TimeLabel_Label->SetText(TextWith("ui_bundle_popup_time_left", "{TIMESPAN}",
                                      ToTimeLeftString(TimeSpan::FromSeconds(seconds))));
}

Vec3 PopupNewTierBundle::InfoContainerOffscreenPos() const {
    // Half the width is taken off as well as the margin, to bring the whole container past the
    // left edge. With that edge at -960 and a width of 600, x is -960 - 300 - 150 = -1410.
    const float x = KivUICoordinates::LocalMidLeft().x - float(InfoContainer_Sprite->Width()) / 2;
    return {x - INFO_CONTAINER_X_OFFSET, _infoContainerShowingPos.y, 0};
}
