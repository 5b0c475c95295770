/*
 * Builds a row of tiles from the offers that have a definition, and asks the store to initialise
 * again once the first of them has run out. HasOffers and Init both go through ShownOffers, so
 * they agree on what counts as an offer. Init notes the earliest end time, and Tick compares the
 * server's clock with it.
 */
#include "screens/store/CmpIAPFeaturedGroup.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/StoreRecords.hpp"
#include "content/KivLoc.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/store/CmpIAPTopper.hpp"
#include "screens/store/CmpOffer.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/OfferRules.hpp"
#include "ui/KivCenterOnChild.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(CmpIAPFeaturedGroup, StoreSection)

constexpr float OFFER_WIDTH = 420;      // with its gap
constexpr float CROWDED_SCALE = 0.9f;   // of offers that do not all fit, so that the next one peeps in

static std::vector<Ptr<PlayerScheduledOfferData>> ShownOffers() {
    auto offers = PlayerManager::GetActiveOffers();
    std::erase_if(offers, [](const auto& offer) { return !DefOf(*offer); });
    // The id settles equal end times, so the order does not depend on how the account lists the
    // offers.
    std::ranges::sort(offers, {},
                      [](const auto& offer) { return std::pair(offer->endTimeUnix, offer->offerDefId); });
    return offers;
}

bool CmpIAPFeaturedGroup::HasOffers() { return !ShownOffers().empty(); }

void CmpIAPFeaturedGroup::OnFirstSpawn() {
    StoreSection::OnFirstSpawn();
    centering = ContentGrid_Transform->object->AddComponent<KivCenterOnChild>();
    centering->isHorizontalSV = centering->CenterOnClosestWhenDragFinished = true;
    centering->onCenter = [this](const auto&) { OnOfferCentered(); };
    _originalSpringStrength = centering->springStrength;
}

void CmpIAPFeaturedGroup::Init() {
    const auto offers = ShownOffers();
    firstEndUnix = offers.empty() ? 0 : offers.front()->endTimeUnix;
    // Three offers need 1260; on a width of 1200 both tiles and cells shrink to 0.9, which makes a
    // cell 378 wide.
    const float scale = float(offers.size()) * OFFER_WIDTH > KivUI::cachedSize.x ? CROWDED_SCALE : 1;
    ContentGrid_Grid->cellWidth = OFFER_WIDTH * scale;
    for (const auto& offer : offers) {
        CmpOffer& tile = NextTile<CmpOffer>();
        tile.transform->SetLocalScale(Vec3(scale));
        tile.SetContent(offer);
    }
    Topper_CmpIAPTopper->SetDescriptrionText(
        TextWith("ui_shop_featured_section_desc", "{AMOUNT}", std::to_string(offers.size())));
    LayOut();
    centering->SetEnabled(KivPlatform::IsMobile());   // only a finger wants the row to settle on a tile
    if (!tiles.empty()) CenterToOffer(TileAt<CmpOffer>(0).offerDef);
}

void CmpIAPFeaturedGroup::Tick(float dt) {
    for (size_t place = 0; place < tiles.size(); ++place) TileAt<CmpOffer>(place).Tick(dt);
    // Zero stands for no offers and never counts as ended. During a switch of sections nothing
    // happens, but the test still holds on a later tick, so the renewal is only put off.
    const bool hasEnded = firstEndUnix != 0 && KivApiServer::CurrentUnixTime() > firstEndUnix;
    if (hasEnded && !InnerScreenStore::instance->IsSwitchingSections())
        InnerScreenStore::instance->Init(false);
}

void CmpIAPFeaturedGroup::CenterToOffer(const Ptr<IAPOfferDef>& offerDef) {
    // An offer without a tile here, or a row whose scroll view is disabled, leaves the position as
    // it is.
    for (size_t place = 0; place < tiles.size(); ++place)
        if (TileAt<CmpOffer>(place).offerDef == offerDef && ContentScroll_ScrollView->IsEnabled())
            centering->InstaCenterOn(tiles[place]->transform);
}

void CmpIAPFeaturedGroup::OnOfferCentered() { centering->springStrength = _originalSpringStrength; }

void CmpIAPFeaturedGroup::FadeSkeletons(bool fadeIn) {
    for (size_t place = 0; place < tiles.size(); ++place) TileAt<CmpOffer>(place).FadeSkeleton(fadeIn);
}
