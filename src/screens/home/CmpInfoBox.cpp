/*
 * Runs a small carousel of offer and news cards with a help page at the end. SetContentForHome
 * builds cards, pages and dots together; Tick calls it again when the active offers change, keeps
 * the countdowns going and starts a turn once the waiting time is used up. ScrollInfoBoxes slides
 * two pages, then hands over to ShowCurrentPage, which also settles the box after a rebuild.
 * currentIndex points into `pages`, and both paths bring it back into range there.
 */
#include "screens/home/CmpInfoBox.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/StoreRecords.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/NewsDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/StoreOfferDefs.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/UICamera.hpp"
#include "hub/HubState.hpp"
#include "hub/Rewards.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivIAPPlatform.hpp"
#include "screens/social/CmpHelpInfo.hpp"
#include "screens/social/PopupDevNews.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/store/OfferRules.hpp"
#include "screens/store/PopupNewTierBundle.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/widgets/CmpNotifInfo.hpp"
#include "ui/widgets/CmpPageDot.hpp"
#include <ranges>

KV_RECORD(CmpInfoBox, KivCmp, ScrollView_Transform, PageSelection_Grid)

constexpr float PAGE_DISTANCE = 600, TURN_SECONDS = 0.5f;

Ref<CmpInfoBox> CmpInfoBox::Spawn(const Ref<Transform>& parent) { return ObjFromPrefab<CmpInfoBox>(parent); }

void CmpInfoBox::OnFirstSpawn() {
    help = CmpHelpInfo::Spawn(ScrollView_Transform);
    help->SetContent();
}

void CmpInfoBox::SetContentForHome() {
    // Stopped first, because a running turn moves pages whose cards are about to be cleaned up.
    GAME::StopCR(turning);
    CleanupKivCmpList(cards);
    CleanupKivCmpList(pageDots);
    AddOffers();
    AddNews();
    pages.clear();
    for (const auto& card : cards) pages.push_back(card->transform);
    // The help page is kept through rebuilds, so `pages` has at least one entry and the modulo in
    // ShowCurrentPage cannot divide by zero.
    pages.push_back(help->transform);
    while (pages.size() > 1 && pageDots.size() < pages.size())
        pageDots.push_back(
            CmpPageDot::Spawn(PageSelection_Grid->transform, Colors::activePurple, {1, 1, 1, 1}));
    PageSelection_Grid->Reposition();
    ShowCurrentPage();
}

// Takes the offer by value, since the routine goes on after its caller has returned.
Routine CmpInfoBox::ShowHeroOfferCinematic(PopupNewTierBundleContent newOfferContent) {
    const auto offer = HeroOfferOf(*newOfferContent.playerOfferData);
    const auto card = offer ? KivDefinition::LookupDefinition<CardDef>(offer->heroCardId) : nullptr;
    // If the offer, card or hero cannot be found, the film is skipped and the popup still opens.
    if (const auto hero = card ? KivDefinition::LookupDefinition<RuvududoDef>(card->typeDefId) : nullptr) {
        const Routine film = Rewards::PlayCinCR(hero->IntroCinematic(), card->Name(), "Standard");
        co_yield film;
    }
    KivUI::Queue<PopupNewTierBundle>(std::move(newOfferContent));
}

static void ShowOffer(const PopupNewTierBundleContent& offer) {
    if (!HubTakesTaps()) return;
    // Hero offers play their film and open a popup on the spot; the others lead to their place in
    // the store.
    if (offer.offerDef->offerType == eIAPOfferType::Hero)
        return (void)GAME::RunCR(CmpInfoBox::ShowHeroOfferCinematic(offer));
    ScreenMain::instance->CenterTo(eMainSelectionType::Store);
    InnerScreenStore::instance->CenterToOffer(offer.offerDef);
}

// Writes a card's time once for each second.
static std::function<void(CmpNotifInfo&)> CountdownTo(int64_t endUnix) {
    // `shown` starts at -1, which the clamped time cannot equal, so the first call writes the
    // text. Once the time is up the text becomes empty.
    return [endUnix, shown = int64_t(-1)](CmpNotifInfo& card) mutable {
        const int64_t left = std::max<int64_t>(endUnix - KivApiServer::CurrentUnixTime(), 0);
        if (std::exchange(shown, left) == left) return;
        card.NotifTimeLabel_KivLabel->SetText(left > 0 ? ToTimeLeftString(TimeSpan::FromSeconds(double(left)))
                                                       : "");
    };
}

void CmpInfoBox::AddOffers() {
    // Stored before the check for the shop, because Tick compares against this list. Left empty,
    // it would make Tick rebuild the box again and again while offers are active.
    offers = PlayerManager::GetActiveOffers();
    if (!KivIAPPlatform::IsInitialized()) return;
    for (const auto& offer : offers) {
        const auto def = DefOf(*offer);
        if (!def) continue;
        // Value bundles bring a description; other offers leave the subtitle empty.
        const auto bundle = def->offerType == eIAPOfferType::Value
                                ? KivDefinition::LookupDefinition<IAPValueBundleDef>(def->offerTypeDefId)
                                : nullptr;
        cards.push_back(CmpNotifInfo::Spawn(ScrollView_Transform));
        cards.back()->SetContent(
            def->titleToken, bundle ? bundle->description_token : "", "ui_common_more_info", def->infoBoxIcon,
            [def, offer] {
                ShowOffer({def, offer});
            },
            CountdownTo(offer->endTimeUnix));
    }
}

void CmpInfoBox::AddNews() {
    const auto& file = DefManager::newsDataFile;
    if (!file) return;
    for (const auto& news : file->GetSortedAvailableNews()) {
        const int64_t age = KivApiServer::CurrentUnixTime() - news->showTime.ToDateTime().UnixSeconds();
        // Skips news that is still to come or too old. With 48 hours to show, an age from 0 to
        // 172799 seconds passes.
        if (age < 0 || age >= file->infoBoxShowHours * 3600) continue;
        cards.push_back(CmpNotifInfo::Spawn(ScrollView_Transform));
        cards.back()->SetContent(news->title_loc_token, news->infoBoxSubtitleToken, "ui_common_more_info",
                                 news->infoBoxIcon, [] { KivUI::Queue<PopupDevNews>(); });
    }
}

void CmpInfoBox::RefreshPageDots() {
    for (size_t i = 0; i < pageDots.size(); ++i) pageDots[i]->SetSelected(i == currentIndex);
}

void CmpInfoBox::ShowCurrentPage() {
    // Wraps after the last page and also when a rebuild left fewer pages: index 3 of 3 pages
    // becomes 0.
    currentIndex %= pages.size();
    for (size_t i = 0; i < pages.size(); ++i) SetActiveTo(pages[i], i == currentIndex);
    RefreshPageDots();
    // A slide, finished or stopped, can have left the page off centre.
    pages[currentIndex]->SetLocalPosition(Vec3(0));
    untilTurn = GameDefinition().infoBoxScrollTime;
}

void CmpInfoBox::Tick(float dt) {
    const auto isActive = [now = KivApiServer::CurrentUnixTime()](auto& offer) {
        return offer->IsActive(now);
    };
    // Compares element by element and in order, so an offer that starts, ends or changes place
    // triggers a rebuild.
    if (!std::ranges::equal(PlayerManager::playerData->scheduledOfferData | std::views::filter(isActive),
                            offers))
        SetContentForHome();
    // Comes before the check for visibility, so the countdowns are right when the player returns.
    for (const auto& card : cards) card->Tick();
    const bool isSeen = ScreenMain::instance && ScreenMain::instance->selected == eMainSelectionType::Home &&
                        !KivUI::IsShowingPopup();
    // Holds the waiting time rather than resetting it while the box is out of sight, touched or
    // already turning.
    if (!isSeen || pages.size() < 2 || turning || UICamera::IsTouching()) return;
    untilTurn -= dt;
    if (untilTurn <= 0) turning = GAME::RunCR(ScrollInfoBoxes());
}

Routine CmpInfoBox::ScrollInfoBoxes() {
    const Ref self(this);
    const Ref<Transform> shown = pages[currentIndex], next = pages[(currentIndex + 1) % pages.size()];
    SetActiveTo(next, true);
    const auto slide = [shown, next](float way) {
        // The slide holds its own Refs, and a rebuild can remove either page.
        if (!shown || !next) return;
        // Both pages move left together: at 150 of 600 the old one stands at -150 and the next at
        // 450.
        shown->SetLocalPosition({-way, 0, 0});
        next->SetLocalPosition({PAGE_DISTANCE - way, 0, 0});
    };
    const Routine turn = KivCR::FloatCounter(slide, 0, PAGE_DISTANCE, TURN_SECONDS);
    co_yield turn;
    // The box itself may have been destroyed during the slide.
    if (!self) co_return;
    // Can step past the last page; ShowCurrentPage wraps it and hides the page that slid out.
    ++currentIndex;
    ShowCurrentPage();
}

void CmpInfoBox::Destroy() {
    // The turn runs apart from the box and would otherwise go on moving its pages.
    GAME::StopCR(turning);
    KivCmp::Destroy();
}
