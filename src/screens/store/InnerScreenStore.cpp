/*
 * Spawns a section for every store tab when the screen awakes, hides them, and from then on shows
 * the section of the selected tab. SelectTab is the one place where the tab changes: it moves the
 * highlight, stores what has been seen, swaps the sections and may start a slide, and it refuses a
 * change while _scrollCR holds one. Init and ShowAnew first rearrange the tabs, since offers and
 * social rewards come and go, then refill or reselect a section. The static checks compare account
 * data with stamps kept on the device, and the marks on the tabs and HasAnythingNew rest on them.
 */
#include "screens/store/InnerScreenStore.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerClientData.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/store/CmpIAPChestGroup.hpp"
#include "screens/store/CmpIAPCurrencyGroup.hpp"
#include "screens/store/CmpIAPDailyGroup.hpp"
#include "screens/store/CmpIAPFeaturedGroup.hpp"
#include "screens/store/CmpIAPFreeGroup.hpp"
#include "screens/store/CmpIAPSkinGroup.hpp"
#include "screens/store/CmpIAPSocialGroup.hpp"
#include "screens/store/CmpIAPVipGroup.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"

// The order matters: a value indexes tabs, and comparing two values gives the direction of a
// slide. COUNT also stands for no tab selected yet, so it must stay last and must not reach TabOf.
KV_ENUM(eStoreTabType, Featured, Daily, Skins, Chests, Currency, Vip, Social, Free, COUNT)
KV_RECORD(InnerScreenStore, UIInnerScreen, storeTabs_Grid, Sections_Transform)

constexpr float SLIDE_STRENGTH = 14, SLIDE_THRESHOLD = 20;

using enum eStoreTabType;

// Braces evaluate the pack from left to right, so the sections are spawned and stored in the order
// of the template arguments.
template <class... T>
static std::array<Ref<StoreSection>, sizeof...(T)> SpawnAll(const Ref<Transform>& parent) {
    return {KivCmp::ObjFromPrefab<T>(parent)...};
}

static void MarkOffersSeen() {
    if (!PlayerManager::HasNewScheduledOffers()) return;
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    for (const auto& offer : PlayerManager::GetActiveOffers()) device.SetOfferSeen(*offer);
    device.Save();
}

void InnerScreenStore::OnAwake() {
    instance = this;
    // This list must follow eStoreTabType, because section i, grid place i and tab value i are
    // joined below. Index 4, for instance, is Currency and gets CmpIAPCurrencyGroup, which
    // ScrollToCurrency relies on when it casts.
    const auto sections =
        SpawnAll<CmpIAPFeaturedGroup, CmpIAPDailyGroup, CmpIAPSkinGroup, CmpIAPChestGroup,
                 CmpIAPCurrencyGroup, CmpIAPVipGroup, CmpIAPSocialGroup, CmpIAPFreeGroup>(Sections_Transform);
    const auto places = storeTabs_Grid->Entries();
    for (size_t i = 0; i < sections.size(); ++i) {
        tabs[i].section = sections[i];
        tabs[i].section->Hide();
        tabs[i].button.Bind(places[i], [this, type = eStoreTabType(i)] { SelectTab(type, false, false); });
    }
    TabOf(Free).button.SetIcon(KivPlatform::Instance().Ads_Supported() ? "IconFree" : "IconFree_NoAds");
    KivUI::OnScreenResize.Add(this, &InnerScreenStore::SetBGSize);
}

void InnerScreenStore::Init(bool initialInit) {
    initialized = true;
    // The initial call selects nothing, so selectedTab can still be COUNT afterwards, which Tick
    // and ShowAnew allow for.
    if (initialInit) return;
    ScreenMain::ShowNavButtons(false);
    MarkOffersSeen();
    ArrangeTabs();
    const eStoreTabType first = CmpIAPFeaturedGroup::HasOffers() ? Featured : Daily;
    // SelectTab returns at once for the tab already selected, so in that case the section is
    // refilled directly.
    selectedTab == first ? TabOf(first).section->Init() : SelectTab(first, true, false);
    RefreshNewFlags();
}

// Undoes the Add in OnAwake; otherwise a resize would call a screen that is gone.
void InnerScreenStore::OnDestroyed() { KivUI::OnScreenResize.Remove(this, &InnerScreenStore::SetBGSize); }

void InnerScreenStore::OnCentered() {
    UIInnerScreen::OnCentered();
    ScreenMain::ShowNavButtons(false);
}

void InnerScreenStore::OnLeft() {
    StoreExiting();
    // The buttons stay hidden if the Store is still the hub's selected screen when this is called.
    if (ScreenMain::instance->selected != ScreenType()) ScreenMain::ShowNavButtons(true);
}

void InnerScreenStore::Tick(float dt) {
    if (selectedTab != COUNT) TabOf(selectedTab).section->Tick(dt);
}

void InnerScreenStore::ShowAnew() {
    ArrangeTabs();
    // The last offer may have gone while Featured was open. ArrangeTabs has then hidden its
    // button, so the player is moved to Daily.
    if (selectedTab == Featured && !CmpIAPFeaturedGroup::HasOffers())
        SelectTab(Daily, true, false);
    else if (selectedTab != COUNT)
        TabOf(selectedTab).section->Init();
    RefreshNewFlags();
}

void InnerScreenStore::ArrangeTabs() {
    TabOf(Featured).button.Show(CmpIAPFeaturedGroup::HasOffers());
    TabOf(Social).button.Show(CanShowSocialSection());
    storeTabs_Grid->Reposition();
}

void InnerScreenStore::SelectTab(eStoreTabType tabType, bool instant, bool fromChestUnlock) {
    // This test comes before the fallbacks, so a fallback can still land on the open tab. With
    // Daily open and no offers, a request for Featured passes here and becomes Daily, before
    // equals tabType, and the section is refilled in place without a slide.
    if (tabType == selectedTab || tabType == COUNT || _scrollCR) return;
    if (tabType == Featured && !CmpIAPFeaturedGroup::HasOffers()) tabType = Daily;
    if (tabType == Social && fromChestUnlock && !CanShowSocialSection()) tabType = Daily;
    const eStoreTabType before = std::exchange(selectedTab, tabType);
    Tab& chosen = TabOf(tabType);
    for (Tab& tab : tabs) tab.button.Select(&tab == &chosen);
    UpdateNewFlags(tabType);
    const bool slides = !instant && before != COUNT && before != tabType;
    // In a slide the old section must stay visible, and ScrollSections switches it off at the end.
    if (!slides && before != COUNT) TabOf(before).section->Hide();
    // An earlier slide may have left this section one screen width to the side.
    chosen.section->transform->SetLocalPosition(Vec3(0));
    chosen.section->Show();
    chosen.section->Init();
    if (!fromChestUnlock) chosen.section->AdjustScrollViewSize();   // from the start of its row
    // An instant switch away from Featured needs no fade, as its section is already hidden.
    if (tabType == Featured || (slides && before == Featured))
        FeaturedGroup().FadeSkeletons(tabType == Featured);
    if (!slides) return;
    _scrollCR = GAME::RunCR(
        ScrollSections(TabOf(before).section->transform, chosen.section->transform, before < tabType));
}

// Selecting the Currency tab is left to the caller, and a call during a slide is dropped.
void InnerScreenStore::ScrollToCurrency(eCurrencyType currencyType) {
    if (!_scrollCR)
        static_cast<CmpIAPCurrencyGroup&>(*TabOf(Currency).section).ScrollToCurrency(currencyType);
}

void InnerScreenStore::CenterToOffer(const Ptr<IAPOfferDef>& offerDef) {
    FeaturedGroup().CenterToOffer(offerDef);
}

void InnerScreenStore::IgnoreVipSort() {
    static_cast<CmpIAPVipGroup&>(*TabOf(Vip).section).ignoreInitSort = true;
}

void InnerScreenStore::ShowStoreElementBits() {
    GAME::ShowOverlayBitsAndBack(OverlayElementType::currencies, [] {
        if (!ScreenOverlay::instance->IsClickShieldUp())
            ScreenMain::instance->CenterTo(eMainSelectionType::Home);
    });
}

void InnerScreenStore::StoreExiting() { FeaturedGroup().FadeSkeletons(false); }

// Hidden sections are adjusted too, since SelectTab skips this step on the way back from chests.
void InnerScreenStore::SetBGSize() {
    for (Tab& tab : tabs) tab.section->AdjustScrollViewSize();
}

CmpIAPFeaturedGroup& InnerScreenStore::FeaturedGroup() {
    return static_cast<CmpIAPFeaturedGroup&>(*TabOf(Featured).section);
}

// On a screen 1000 wide, going from Daily (1) to Chests (3) gives scrollLeft and away = -1000: the
// new section comes from +1000 to 0 while the old one goes from its place to -1000.
Routine InnerScreenStore::ScrollSections(Ref<Transform> slideOutT, Ref<Transform> slideInT, bool scrollLeft) {
    const Vec3 away(scrollLeft ? -KivUI::cachedSize.x : KivUI::cachedSize.x, 0, 0);
    // Started on its own so that both springs run side by side; the routine waits for the outgoing
    // one.
    GAME::RunCR(KivCR::SpringCR(slideInT, -away, Vec3(0), SLIDE_STRENGTH, SLIDE_THRESHOLD));
    co_yield KivCR::SpringCR(slideOutT, slideOutT->LocalPosition(), away, SLIDE_STRENGTH, SLIDE_THRESHOLD);
    if (!slideOutT) co_return;
    SetActiveTo(slideOutT, false);
    // Who has left meanwhile begins on another tab when coming back.
    if (ScreenMain::instance->selected == ScreenType()) TabOf(selectedTab).section->OnCentered();
}

std::string InnerScreenStore::SelectedTabName() {
    return instance ? std::string(NameOf(instance->selectedTab)) : "";
}

// One network not yet followed is enough. With none left, or none defined, the tab goes.
bool InnerScreenStore::CanShowSocialSection() {
    return std::ranges::any_of(
        DefManager::shopDefsFile->socialMediaRewards, [](const SocialRewardDef& network) {
            return !Contains(PlayerManager::playerData->followedMedia, network.platform);
        });
}

// The expiry time identifies the stock. If 500 was seen and the stock now expires at 900, it is
// new until UpdateNewFlags stores 900.
bool InnerScreenStore::ShowNewDailyItems() {
    return PlayerManager::persistentDeviceData->lastSeenDailyItemsUnixStamp !=
           PlayerManager::playerData->dailyStoreData->expiresAtUnixTimestamp;
}

// Opening the Free tab settles the stamp, but a free item keeps the mark until it can no longer be
// got.
bool InnerScreenStore::ShowNewFreeOportunity() {
    const PlayerClientData& player = *PlayerManager::playerData;
    return PlayerManager::persistentDeviceData->lastSeenAdEndUnixStamp !=
               player.currentAdData->nextDayDatetimeUNIX ||
           player.currentFreeItemData->CanGetFreeItem();
}

bool InnerScreenStore::ShowVipToCollect() {
    return std::ranges::any_of(KivDefinition::GetDefs<VipBundleDef>(), [](const auto& def) {
        return def->CanCollect(*PlayerManager::playerData->vipData);
    });
}

bool InnerScreenStore::HasAnythingNew() {
    // The order counts: the checks in the second line read account records without testing for
    // null.
    return DefManager::shopDefsFile && PlayerManager::ShopAvailable() &&
           (ShowNewDailyItems() || ShowNewFreeOportunity() || ShowVipToCollect());
}

// Init and ShowAnew call this last, so that the marks take in the stamps SelectTab may just have
// stored.
void InnerScreenStore::RefreshNewFlags() {
    TabOf(Daily).button.ShowNewMark(ShowNewDailyItems() || CmpIAPDailyGroup::HasFreeItemToCollect());
    TabOf(Free).button.ShowNewMark(ShowNewFreeOportunity());
    TabOf(Vip).button.ShowNewMark(ShowVipToCollect());
    ScreenMain::instance->RefreshNotifFlags();
}

void InnerScreenStore::UpdateNewFlags(eStoreTabType tabType) {
    const PlayerClientData& player = *PlayerManager::playerData;
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    if (tabType == Free) device.AddNewAdSeenStamp(player.currentAdData->nextDayDatetimeUNIX);
    if (tabType == Daily) device.AddNewDailyItemSeenStamp(player.dailyStoreData->expiresAtUnixTimestamp);
    ScreenMain::instance->RefreshNotifFlags();
}
