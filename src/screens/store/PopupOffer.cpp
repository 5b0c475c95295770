/*
 * Shows a single offer in a popup by way of a CmpOffer, and announces new offers one after
 * another. SetContent replaces the component, and focus and ticks are passed on to it while it
 * exists. CheckForNewOffersCR goes through the active offers, clears the flag that asked for the
 * announcement and waits for each queued popup before it looks at the next offer.
 */
#include "screens/store/PopupOffer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "app/Morvane.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/PopupChain.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "screens/store/CmpOffer.hpp"
#include "screens/store/OfferRules.hpp"
#include "screens/store/PopupNewTierBundle.hpp"
#include "ui/GAME.hpp"

KV_RECORD(PopupOffer, PopupWindow, OfferContainer_Transform, Topper_Transform, closeButton_Sprite)

void PopupOffer::SetContent(const UIContent& content) {
    // Emptied before the old component is destroyed, so with unknown content cmp stays empty and
    // OnGainFocus and Tick do nothing.
    if (cmp) std::exchange(cmp, {})->Destroy();
    // Starts invisible, since TransInCR fades the button in after the window has opened.
    closeButton_Sprite->SetAlpha(0);
    const auto offer = content.As<PlayerScheduledOfferData>();
    const bool isKnown = offer && DefOf(*offer);
    SetActiveTo(Topper_Transform, isKnown);
    if (!isKnown) return;
    cmp = CmpOffer::Spawn(OfferContainer_Transform);
    Reset(cmp->transform);
    cmp->SetContent(offer);
}

// Also after a purchase, for which the store has said thanks above it.
void PopupOffer::OnGainFocus() {
    if (cmp) cmp->ShowStock();
}

void PopupOffer::Tick(float dt) {
    PopupWindow::Tick(dt);
    if (cmp) cmp->Tick(dt);
}

Routine PopupOffer::TransInCR() {
    co_yield PopupWindow::TransInCR();
    GAME::RunCR(FadeInCR(closeButton_Sprite));
}

Routine PopupOffer::TransOutCR() {
    // Started on its own rather than awaited, so the button fades while the window closes.
    GAME::RunCR(FadeOutCR(closeButton_Sprite));
    co_yield PopupWindow::TransOutCR();
}

// One at a time, for the chest of one would close the next.
Routine CheckForNewOffersCR() {
    // Leaves the flags untouched, so a later call can still announce these offers.
    if (!KivIAPPlatform::IsInitialized()) co_return;
    // Read once before the first wait, so every popup of this run gets the same value even if
    // loading completes meanwhile.
    const bool showCinematic = !Morvane::instance->loadComplete;
    const auto offers = PlayerManager::GetActiveOffers();
    for (const auto& offer : offers) {
        if (!DefOf(*offer) || !(offer->showHeroEventOffer || offer->showValueEventOffer)) continue;
        co_yield UntilPlayerIsBack();
        // With both flags set the hero popup goes first and the value flag stays, so that
        // announcement is left to a later call. Each flag is cleared before its popup is queued,
        // which keeps a second call from announcing it again.
        if (std::exchange(offer->showHeroEventOffer, false)) {
            const Signal gone = QueueMessage<PopupNewTierBundle>(
                PopupNewTierBundleContent{DefOf(*offer), offer, showCinematic});
            co_yield gone;
        } else {
            offer->showValueEventOffer = false;
            const Signal gone = QueueMessage<PopupOffer>(offer);
            co_yield gone;
        }
    }
}
