/*
 * Shows a scheduled offer as a tile, either as a value bundle with its rewards and price or as a
 * hero with an animated figure. SetContent clears what the last offer left, fills in the part for
 * the offer's kind, and then lets ShowStock and Tick set what depends on stock, store and time.
 * ShowStock can be called alone after a purchase, and Tick has to go on running to keep the time
 * and the figure right. A tap buys a bundle directly, while a hero opens a popup.
 */
#include "screens/store/CmpOffer.hpp"
#include "account/KivApiServer.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/GameRes.hpp"
#include "content/KivLoc.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/StoreOfferDefs.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/HubState.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/cards/HeroFigure.hpp"
#include "screens/store/CmpIAPCurrency.hpp"
#include "screens/store/OfferPurchase.hpp"
#include "screens/store/OfferRules.hpp"
#include "screens/store/PopupNewTierBundle.hpp"
#include "screens/store/StoreTile.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/widgets/BundlePicture.hpp"
#include "ui/widgets/CountdownLabel.hpp"

KV_RECORD(CmpOffer, KivCmp, Frame_Sprite, BgImage_KivButton, BgImage_BundlePicture, Title_Label,
          Descriptor_Label, InfoLabel_Label, ValueLabel_Label, QuantityLeftValue_Label,
          NoProductInfoLabel_Label, InfoButton_Transform, NoProductInfoContainer_Transform,
          ValueContainer_Transform, TimeLeftContainer_Transform, QuantityLeftContainer_Transform,
          PurchasedContainer_Transform, TimeLeftValue_CountdownLabel, ValueBundleContainer_Grid,
          HeroAnimation_HeroFigure)

constexpr size_t REWARD_PLACES = 3;                  // more rewards shrink to fit
constexpr Color UNDER_VEIL{0.5f, 0.42f, 0.66f, 1};   // the hero is drawn above all of the tile

Ref<CmpOffer> CmpOffer::Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpOffer>(parent); }

// The kind of offer is looked up at the tap and not here, because SetContent may give the same
// tile another offer later.
void CmpOffer::OnFirstSpawn() {
    BgImage_KivButton->clickCallback = [this] {
        offerDef->offerType == eIAPOfferType::Hero ? OnBundleClicked() : PurchaseButtonClicked();
    };
}

void CmpOffer::SetContent(const Ptr<IAPOfferDef>& def, const Ptr<PlayerScheduledOfferData>& playerOfferData) {
    CleanupKivCmpList(_valueBundleCmps);
    // exchange returns the previous definition. The same offer filled in again keeps its figure,
    // and ShowHero then leaves the running animation alone instead of starting it over.
    if (std::exchange(offerDef, def) != def) HeroAnimation_HeroFigure->Clear();
    _playerOfferData = playerOfferData;
    // Stays null for a hero and for a bundle that isn't found, and PurchaseButtonClicked then does
    // nothing.
    _iapValueBundle = nullptr;
    BgImage_BundlePicture->Show(eAssetBundleType::store, def->bgName);
    Title_Label->SetText(KivLoc::GetText(def->titleToken));
    NoProductInfoLabel_Label->SetText(KivPlatform::Instance().GetNoProductInfoText());
    TimeLeftValue_CountdownLabel->CountTo(playerOfferData->endTimeUnix);
    // Each kind fills only some of these labels, so texts of the previous offer would otherwise
    // remain.
    Descriptor_Label->SetText("");
    InfoLabel_Label->SetText("");
    SetSavingLabel(0);
    def->offerType == eIAPOfferType::Hero ? ShowHero() : ShowValueBundle();
    // Comes after the part for the kind, which may have switched the savings on; a sold out offer
    // has to hide them again.
    ShowStock();
    // Sets the time and the figure at once instead of leaving them wrong until the next tick.
    Tick(0);
}

void CmpOffer::SetContent(const Ptr<PlayerScheduledOfferData>& playerOfferData) {
    SetContent(DefOf(*playerOfferData), playerOfferData);
}

void CmpOffer::ShowValueBundle() {
    _iapValueBundle = KivDefinition::LookupDefinition<IAPValueBundleDef>(offerDef->offerTypeDefId);
    if (!_iapValueBundle) return;
    const IAPValueBundleDef& bundle = *_iapValueBundle;
    Descriptor_Label->SetText(KivLoc::GetText(bundle.description_token));
    Grid& row = *ValueBundleContainer_Grid;
    for (const auto& reward : bundle.rewards) {
        _valueBundleCmps.push_back(CmpIAPCurrency::Spawn(row.transform));
        _valueBundleCmps.back()->SetContentForRewardInst(reward, bundle.suppressNames);
    }
    // Up to three rewards keep full size; five are scaled to 3/5, or 0.6, so that the row stays as
    // wide as three.
    row.transform->SetLocalScale(
        Vec3(float(REWARD_PLACES) / float(std::max(bundle.rewards.size(), REWARD_PLACES))));
    row.Reposition();
    KivIAPPlatform::ShowPrice(InfoLabel_Label, bundle.identifier);
    // A savings text of its own wins over the percentage, and is shown even if the percentage is
    // 0.
    if (bundle.savingsToken.empty()) return SetSavingLabel(bundle.savingPercent);
    SetActiveTo(ValueContainer_Transform, true);
    ValueLabel_Label->SetText(KivLoc::GetText(bundle.savingsToken));
}

// Shows the highest saving among the packages: 20, 45 and 30 give 45. Without packages, or with no
// saving in them, best stays 0 and the label is hidden.
void CmpOffer::ShowHero() {
    InfoLabel_Label->SetText(KivLoc::GetText("ui_common_more_info"));
    int best = 0;
    for (const auto& package : PackagesOf(*_playerOfferData)) best = std::max(best, package->savingPercent);
    SetActiveTo(ValueContainer_Transform, best > 0);
    ValueLabel_Label->SetText(TextWith("ui_bundle_savings_up_to", "{PERCENT}", std::to_string(best)));
    const auto hero = HeroOfferOf(*_playerOfferData);
    if (hero && !HeroAnimation_HeroFigure->HasHero())
        HeroAnimation_HeroFigure->Show(hero->heroCardId, "", eRiridArivationType::BundleIdle, true);
}

void CmpOffer::SetSavingLabel(int percent) {
    SetActiveTo(ValueContainer_Transform, percent > 0);
    ValueLabel_Label->SetText(SavingText(percent));
}

// Sold out goes before everything else. Otherwise the info button or the notice about missing
// products shows, depending on whether the platform's store is ready. The number left appears from
// two upwards, so a single remaining purchase isn't counted out.
void CmpOffer::ShowStock() {
    const PlayerScheduledOfferData& offer = *_playerOfferData;
    const bool soldOut = IsSoldOut(offer), hasStore = KivIAPPlatform::IsInitialized();
    SetActiveTo(QuantityLeftContainer_Transform, offer.purchasesLeft > 1 && !soldOut);
    QuantityLeftValue_Label->SetText(std::to_string(offer.purchasesLeft));
    SetActiveTo(PurchasedContainer_Transform, soldOut);
    SetActiveTo(InfoButton_Transform, hasStore && !soldOut);
    SetActiveTo(NoProductInfoContainer_Transform, !hasStore && !soldOut);
    // This only hides. Bringing the savings back takes a new SetContent, which knows whether there
    // are any.
    if (soldOut) SetActiveTo(ValueContainer_Transform, false);
    HeroAnimation_HeroFigure->SetTint(soldOut ? UNDER_VEIL : Color::WHITE);
}

void CmpOffer::Tick(float) {
    // Ticks may come before the first SetContent.
    if (!_playerOfferData) return;
    const PlayerScheduledOfferData& offer = *_playerOfferData;
    // The time stays up through second 0 and disappears once the end has passed.
    SetActiveTo(TimeLeftContainer_Transform, KivApiServer::GetSecondsUntil(offer.endTimeUnix) >= 0);
    // No panel clips a skeleton.
    SetActiveTo(HeroAnimation_HeroFigure, HeroAnimation_HeroFigure->HasHero() && Frame_Sprite->IsVisible());
}

void CmpOffer::FadeSkeleton(bool fadeIn) { HeroAnimation_HeroFigure->Fade(fadeIn); }

// Taps are dropped while the hub doesn't take them, so no popup is queued then.
void CmpOffer::OnBundleClicked() {
    if (HubTakesTaps())
        KivUI::Queue<PopupNewTierBundle>(PopupNewTierBundleContent{offerDef, _playerOfferData, false});
}

// The server would refuse one too many only after it was paid.
void CmpOffer::PurchaseButtonClicked() {
    // The schedule's type and id go along with the purchase, which ties it to this scheduled offer
    // and not just to the bundle.
    if (_iapValueBundle && !IsUsedUp(*_playerOfferData))
        _iapValueBundle->MakePurchase(int(_playerOfferData->scheduleType), _playerOfferData->scheduleId);
}
