/*
 * Shows the reward for one social network in a popup, reusing one CmpIAPCurrency whenever new
 * content comes.
 */
#include "screens/store/PopupSocial.hpp"
#include "engine/core/Record.hpp"
#include "screens/store/CmpIAPCurrency.hpp"

KV_RECORD(PopupSocialMediaContent, void, socialPlatform)
KV_RECORD(PopupSocial, PopupWindow, OfferContainer_Transform)

void PopupSocial::SetContent(const UIContent& content) {
    const auto offer = content.As<PopupSocialMediaContent>();
    if (!offer) return;
    if (!_currencyCmp) _currencyCmp = CmpIAPCurrency::Spawn(OfferContainer_Transform);
    // The callback can come after the popup has gone or closed, so both are tested before Close.
    _currencyCmp->SetContentForSocialRewardInst(offer->socialPlatform, [self = Ref(this)] {
        if (self && self->IsOpen()) self->Close();
    });
}
