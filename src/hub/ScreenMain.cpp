/*
 * Runs the hub: a row of pages side by side in one scroll view, the tabs that lead to them, their
 * marks and the arena behind. OnCreated makes a container for each page, OnInnerScreenLoaded fills
 * them, and Init picks the first page. A change of page goes from CenterTo or a swipe to the
 * centring component, which reports back through OnCenter and then OnFinished. `selected` is the
 * page by name and selectedInnerScreen the one that was initialized; OnCenter brings them
 * together. centeringToInnerScreen tells a move that was asked for from a swipe, and has to be set
 * before any centring starts.
 */
#include "hub/ScreenMain.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/PlayerServiceRecords.hpp"
#include "account/records/StoreRecords.hpp"
#include "app/Morvane.hpp"
#include "battle/CamBoundsFocus.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "hub/UIInnerScreen.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/rewards/CmpChestPip.hpp"
#include "screens/rewards/SceneProp.hpp"
#include "screens/seasons/CmpSeason.hpp"
#include "screens/seasons/InnerScreenEvents.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivCenterOnChild.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/popups/PopupConfirmChoice.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(ScreenMainContent, void, startingScreen)
KV_RECORD(ScreenMain, UIBase, socialNotif_Transform, InnerScreens_ScrollView, InnerScreens_Panel,
          MainDimPanel_Panel, InnerScreenGrid_Grid, InnerScreenGrid_KivCenterOnChild, MainDim_Sprite,
          eventsButton_KivButton, teamButton_KivButton, storeButton_KivButton, socialButton_KivButton,
          eventLock_Transform, teamLock_Transform, storeLock_Transform, socialLock_Transform,
          navButtons_Transform, BottomBarBg_Sprite, teamButtonNotif_Transform, storeButtonNotif_Transform,
          teamNotif_Transform, socialButtonNotif_Transform, storeNotif_Transform, ValueBundleNotif_Transform,
          DailyDealNotif_Transform, eventNotif_Transform, eventLabel_KivLabel, StoreNotes_Grid)

constexpr float BUTTON_DELAY = 0.05f;   // seconds between two of the row
constexpr float BAND_SECONDS = 0.15f;   // in which the ground of the row comes and goes
constexpr int BELOW_PAGE = -1000;       // depth of the ground that takes a swipe

// The server's numbers of the pages, which are not their places.
static int TabId(eMainSelectionType type) {
    constexpr int IDS[] = {3, 1, 0, 2, 4};
    return IDS[int(type)];
}

// Returns the finished text, not the token. The key comes from the enumerator's own name,
// ui_common_store for Store, so renaming one changes the key it looks up.
std::string eMainSelectionTypeExtensions::GetLOCToken(eMainSelectionType page) {
    return KivLoc::GetText("ui_common_" + LowerCase(NameOf(page)));   // no asset
}

void ScreenMain::OnCreated() {
    instance = this;
    using enum eMainSelectionType;
    const auto add = [&](const Ref<KivButton>& button, const Ref<Transform>& lock, eMainSelectionType type) {
        // Each button lives in its own allocation, since its click callback holds its address and
        // the vector may move its elements as it grows.
        navigationButtons.push_back(std::make_unique<MainNavigationButton>(button, lock->object, type));
    };
    // This is the order in which the tabs slide in, and the reverse of how they leave. It is not
    // the order of the pages.
    add(eventsButton_KivButton, eventLock_Transform, Events);
    add(teamButton_KivButton, teamLock_Transform, Team);
    add(socialButton_KivButton, socialLock_Transform, Social);
    add(storeButton_KivButton, storeLock_Transform, Store);

    for (size_t i = 0; i < PAGES; ++i) {
        // Container i belongs to the page whose enum value is i, which lets the code index both
        // arrays by eMainSelectionType.
        const std::string name(TypeOf<eMainSelectionType>().values[i + 1].name);   // after None
        const auto container = SceneObject::Make(name + "Container", InnerScreenGrid_Grid->transform);
        container->layer = object->layer;
        innerScreenContainers[i] = container->AddComponent<Widget>();
        innerScreenContainers[i]->SetDepth(BELOW_PAGE);
        // The collider and the drag component let a swipe start on the empty ground between the
        // parts of a page.
        container->AddComponent<BoxCollider2D>()->fit = true;
        container->AddComponent<DragScrollView>();
    }
    const auto& centering = InnerScreenGrid_KivCenterOnChild;
    centering->onCenter = [this](const Ref<SceneObject>& centered) { OnCenter(centered); };
    centering->onFinished = [this] { OnFinished(); };
    centering->nextPageThreshold = KivUI::CurrentSettings()->nextPageThreshold;
    CreateManagementArena();
    ScreenOverlay::ScaleCorners(*object);
}

void ScreenMain::RefreshNavButtons() {
    using enum eMainSelectionType;
    // GetNavButton finds all four, as OnCreated has added them; Home has no button and would give
    // null.
    for (const auto type : {Store, Team, Events, Social}) GetNavButton(type)->RefreshLock();
}

// A page that was set up before is only put back into its container. A new one is set up while
// active and then switched off, and stays so until OnCenter activates it.
void ScreenMain::OnInnerScreenLoaded(const Ref<UIInnerScreen>& page) {
    if (!page) return;
    const auto place = size_t(page->ScreenType());
    page->transform->SetParent(innerScreenContainers[place]->transform, false);
    page->transform->SetLocalPosition(Vec3(0));
    innerScreens[place] = page;
    if (page->initialized) return;
    page->Awake();
    page->Init(true);
    page->object->SetActive(false);
}

// Empty for None and COUNT, and for a page that is not loaded yet, so callers have to test the
// result.
Ref<UIInnerScreen> ScreenMain::PageOf(eMainSelectionType type) const {
    return type > eMainSelectionType::None && type < eMainSelectionType::COUNT ? innerScreens[size_t(type)]
                                                                               : Ref<UIInnerScreen>();
}

void ScreenMain::SetContent(const UIContent& c) { content = c.As<ScreenMainContent>(); }

void ScreenMain::Init() {
    UIBase::Init();
    KivAudio::PlayMusic(eMusicType::MusicMainMenu, {.crossFade = true, .crossFadeTime = 0.5f});
    BattleOverlay::SetDamageOverlayAmount(0);
    if (laidOutFor != KivUI::cachedSize) SetScreenSettings();   // in the pool it hears of no new size
    // Coming back to the hub, the page from last time is still selected and is refreshed here.
    if (selectedInnerScreen) selectedInnerScreen->Init(false);
    ShowManagementArenaAndUnits(true);
    SetScenePropsStatus(false);
    auto start = content ? content->startingScreen : eMainSelectionType::Home;
    // A page that has not been loaded cannot be the start, so Home takes its place.
    if (!PageOf(start)) start = eMainSelectionType::Home;
    // The first page is simply there, and only the next ones glide in.
    if (!selectedInnerScreen) {
        // Set first, or OnCenter would take the jump for a swipe and might send it back.
        centeringToInnerScreen = true;
        InnerScreenGrid_KivCenterOnChild->InstaCenterOn(innerScreenContainers[size_t(start)]->transform);
    }
    CenterTo(start);
    // Set here whatever the centring has reported so far, because RefreshNotifFlags below and
    // TransInCR later go by it.
    selected = start;
    UpdateVisibility();
    RefreshNotifFlags();
}

// Lays the pages out for the current size of the interface. A page is never narrower than
// settings.Width: with a Width of 1000, a screen of 800 and a padding of 50 it becomes 1050 wide.
// The containers must have their new size before the grid places them, and the scroll view
// measures its bounds last.
void ScreenMain::SetScreenSettings() {
    const KivUISettings& settings = *KivUI::CurrentSettings();
    const Vec2 screen = laidOutFor = KivUI::cachedSize;
    const Vec2 page{std::max(float(settings.Width), screen.x) + settings.innerScreenPadding, screen.y};
    // Converted as a direction, so the position of the screen does not enter. IsVisible measures
    // with it in world units.
    finalWorldInnerScreenSize = Vec2(transform->ToWorldDirection({page, 0}));
    InnerScreens_Panel->SetClipRange({0, 0, page.x, page.y});
    dimensions = {page.x * float(PAGES), page.y};
    for (const auto& container : innerScreenContainers) container->SetSize(int(page.x), int(page.y));
    InnerScreenGrid_Grid->cellWidth = page.x;
    InnerScreenGrid_Grid->Reposition();
    // The one Reposition above has placed the containers; after this the grid is switched off
    // until the next change of size.
    InnerScreenGrid_Grid->SetEnabled(false);
    InnerScreens_ScrollView->UpdateBounds();
}

void ScreenMain::UpdateVisibility() {
    for (const auto& page : innerScreens)
        if (page) page->SetVisibility();
}

// Two boxes overlap when their centres are no further apart than the sum of their half sizes, on
// both axes. With a page 10 wide and a box 2 wide, the box counts as visible up to 5 + 1 = 6 from
// the camera, the border included.
bool ScreenMain::IsVisible(const Bounds& box) const {
    const Vec3 way = glm::abs(box.center - KivUI::uiCameraT->Position());
    return way.x <= box.extents.x + finalWorldInnerScreenSize.x / 2 &&
           way.y <= box.extents.y + finalWorldInnerScreenSize.y / 2;
}

// Starts the glide and leaves `selected` alone, which OnCenter changes. A page that is not loaded
// is ignored.
void ScreenMain::CenterTo(eMainSelectionType type) {
    if (type == eMainSelectionType::Home) KivAudio::PlaySound(eSoundFXType::UI_ButtonHome);
    const auto page = PageOf(type);
    if (!page) return;
    // Has to come before CenterOn, so that OnCenter knows this move was asked for.
    centeringToInnerScreen = true;
    InnerScreenGrid_KivCenterOnChild->CenterOn(innerScreenContainers[size_t(type)]->transform);
    page->CenteringTo();
}

// Null for Home, which has no tab of its own.
MainNavigationButton* ScreenMain::GetNavButton(eMainSelectionType type) const {
    const auto found = std::ranges::find(navigationButtons, type, &MainNavigationButton::type);
    return found == navigationButtons.end() ? nullptr : found->get();
}

// Called by the centring component with the container it is heading for. A move from CenterTo is
// taken as it is, while a swipe must first pass the same tests as a tap. Only a real change of
// page leaves the old one and initializes the new one.
void ScreenMain::OnCenter(const Ref<SceneObject>& centered) {
    const auto place = std::ranges::find_if(innerScreenContainers,
                                            [&](auto& c) { return centered && c->object == centered; });
    if (place == innerScreenContainers.end()) return;
    const auto type = eMainSelectionType(place - innerScreenContainers.begin());
    const auto page = PageOf(type);
    if (!centeringToInnerScreen || !page) {   // by a swipe, which may not lead where no tab would
        const auto button = GetNavButton(type);
        // A page without a button, such as Home, counts as open.
        const bool isAllowed =
            page && (!button || button->IsOpen()) && !IsBusy() && !Morvane::instance->inPopupCrazyLand;
        // Glides back to where the player was. Falling back on the selected page is no refusal,
        // hence the second test.
        if (!isAllowed && type != selected) return CenterTo(selected);
        centeringToInnerScreen = true;
        page->CenteringTo();
    }
    SetActiveTo(page, true);
    // Before `selected` changes, since it compares the two to report the change of tab. It may
    // return early, so the line below sets `selected` in any case.
    if (type != selected) OnNavigationSelection(type);
    selected = type;
    if (page == selectedInnerScreen) return;
    // selectedInnerScreen is already the new page while the old one handles OnLeft.
    if (const auto left = std::exchange(selectedInnerScreen, page)) left->OnLeft();
    page->Init(false);
    ShowMainHudElements();
}

void ScreenMain::OnFinished() {
    UpdateVisibility();
    if (selectedInnerScreen) selectedInnerScreen->OnCentered();
    onCenterFinished();
    // Cleared last: while the page and the listeners hear of the arrival, IN_TRANSITION is still
    // true.
    centeringToInnerScreen = false;
}

// Marks the tab of the page and reports the change. It does nothing outside the main screen, while
// a page is busy or in a scripted battle, which is why its callers also set `selected` themselves
// or call it again later.
void ScreenMain::OnNavigationSelection(eMainSelectionType type) {
    if (Morvane::instance->State() != ApplicationState::MainScreen || IsBusy() ||
        TutorialManager::InScriptedBattle())
        return;
    for (const auto& button : navigationButtons) button->Select(button->type == type);
    // Only a change from one page to another is reported. Going from Home to Store sends tabId 2,
    // and the first page after None sends nothing.
    if (selected != eMainSelectionType::None && selected != type && GameDefinition().trackMenuTabTaps) {
        const auto request = Ptr<TrackTabClickRequest>::Make();
        request->tabId = TabId(type);
        KivApiServer::SendRequest("player/trackTabClick", request, {});
    }
    selected = type;
    if (type == eMainSelectionType::Social) KivAudio::PlaySound(eSoundFXType::UI_SwipeQuick);
    // Before RefreshNotifFlags, which hides the daily deal mark once the store has been visited.
    if (type == eMainSelectionType::Store) clickedShop = true;
    RefreshNotifFlags();
}

void ScreenMain::RefreshStoreBadges() {
    const bool isOpen = PlayerManager::ShopAvailable();
    const bool hasOffers = isOpen && PlayerManager::HasNewScheduledOffers();
    // The deals count as new as long as their expiry differs from the one this device last stored
    // as seen.
    const bool hasDeals = isOpen && PlayerManager::DailyStore().expiresAtUnixTimestamp !=
                                        PlayerManager::persistentDeviceData->lastSeenDailyItemsUnixStamp;
    SetActiveTo(storeNotif_Transform, hasOffers);
    SetActiveTo(ValueBundleNotif_Transform, hasOffers);
    SetActiveTo(DailyDealNotif_Transform, hasDeals && IsRowShown() && !clickedShop);
    // After the marks have been switched, so that the visible ones close up.
    StoreNotes_Grid->Reposition();
    // Asks for the lock object and not for ShopAvailable, so the mark waits until the lock has
    // been shaken away.
    SetActiveTo(storeButtonNotif_Transform, InnerScreenStore::instance &&
                                                !storeLock_Transform->object->IsActive() &&
                                                InnerScreenStore::HasAnythingNew());
}

// The best of the season's news; none without any.
static const char* NoteOn(const SeasonState& season) {
    if (season.leveledUp) return "ui_season_notif_leveledup";
    if (season.odBLeveledUp) return "ui_season_notif_leveledup_od";
    if (season.challengesReadyToCollect) return "ui_season_notif_challenge_complete";
    return season.newChallenges ? "ui_season_notif_challenge_new" : nullptr;
}

void ScreenMain::RefreshEventsBadge() {
    const Ref<InnerScreenEvents> page = InnerScreenEvents::instance;
    // SetStateBools runs before NoteOn reads page->state, which keeps the note from being chosen
    // from an older state.
    const bool isDue = page && page->SetStateBools() && !eventLock_Transform->object->IsActive();
    const char* note = isDue ? NoteOn(page->state) : nullptr;
    SetActiveTo(eventNotif_Transform, note != nullptr);
    if (note) eventLabel_KivLabel->SetToken(note);
}

void ScreenMain::RefreshNotifFlags() {
    RefreshStoreBadges();
    RefreshEventsBadge();
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    // Comes before the Social mark is set below, so opening that page clears the mark within the
    // same call. The flags are saved, and stay cleared after a restart.
    if (selected == eMainSelectionType::Social && (device.hasNewFriends || device.hasNewRequests)) {
        device.hasNewFriends = device.hasNewRequests = false;   // the player sees them
        device.Save();
    }
    SetActiveTo(teamNotif_Transform, bool(PlayerManager::GetUpgradableCardForCurrentTeam(true)));
    SetActiveTo(teamButtonNotif_Transform, device.HasNewCards() && !TutorialManager::InNewFTUE());
    SetActiveTo(socialButtonNotif_Transform, device.hasNewFriends || device.hasNewRequests);
    if (ScreenOverlay::instance) ScreenOverlay::instance->ShowNewIconMark(ShouldShowNewIcon());
}

// What the player owns when this device first asks is nothing new.
bool ScreenMain::ShouldShowNewIcon() {
    DevicePersistentData& device = *PlayerManager::persistentDeviceData;
    // Read before the loop, which fills the list: afterwards it would no longer be empty. If the
    // player owns three icons on the first call, all three are stored and nothing is marked; a
    // fourth one won later returns true.
    const bool isFirst = device.currentIcons.empty();
    for (const auto& icon : KivDefinition::GetDefs<PlayerProfileIconDef>()) {
        if (!icon->PlayerOwns() || Contains(device.currentIcons, icon->id)) continue;
        // Leaves without storing the icon, so the mark stays until something else adds it to
        // currentIcons.
        if (!isFirst) return true;
        device.currentIcons.push_back(icon->id);
    }
    if (isFirst) device.Save();
    return false;
}

void ScreenMain::ShowChallengeMark(bool show) { SetActiveTo(socialNotif_Transform, show); }

// One busy page is enough, even if it is not the selected one. Without a hub nothing is busy.
bool ScreenMain::IsBusy() {
    return instance && std::ranges::any_of(instance->innerScreens,
                                           [](const auto& page) { return page && page->IsBusy(); });
}

// Chooses what the overlay shows for the current page. Home, or no page yet, uses one of the hub's
// own masks; any other page decides for itself and has to be loaded.
void ScreenMain::ShowMainHudElements() {
    if (!instance || !KivUI::IsShowingUI<ScreenMain>() || TutorialManager::InScriptedBattle()) return;
    const bool isHome =
        instance->selected == eMainSelectionType::Home || instance->selected == eMainSelectionType::None;
    if (!isHome)
        instance->PageOf(instance->selected)->ShowElementBits();
    else if (Morvane::instance->State() <= ApplicationState::MainScreen)
        GAME::ShowOverlayBits(PlayerManager::InTrainingArena() ? ScreenOverlay::MAIN_SHOW_MASK_TRAINING_ARENA
                                                               : ScreenOverlay::MAIN_SHOW_MASK);
}

// True while anything moves that a tap or the back key could disturb. The chain of popups counts
// only outside lessons, because a lesson can be one of its steps.
bool ScreenMain::IN_TRANSITION() const {
    return (Morvane::instance->inPopupCrazyLand && !TutorialManager::InAnyTutorial()) || navButtonCR ||
           scrollViewIsMoving || centeringToInnerScreen || KivUI::TransitionInProgress() ||
           !CmpChestPip::currentChestPips.empty() ||
           (InnerScreenEvents::instance && InnerScreenEvents::instance->inSomeSortOfTransition) ||
           (ScreenOverlay::instance && ScreenOverlay::instance->inScreenTransition);
}

// Stricter than the opposite of IN_TRANSITION: it also needs focus, the main screen and the active
// state, so both can be false at once.
bool ScreenMain::NOT_IN_TRANSITION() const {
    return hasFocus && Morvane::instance->State() == ApplicationState::MainScreen && state == State::Active &&
           !IN_TRANSITION();
}

// Asked each frame by LateUpdate. During a lesson the back key works on a PC only; otherwise the
// shield decides. Home also holds it back while an unlocked tier is still to be shown.
bool ScreenMain::CAN_EXIT() const {
    // Who cannot tap cannot go back.
    const bool isHeld =
        TutorialManager::InAnyTutorial() ? !KivPlatform::IsPC() : ScreenOverlay::instance->IsShieldUp();
    const bool isLadderDue =
        selected == eMainSelectionType::Home && PlayerManager::persistentDeviceData->showUnlockedTier;
    return IsBackPressed() && NOT_IN_TRANSITION() && !isHeld && !isLadderDue;
}

void ScreenMain::DeselectButtons() {
    for (const auto& button : navigationButtons) button->Select(false);
}

void ScreenMain::HideButtons() {
    for (const auto& button : navigationButtons) button->Hide();
    BottomBarBg_Sprite->SetAlpha(0);
}

// Stops the earlier fade first, or the two would both write the alpha, and starts from the present
// value so that turning round halfway makes no jump.
void ScreenMain::FadeBand(float to) {
    GAME::StopCR(bandCR);
    bandCR = GAME::RunCR(KivCR::FadeCR(BottomBarBg_Sprite, BottomBarBg_Sprite->Alpha(), to, BAND_SECONDS));
}

Routine ScreenMain::TransInCR() {
    DeselectButtons();
    // ToggleNavigationButtons has already started the row, so hiding it now would throw the tabs
    // back.
    const bool isRowComing = bool(navButtonCR);   // the page before was another one
    if (!isRowComing) HideButtons();
    ShowMainHudElements();
    if (selected == eMainSelectionType::Home && !isRowComing) co_yield ShowNavButtonsCR();
    // The tabs were deselected above, so this highlights the current one anew.
    OnNavigationSelection(selected);
}

Routine ScreenMain::TransOutCR() { return HideNavButtonsCR(); }

// Stops the running row before comparing. Halfway through, the state is InTransition and matches
// neither end, so a new routine starts in either direction. The moves of single tabs run as
// routines of their own and go on to their end.
void ScreenMain::ToggleNavigationButtons(bool show) {
    GAME::StopCR(navButtonCR);
    if (showingNavButtonsState == (show ? eTransitionState::Showing : eTransitionState::Hiding)) return;
    navButtonCR = StartRoutine(show ? ShowNavButtonsCR() : HideNavButtonsCR());
}

// The four tabs start about 0, 0.05, 0.1 and 0.15 s after the first. The routine does not wait for
// a move to finish before it starts the next, so they overlap.
Routine ScreenMain::ShowNavButtonsCR() {
    showingNavButtonsState = eTransitionState::InTransition;
    SetActiveTo(navButtons_Transform, true);
    FadeBand(1);
    // A tab that is still selected would not highlight again when OnNavigationSelection marks it
    // below.
    DeselectButtons();
    for (size_t i = 0; i < navigationButtons.size(); ++i) {
        GAME::RunCR(navigationButtons[i]->ShowCR());
        co_yield Seconds{BUTTON_DELAY};
    }
    showingNavButtonsState = eTransitionState::Showing;
    OnNavigationSelection(selected);
    RefreshNotifFlags();
}

Routine ScreenMain::HideNavButtonsCR() {
    showingNavButtonsState = eTransitionState::InTransition;
    RefreshNotifFlags();
    FadeBand(0);
    DeselectButtons();
    // Tests before it decrements, so the unsigned index runs 3, 2, 1, 0 for four tabs and never
    // wraps, not even for an empty row.
    for (size_t i = navigationButtons.size(); i-- > 0;) {
        GAME::RunCR(navigationButtons[i]->HideCR());
        co_yield Seconds{BUTTON_DELAY};
    }
    showingNavButtonsState = eTransitionState::Hiding;
    SetActiveTo(navButtons_Transform, false);
}

// The containers' colliders go with the scroll view, for they are what catches the swipe.
void ScreenMain::EnableScrolling(bool enable) {
    InnerScreens_ScrollView->SetEnabled(enable);
    for (const auto& container : innerScreenContainers)
        container->GetComponent<BoxCollider2D>()->SetEnabled(enable);
}

void ScreenMain::AlphaHide() { StartRoutine(FadeOutCR(panel)); }
void ScreenMain::AlphaShow() {
    // The callback comes after the fade, so the chests and the season on Home are refreshed once
    // they can be seen.
    StartRoutine(FadeInCR(panel, 1, 0, 0, [] {
        if (!InnerScreenHome::instance) return;
        InnerScreenHome::instance->RefreshChests(0);
        InnerScreenHome::instance->seasonCmp->Initialize();
    }));
}

void ScreenMain::OnGainFocus() {
    UIBase::OnGainFocus();
    // Other interface on top may need the drag for itself, so scrolling comes back only when the
    // hub is the topmost.
    if (KivUI::IsTopUI<ScreenMain>()) EnableScrolling(GameDefinition().useInnerScreenScrolling);
    if (!TutorialManager::InAnyTutorial()) ShowMainHudElements();
    if (selectedInnerScreen) selectedInnerScreen->OnGainFocus();
    if (ScreenOverlay::instance) ScreenOverlay::instance->CheckForFriendChallenges();
}

void ScreenMain::Tick(float dt) {
    UIBase::Tick(dt);
    if (selectedInnerScreen) selectedInnerScreen->Tick(dt);
    // Before scrollViewIsMoving is updated below, so the tabs react to the start of a scroll one
    // frame later.
    for (const auto& button : navigationButtons) button->Tick();
    const auto spring = InnerScreens_ScrollView->GetComponent<SpringPanel>();
    scrollViewIsMoving = InnerScreens_ScrollView->IsDragging() || (spring && spring->IsEnabled());
    if (!spring || !spring->IsEnabled()) centeringToInnerScreen = false;   // a finger may have stopped it
    // While a finger drags, pages come into view without any centring; OnFinished does this for
    // the moves that end by themselves.
    if (InnerScreens_ScrollView->IsDragging()) UpdateVisibility();
}

// Leaves selectedInnerScreen set, so that the next Init comes back to the same page. The arena
// stays too, unless the main screen itself is being left.
void ScreenMain::Cleanup() {
    scrollViewIsMoving = false;
    if (selectedInnerScreen) selectedInnerScreen->OnLeft();
    // Chests are opened and cards grow in front of it.
    if (managementRefs) SetActiveTo(managementRefs->container, true);
    if (Morvane::instance->State() != ApplicationState::MainScreen) ShowManagementArenaAndUnits(false);
}

void ScreenMain::LateUpdate() {
    if (CAN_EXIT()) HandleBackKey();

    // The arena is not drawn below a page that covers it: with its own ground, or with a dim that lets nothing through.
    const bool restsOnPage = selectedInnerScreen && selected != eMainSelectionType::Home &&
                             !scrollViewIsMoving && !centeringToInnerScreen && panel->Alpha() >= 1;
    // A page with a dim hides the arena only once that is fully opaque: at an alpha of 0.8 the
    // arena still shows through and has to be drawn.
    const bool hidesArena = restsOnPage && (!selectedInnerScreen->useDim || MainDimPanel_Panel->Alpha() >= 1);
    if (managementRefs) SetActiveTo(managementRefs->container, !hidesArena);
}

// The first that applies takes the key: the overlay's back button, then a top element that handles
// it itself, then the hub. On Home the hub asks whether to quit; elsewhere it goes Home, unless a
// page is busy or the player is held on the season screen.
void ScreenMain::HandleBackKey() {
    if (Has(ScreenOverlay::instance->currentMask, OverlayElementType::backButton))
        return ScreenOverlay::instance->OnBackButtonClick();
    if (const auto top = KivUI::GetTopElement(); top && top->HandlesEscapeManually()) return;
    if (selected == eMainSelectionType::Home)
        ShowExitPopup();
    else if (!IsBusy() && !Morvane::instance->forcedToSeasonScreen)
        CenterTo(eMainSelectionType::Home);
}

void ScreenMain::ComingSoonPopup() {
    if (TutorialManager::InScriptedBattle()) return;
    KivAudio::PlaySound(eSoundFXType::UIUnitLocked);
    Morvane::QueuePopupDialogue(OkMessage("ui_coming_soon_title", "ui_coming_soon_body"));
}

void ScreenMain::ShowExitPopup() {
    GAME::ShowYesNo([] { Engine::Quit(); }, nullptr, KivLoc::GetText("ui_quit_title"), "", "",
                    KivLoc::GetText("ui_quit_confirm"));
}

void ScreenMain::LocalizationChanged(eKivLocLanguage newLanguage) {
    UIBase::LocalizationChanged(newLanguage);
    for (const auto& page : innerScreens)
        if (page) page->ShowAnew();
}

void ScreenMain::OnScreenSizeChange() {
    UIBase::OnScreenSizeChange();
    // First of all, since the containers must have their new places before the page is centred
    // again below.
    SetScreenSettings();
    // A screen above that has taken the camera waits for its arrival.
    if (managementCamFocus && managementCamFocus->Aim().extents == totalDisplayBounds.extents)
        FrameManagementArena();
    if (!PageOf(selected)) return;
    // Pages glide when the player goes to another one, not when the window has changed around them. One that was on its
    // way has arrived.
    const bool wasOnItsWay = std::exchange(centeringToInnerScreen, true);   // or it would count as a swipe
    InnerScreenGrid_KivCenterOnChild->InstaCenterOn(innerScreenContainers[size_t(selected)]->transform);
    // A glide that was cut short still has to report its arrival, or the page and the listeners of
    // onCenterFinished would go on waiting.
    if (wasOnItsWay) OnFinished();
    centeringToInnerScreen = false;
}

void ScreenMain::FadeDim(float to, float seconds) {
    GAME::StopCR(fadeDimCR);
    fadeDimCR = GAME::RunCR(KivCR::FadeCR(MainDimPanel_Panel, MainDimPanel_Panel->Alpha(), to, seconds));
}

void ScreenMain::FadeInDim(Color top, Color bottom) {
    // Leaves a dim that can still be seen as it is, so its colours never change in plain sight.
    if (MainDimPanel_Panel->Alpha() > 0.001f) return;
    MainDim_Sprite->SetGradient(top, bottom);
    const KivUISettings& settings = *KivUI::CurrentSettings();
    FadeDim(settings.innerScreenAlphaValue, settings.innerScreenAlphaTin);
}

void ScreenMain::FadeOutDim() {
    // Skipped when there is nothing to fade, which also leaves a running fade alone that has not
    // begun to show.
    if (MainDimPanel_Panel->Alpha() > 0) FadeDim(0, KivUI::CurrentSettings()->innerScreenAlphaTout);
}
