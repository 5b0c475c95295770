#pragma once
#include "screens/store/StoreSection.hpp"
#include <cstdint>

class IAPOfferDef;
class KivCenterOnChild;

// The offers that run now, the one that ends first in front.
class CmpIAPFeaturedGroup : public StoreSection {
public:
    static bool HasOffers();

    void Init() override;
    void Tick(float dt) override;
    void CenterToOffer(const Ptr<IAPOfferDef>& offerDef);   // at once
    void FadeSkeletons(bool fadeIn);

private:
    void OnFirstSpawn() override;
    void OnOfferCentered();

    Ref<KivCenterOnChild> centering;
    float _originalSpringStrength = 0;
    int64_t firstEndUnix = 0;
};
