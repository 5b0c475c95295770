#pragma once
#include "definitions/RewardedAdsConfig.hpp"
#include "ui/popups/PopupWindow.hpp"

class CmpIAPCurrency;

struct PopupSocialMediaContent {
    SocialRewardDef socialPlatform;
};

// Offers the present for following one network, and closes when the server has answered.
class PopupSocial : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;

private:
    Ref<Transform> OfferContainer_Transform;
    Ref<CmpIAPCurrency> _currencyCmp;
};
