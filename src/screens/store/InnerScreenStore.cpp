#include "screens/store/InnerScreenStore.hpp"
#include "account/PlayerManager.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/store/CmpIAPChestGroup.hpp"
#include "screens/store/CmpIAPCurrencyGroup.hpp"
#include "screens/store/CmpIAPFeaturedGroup.hpp"
#include "screens/store/CmpIAPFreeGroup.hpp"
#include "screens/store/CmpIAPSocialGroup.hpp"
#include "screens/store/CmpIAPVipGroup.hpp"
#include "screens/store/StoreShelves.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_ENUM(eStoreTabType, Featured, Daily, Skins, Chests, Currency, Vip, Social, Free, COUNT)
KV_RECORD(InnerScreenStore, UIInnerScreen, storeTabs_Grid, Sections_Transform)

constexpr float TRANSITION_TIME = 0.1f;   // of a tab that rises or sinks
constexpr float Y_SELECITON_SHIFT = 28;
constexpr float SLIDE_STRENGTH = 14, SLIDE_THRESHOLD = 20;

using enum eStoreTabType;

template <class... T>
static std::array<Ref<StoreSection>, sizeof...(T)> SpawnAll(const Ref<Transform>& parent) {
    return {KivCmp::ObjFromPrefab<T>(parent)...};
}

void InnerScreenStore::StoreNavigationButton::Select(bool select) {
    sprite->SetSprite(select ? "Tab_Selected" : "Tab");
    GAME::StopCR(movement);
    movement = GAME::RunCR(KivCR::Move(button->transform, button->transform->LocalPosition(),
                                       Vec3(0, select ? Y_SELECITON_SHIFT : 0, 0), TRANSITION_TIME,
                                       select ? KivUI::curves().transIn : KivUI::curves().transOut));
}

void InnerScreenStore::OnAwake() {
    instance = this;
    const auto sections =
        SpawnAll<CmpIAPFeaturedGroup, CmpIAPDailyGroup, CmpIAPSkinGroup, CmpIAPChestGroup,
                 CmpIAPCurrencyGroup, CmpIAPVipGroup, CmpIAPSocialGroup, CmpIAPFreeGroup>(Sections_Transform);
    const auto places = storeTabs_Grid->Entries();
    for (size_t i = 0; i < sections.size(); ++i) {
        StoreNavigationButton& tab = storeNavigationButtons[i];
        const Ref<Transform> face = places[i]->Find("Face");
        tab = {places[i], face->Find("Notif"), face->object->GetComponent<KivButton>(),
               face->object->GetComponent<Sprite>(), sections[i]};
        tab.section->Hide();
        tab.button->playSoundDirectFromCode = true;
        tab.button->clickCallback = [this, type = eStoreTabType(i)] {
            if (!TabOf(type).movement) SelectTab(type, false, false);
        };
    }
}

void InnerScreenStore::Init(bool initialInit) {
    initialized = true;
    if (initialInit) return;
    ScreenMain::instance->ToggleNavigationButtons(false);
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    for (const auto& offer : PlayerManager::GetActiveOffers()) device.SetOfferSeen(*offer);
    RebuildSections(true);
}

void InnerScreenStore::OnCentered() {
    UIInnerScreen::OnCentered();
    ScreenMain::instance->ToggleNavigationButtons(false);
}

void InnerScreenStore::OnLeft() {
    if (ScreenMain::instance->selected != ScreenType()) ScreenMain::instance->ToggleNavigationButtons(true);
}

// A popup may have sold one of the skins, or the gems that count for the club.
void InnerScreenStore::OnGainFocus() {
    if (selectedTab == Skins) TabOf(Skins).section->Init();
    RefreshNewFlags();
}

void InnerScreenStore::ShowElementBits() {
    GAME::ShowOverlayBitsAndBack(OverlayElementType::currencies, [] {
        if (!ScreenOverlay::instance->IsClickShieldUp())
            ScreenMain::instance->CenterTo(eMainSelectionType::Home);
    });
}

void InnerScreenStore::Tick(float dt) {
    if (selectedTab == COUNT) return;
    StoreSection& shown = *TabOf(selectedTab).section;
    if (std::exchange(laidOutWidth, KivUI::cachedSize.x) != KivUI::cachedSize.x) shown.AdjustScrollViewSize();
    shown.Tick(dt);
}

void InnerScreenStore::RebuildSections(bool autoSelectTab) {
    SetActiveTo(TabOf(Featured).place, !PlayerManager::GetActiveOffers().empty());
    SetActiveTo(TabOf(Social).place, CanShowSocialSection());
    storeTabs_Grid->Reposition();
    const eStoreTabType before = selectedTab;
    laidOutWidth = KivUI::cachedSize.x;
    if (autoSelectTab) SelectTab(PlayerManager::GetActiveOffers().empty() ? Daily : Featured, true, false);
    if (selectedTab == before && before != COUNT) TabOf(before).section->Init();
    RefreshNewFlags();
}

void InnerScreenStore::SelectTab(eStoreTabType tabType, bool instant, bool fromChestUnlock) {
    if (tabType == selectedTab || tabType == COUNT || _scrollCR) return;
    if (tabType == Featured && PlayerManager::GetActiveOffers().empty()) tabType = Daily;
    if (tabType == Social && fromChestUnlock && !CanShowSocialSection()) tabType = Daily;
    const eStoreTabType before = std::exchange(selectedTab, tabType);
    StoreNavigationButton& chosen = TabOf(tabType);
    if (before != tabType) {
        chosen.button->TryHighlight(GameDefinition().buttonClickHighlight, true);
        KivAudio::PlaySound(eSoundFXType::UI_StoreSelect);
    }
    for (auto& tab : storeNavigationButtons) tab.Select(&tab == &chosen);
    UpdateNewFlags(tabType);
    const bool slides = !instant && before != COUNT && before != tabType;
    if (!slides && before != COUNT) TabOf(before).section->Hide();
    chosen.section->transform->SetLocalPosition(Vec3(0));
    chosen.section->Show();
    chosen.section->Init();
    if (slides)
        _scrollCR = GAME::RunCR(
            ScrollSections(TabOf(before).section->transform, chosen.section->transform, before < tabType));
}

Routine InnerScreenStore::ScrollSections(Ref<Transform> slideOutT, Ref<Transform> slideInT, bool scrollLeft) {
    const Vec3 away(scrollLeft ? -KivUI::cachedSize.x : KivUI::cachedSize.x, 0, 0);
    GAME::RunCR(KivCR::SpringCR(slideInT, -away, Vec3(0), SLIDE_STRENGTH, SLIDE_THRESHOLD));
    co_yield KivCR::SpringCR(slideOutT, slideOutT->LocalPosition(), away, SLIDE_STRENGTH, SLIDE_THRESHOLD);
    if (!slideOutT) co_return;
    SetActiveTo(slideOutT, false);
    TabOf(selectedTab).section->OnCentered();
}

void InnerScreenStore::ScrollToCurrency(eCurrencyType currencyType) {
    if (!_scrollCR)
        static_cast<CmpIAPCurrencyGroup&>(*TabOf(Currency).section).ScrollToCurrency(currencyType);
}

std::string InnerScreenStore::SelectedTabName() {
    return instance ? std::string(NameOf(instance->selectedTab)) : "";
}

bool InnerScreenStore::CanShowSocialSection() {
    return std::ranges::any_of(
        DefManager::shopDefsFile->socialMediaRewards, [](const SocialRewardDef& network) {
            return !Contains(PlayerManager::playerData->followedMedia, network.platform);
        });
}

bool InnerScreenStore::ShowNewDailyItems() {
    return PlayerManager::persistentDeviceData->lastSeenDailyItemsUnixStamp !=
               PlayerManager::playerData->dailyStoreData->expiresAtUnixTimestamp ||
           CmpIAPDailyGroup::HasFreeItemToCollect();
}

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
    return DefManager::shopDefsFile && PlayerManager::ShopAvailable() &&
           (PlayerManager::HasNewScheduledOffers() || ShowNewDailyItems() || ShowNewFreeOportunity() ||
            ShowVipToCollect());
}

void InnerScreenStore::RefreshNewFlags() {
    SetActiveTo(TabOf(Daily).newMark, ShowNewDailyItems());
    SetActiveTo(TabOf(Free).newMark, ShowNewFreeOportunity());
    SetActiveTo(TabOf(Vip).newMark, ShowVipToCollect());
    ScreenMain::instance->RefreshNotifFlags();
}

void InnerScreenStore::UpdateNewFlags(eStoreTabType tabType) {
    const PlayerClientData& player = *PlayerManager::playerData;
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    if (tabType == Free) device.AddNewAdSeenStamp(player.currentAdData->nextDayDatetimeUNIX);
    if (tabType == Daily) device.AddNewDailyItemSeenStamp(player.dailyStoreData->expiresAtUnixTimestamp);
    ScreenMain::instance->RefreshNotifFlags();
}
