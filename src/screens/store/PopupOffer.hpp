#pragma once
#include "ui/popups/PopupWindow.hpp"

class CmpOffer;

// Announces a value bundle outside the store. Its content is the player's record of the offer.
class PopupOffer : public PopupWindow {
public:
    void SetContent(const UIContent& content) override;
    void OnGainFocus() override;
    void Tick(float dt) override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    Ref<Transform> OfferContainer_Transform, Topper_Transform;
    Ref<Sprite> closeButton_Sprite;
    Ref<CmpOffer> cmp;
};

Routine CheckForNewOffersCR();   // announces those that have begun for this player alone
