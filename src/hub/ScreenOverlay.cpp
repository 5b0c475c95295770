/*
 * Runs the layer that lies over the game's screens: bars and buttons at the edges, a full-screen
 * colour, banners, tap effects and scrolling text. OnCreated builds the list of movable elements,
 * and Init hides them and binds the buttons. After that a screen asks for a mask, and
 * ShowElementBits slides elements in or out to match it; currentMask, currentRoutines and
 * inScreenTransition are the shared state that lets one change interrupt another. Tick keeps the
 * rest current in each frame.
 */
#include "hub/ScreenOverlay.hpp"
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/PopupVersus.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivLogger.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/SequenceExtensions.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/CallStack.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Worker.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "engine/ui/UICorner.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/home/InnerScreenHome.hpp"
#include "screens/store/InnerScreenStore.hpp"
#include "screens/team/ScreenLevelUp.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/SlideOutBanner.hpp"
#include "ui/WidgetExtensions.hpp"
#include "ui/effects/CmpTapEffect.hpp"
#include "ui/effects/UILiveEffect.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(ScreenOverlay, UIBase, FriendChallengeContainer_Transform, NewIconUnlocked_Transform,
          Battle_BattleOverlay, Overlay_Sprite, LevelBarFill_Sprite, ProfileIcon_Sprite, backButton_KivButton,
          SettingsButton_KivButton, LeaderboardButton_KivButton, ProfileIconButton_KivButton,
          softCurIcon_KivButton, hardCurIcon_KivButton, profileName_Label, profileLevel_Label,
          LevelBarLabel_Label, softCurVal_Label, hardCurVal_Label, ScrollLabel_Label,
          MaintenanceModeBg_KivButton, NewVersionBg_KivButton, MaintenanceModeContainer_Transform,
          NewVersionContainer_Transform, MaintenanceModeLabel_Label, NewVersionLabel_Label,
          LevelBarFill_UILiveEffect, XPIcon_Sprite, TutorialClickShield_Widget, TapButton_Widget,
          PurchasingClickShield_Sprite, PurchasingSpinner_Transform, Silence_Transform,
          ReloadButton_KivButton, Guidance_Transform, TutorialContainer_Transform,
          TutorialPointer_SkeletonAnimation, TapButton_KivButton, TutorialSettingsButton_KivButton,
          InviteFriendButtonBacking_KivButton, WildcardRareLabel_Label, WildcardEpicLabel_Label,
          WildcardLegendaryLabel_Label, WildcardHeroLabel_Label, ProfileIconTexture_TextureWidget,
          WildcardGrid_Transform)

constexpr float GUI_ELEMENT_DELAY = 0.025f;
constexpr float SETTLE_SECONDS = 0.15f;                 // after the last slide, before buttons answer again
constexpr int MARGIN = 10;                              // of the full-screen colour beyond the edges
constexpr float SCROLL_SECONDS = 2, SCROLL_SPEED = 6;   // units a second
constexpr float SCROLL_GONE_SECONDS = 1.5f;             // it fades during the last of them
constexpr float SCROLL_EDGE = 0.05f;   // world units that a text keeps from the screen's edges

void ScreenOverlay::OnCreated() {
    instance = this;
    // Balanced by the Remove in OnDestroyed; a handler left behind would be called on a destroyed
    // overlay.
    KivUI::OnScreenResize.Add(this, &ScreenOverlay::CoverScreen);
    if (Overlay_Sprite) Overlay_Sprite->SetColor(Color::CLEAR);
    AddElements();
    for (const Ref<Component>& hidden : std::initializer_list<Ref<Component>>{
             ScrollLabel_Label, TutorialClickShield_Widget, PurchasingClickShield_Sprite, Silence_Transform,
             TutorialContainer_Transform, TapButton_KivButton, TutorialSettingsButton_KivButton})
        SetActiveTo(hidden, false);
    for (const auto& number : {softCurVal_Label, hardCurVal_Label, profileLevel_Label, LevelBarLabel_Label,
                               WildcardRareLabel_Label, WildcardEpicLabel_Label, WildcardLegendaryLabel_Label,
                               WildcardHeroLabel_Label})
        number->GetComponent<KivLabel>()->NeverUseDynamicFont();
    softCurrency.label = softCurVal_Label;
    hardCurrency.label = hardCurVal_Label;
    SetEnabledTo(LevelBarFill_UILiveEffect, false);
    TapButton_KivButton->clickCallback = [this] { TappedArea(); };
    ReloadButton_KivButton->clickCallback = [] { Morvane::instance->ReloadGame(); };
    purchasingSpinner = CmpSpinner::Spawn(PurchasingSpinner_Transform);
    purchasingSpinner->SetDepth(PurchasingClickShield_Sprite->Depth() + 1);
    InitializeSlideouts();
    ScaleCorners(*object);
}

void ScreenOverlay::ScaleCorners(SceneObject& screen) {
    for (const auto& corner : screen.GetComponentsInChildren<UICorner>(true))
        corner->transform->SetLocalScale(Vec3(KivPlatform::Instance().GetUIScaling()));
}

// Tick and the two setters of start times use both banners directly, so OnCreated has to make them
// before any of those is called.
void ScreenOverlay::InitializeSlideouts() {
    maintenanceBanner =
        std::make_unique<SlideOutBanner>(MaintenanceModeBg_KivButton, MaintenanceModeContainer_Transform,
                                         MaintenanceModeLabel_Label, "ui_maintenance_mode_slideout_message");
    newVersionBanner =
        std::make_unique<SlideOutBanner>(NewVersionBg_KivButton, NewVersionContainer_Transform,
                                         NewVersionLabel_Label, "ui_new_version_slideout_message");
}

// Defaulted here because a unique_ptr can only destroy a SlideOutBanner where that type is
// complete.
ScreenOverlay::~ScreenOverlay() = default;

void ScreenOverlay::SetMaintenanceModeStartTime(int64_t time) { maintenanceBanner->SetStartTime(time); }
void ScreenOverlay::SetNewVersionStartTime(int64_t time) { newVersionBanner->SetStartTime(time); }

// Turns each row of the table into an element that a mask can move. Rows may share a type, so one
// bit moves them together while their delays stagger them: LeftRuvududoInfo gets 0 s,
// LeftEngineInfo 1 × 0.025 = 0.025 s and LeftRankInfo 0.05 s.
void ScreenOverlay::AddElements() {
    struct Row {
        OverlayElementType type;
        HUDHideDirection direction;
        const char* container;
        int delays;
        float modifier;
    };
    using enum OverlayElementType;
    using enum HUDHideDirection;
    static constexpr Row ROWS[] = {
        {currencies, Up, "softCurConainer", 0, 1},
        {currencies, Up, "hardCurContainer", 1, 1},
        {playerProfileTab, Up, "profileContainer", 0, 1},
        {debugButton, Left, "DebugContainer", 0, 1},
        {debugSlideout, Left, "DebugSlideoutContainer", 0, 1},
        {backButton, Left, "backContainer", 0, 1},
        {leftInfo, Left, "LeftRuvududoInfo", 0, 2},
        {leftInfo, Left, "LeftEngineInfo", 1, 2},
        {leftInfo, Left, "LeftRankInfo", 2, 1},
        {leftInfo, Left, "LeftEmoteButtonSuperContainer", 2, 1},
        {rightInfo, Right, "RightRuvududoInfo", 0, 2},
        {rightInfo, Right, "RightEngineInfo", 1, 2},
        {rightInfo, Right, "RightRankInfo", 2, 1},
        {rightInfo, Right, "RightEmoteButtonSuperContainer", 2, 1},
        {timer, Up, "TimerContainer", 0, 1},
        {abilities, Down, "AbilitiesContainer", 0, 1},
        {teamFighters, Down, "TeamFightersContainer", 0, 1},
        {KOContainers, Up, "LeftLifeBacking", 0, 1},
        {KOContainers, Up, "RightLifeBacking", 0, 1},
        {settingsContainer, Down, "SettingsContainer", 0, 1},
        {settingsContainer, Down, "TutorialSettingsContainer", 0, 1},
        {leaderboardContainer, Down, "LeaderboardContainer", 0, 1},
        {wildcardContainer, Up, "WildcardContainer", 0, 1},
        {inviteFriendContainer, Down, "InviteFriendContainer", 0, 1},
    };
    const auto widgets = object->GetComponentsInChildren<Widget>(true);
    for (const Row& row : ROWS) {
        // Takes the first widget whose name equals the container's letter for letter, so a widget
        // renamed in the layout must be renamed in the table too. A row without a widget is logged
        // and left out, and the others still work.
        const auto found = std::ranges::find_if(
            widgets, [&](const Ref<Widget>& w) { return w->object->name == row.container; });
        if (found == widgets.end()) {
            KivLogger::LogError("The overlay has no widget {0}: no mask will show it", row.container);
            continue;
        }
        totalElements.push_back(std::make_unique<OverlayElement>(
            row.type, row.direction, *found, GUI_ELEMENT_DELAY * float(row.delays), row.modifier));
    }
}

void ScreenOverlay::Init() {
    UIBase::Init();
    CoverScreen();
    Battle_BattleOverlay->Init();
    // The exchange hands back the old flag, so the positions are updated on the first Init only,
    // and before InstantHideAll puts the elements away.
    if (!std::exchange(initializedHUDElements, true)) OverlayElement::UpdateAllPositions(totalElements);
    OverlayElement::InstantHideAll(totalElements);
    canUpdateLevelFill = true;
    BindButtons();
}

// What lies over the whole screen.
void ScreenOverlay::CoverScreen() {
    const int width = int(KivUI::cachedSize.x) + MARGIN, height = int(KivUI::cachedSize.y) + MARGIN;
    for (const Ref<Widget>& cover : std::initializer_list<Ref<Widget>>{
             Overlay_Sprite, TutorialClickShield_Widget, PurchasingClickShield_Sprite})
        cover->SetSize(width, height);
}

void ScreenOverlay::OnDestroyed() {
    UIBase::OnDestroyed();
    KivUI::OnScreenResize.Remove(this, &ScreenOverlay::CoverScreen);
}

void ScreenOverlay::LocalizationChanged(eKivLocLanguage newLanguage) {
    UIBase::LocalizationChanged(newLanguage);
    lastVisualXP = -1;   // the label may hold a word
    // Writes the value last shown, not the player's balance, so a change of language alone alters
    // no number.
    softCurVal_Label->SetText(ToCommaString(softCurrency.shown));
    hardCurVal_Label->SetText(ToCommaString(hardCurrency.shown));
    RefreshWildcards();
}

// Each callback is assigned, not added, so a repeated Init replaces it and one tap still acts
// once.
void ScreenOverlay::BindButtons() {
    backButton_KivButton->clickCallback = [this] { OnBackButtonClick(); };
    ProfileIconButton_KivButton->clickCallback = [] { Morvane::instance->PlayerProfileClicked(); };
    SettingsButton_KivButton->clickCallback =
        TutorialSettingsButton_KivButton->clickCallback = [] { Morvane::instance->ShowOptions(); };
    LeaderboardButton_KivButton->clickCallback = [this] { ShowLeaderboard(); };
    InviteFriendButtonBacking_KivButton->clickCallback = [this] { InviteFriendClicked(); };
    softCurIcon_KivButton->clickCallback = [this] { SoftCurrencyIconsClicked(); };
    hardCurIcon_KivButton->clickCallback = [this] { HardCurrencyIconsClicked(); };
}

// Both currency icons ask this first, because ShowStoreCurrencySection itself does not look at
// popups, at whether the hub takes taps or at a forced season screen.
bool ScreenOverlay::CanLeadToStore() const {
    return HubTakesTaps() && !KivUI::IsShowingPopup() && !Morvane::instance->forcedToSeasonScreen;
}

void ScreenOverlay::SoftCurrencyIconsClicked() {
    if (CanLeadToStore()) ShowStoreCurrencySection(eCurrencyType::SoftCurrency);
}

void ScreenOverlay::HardCurrencyIconsClicked() {
    if (CanLeadToStore()) ShowStoreCurrencySection(eCurrencyType::HardCurrency);
}

// While the shop is unavailable, the hub's own store button is clicked, and elsewhere nothing
// happens. With the shop available, a call from outside the hub opens it at the store page; within
// the hub, the other screens are closed and the page is centred and scrolled to the currency.
void ScreenOverlay::ShowStoreCurrencySection(eCurrencyType currency) {
    if (Morvane::instance->State() != ApplicationState::MainScreen || TutorialManager::InScriptedBattle())
        return;
    const bool inHub = KivUI::IsShowingUI<ScreenMain>();
    if (!PlayerManager::ShopAvailable()) {
        if (inHub)
            ScreenMain::instance->GetNavButton(eMainSelectionType::Store)->Click();   // tells when it opens
        return;
    }
    if (!inHub) return Morvane::instance->ShowMainScreen(eMainSelectionType::Store, true);
    KivUI::CloseAllExceptUI<ScreenMain>();
    ScreenMain::instance->CenterTo(eMainSelectionType::Store);
    // The store may still be switching sections, so the rest waits for that to end. This function
    // may have returned by then, hence the currency captured by value. The tab is selected first
    // because the scroll goes to a place within it.
    RoutineHost::RunWhen([] { return !InnerScreenStore::instance->IsSwitchingSections(); },
                         [currency] {
                             InnerScreenStore::instance->SelectTab(eStoreTabType::Currency, true, false);
                             InnerScreenStore::instance->ScrollToCurrency(currency);
                         });
}

// Returns the handle of the change, or an empty one if the mask is already current. A change still
// under way is stopped, not awaited, and the new one is then forced.
RoutineHandle ScreenOverlay::ShowElementBits(OverlayElementType mask) {
    if (mask == currentMask) return {};
    const bool forceShow = inScreenTransition;
    if (forceShow && !currentRoutines.empty()) {   // the very first change interrupts none
        // Beside the frames: to find the names of the calls would hold the transition up.
        Worker::Run([calls = Calls()] { return CallStack(calls); },
                    [from = currentMask, mask, count = int(currentRoutines.size())](const auto& calls) {
                        KivLogger::LogWarning(
                            "[ShowElementBits] --> FORCING MASK (CURRENT(-> {0} <-) NEW(-> {1} <-)  "
                            "currentRoutineCount({2})   StackTrace{3})",
                            ToString(from), ToString(mask), count,
                            JoinString(calls, " -> ", &StackFrame::function));
                    });
        RoutineHost::StopCRs(currentRoutines);
    }
    currentRoutines.clear();
    const auto change = RoutineHost::StartCR(ShowElementBitsCR(mask, forceShow));
    // The change itself joins the routines of its elements, so that an interruption stops it too.
    // Otherwise its end would clear inScreenTransition while the next change is still sliding.
    currentRoutines.push_back(change);
    return change;
}

RoutineHandle ScreenOverlay::ShowElementBitsAndBack(OverlayElementType mask,
                                                    std::function<void()> onBackClick) {
    // Stored first, so the action changes even when the mask is already up and ShowElementBits
    // does nothing.
    currentBackAction = std::move(onBackClick);
    return ShowElementBits(mask | OverlayElementType::backButton);
}

Routine ScreenOverlay::ShowElementBitsCR(OverlayElementType mask, bool forceShow) {
    currentMask = mask;
    inScreenTransition = true;
    float longest = 0;
    for (const auto& element : totalElements) {
        const bool wanted = element->IsWantedBy(mask);
        // An element already as wanted is left alone. After an interruption that test is not
        // enough, since a stopped routine may have left its widget half way, so a forced change
        // runs every element again.
        if (wanted == element->showing && !forceShow) continue;
        currentRoutines.push_back(RoutineHost::StartCR(wanted ? element->ShowTransitionCR(longest)
                                                              : element->HideTransitionCR(longest)));
    }
    const bool hasWildcards = Has(mask, OverlayElementType::wildcardContainer);
    SetActiveTo(WildcardGrid_Transform, hasWildcards);
    if (hasWildcards) RefreshWildcards();
    // Waits for the slowest slide and a little more: 0.4 s gives 0.55 s, and a change that moves
    // nothing still takes 0.15 s.
    co_yield Seconds{longest + SETTLE_SECONDS};
    inScreenTransition = false;
}

// A tap while elements slide or the level-up screen shows is dropped, not kept for later. The
// action is the one ShowElementBitsAndBack stored last; a plain ShowElementBits leaves it in
// place.
void ScreenOverlay::OnBackButtonClick() {
    if (!inScreenTransition && !KivUI::IsShowingUI<ScreenLevelUp>()) SafeInvoke(currentBackAction);
}

void ScreenOverlay::FadeOverlay(Color color, float startAlpha, float endAlpha, float time,
                                std::function<void()> onComplete) {
    StartRoutine(FadeOverlayCR(color, startAlpha, endAlpha, time, std::move(onComplete)));
}

// The colour's own alpha is ignored in favour of startAlpha. The arguments are held by value
// because the coroutine lives on after FadeOverlay has returned.
Routine ScreenOverlay::FadeOverlayCR(Color color, float startAlpha, float endAlpha, float time,
                                     std::function<void()> onComplete) {
    Overlay_Sprite->SetColor({color.r, color.g, color.b, startAlpha});
    co_yield KivCR::Fade([this](float alpha) { FadeOverlaySprite(alpha); }, startAlpha, endAlpha, time);
    SafeInvoke(onComplete);
}

void ScreenOverlay::FadeOverlaySprite(float alpha) { Overlay_Sprite->SetAlpha(alpha); }

void ScreenOverlay::Tick(float dt) {
    UIBase::Tick(dt);
    CheckForTapEffects();
    Battle_BattleOverlay->Tick();
    maintenanceBanner->Tick();
    newVersionBanner->Tick();
    TellOfSilence();
    // Set in each tick, so hiding or showing these two buttons from elsewhere would not last
    // beyond the next one.
    SetActiveTo(SettingsButton_KivButton, !KivUI::IsShowingUI<ScreenLevelUp>());
    SetActiveTo(LeaderboardButton_KivButton, !KivUI::IsShowingUI<ScreenLevelUp>());
    // What stands above works without player data, so the banners and the sign of silence can
    // appear before it arrives. The name, balances, icon and level bar need it.
    if (!PlayerManager::playerData) return;
    RefreshPlayerDataUI();
    if (canUpdateLevelFill) TickPlayerLevelBar();
}

// Everybody on the hub: sooner or later all that is tapped there waits for the server. A message that can be tapped says
// itself what is amiss.
void ScreenOverlay::TellOfSilence() {
    using enum ApplicationState;
    const auto& app = Morvane::instance;
    const bool isOnHub = app && (app->State() == MainScreen || app->State() == SearchingForMatch);
    // A popup behind a raised click shield cannot be tapped, so it does not count as a message and
    // the sign is shown all the same.
    const bool hasMessage = KivUI::IsTopUI<PopupDialogue>() && !IsShieldUp();
    SetActiveTo(Silence_Transform, KivApiServer::IsSilent() && isOnHub && !hasMessage);
    // A match that begins without the player is lost: who searches can cancel.
    SetActiveTo(ReloadButton_KivButton, KivApiServer::CannotTell() && !KivUI::IsShowingUI<PopupVersus>());
}

void ScreenOverlay::CheckForTapEffects() {
    // A missing app instance counts as not in battle, while missing settings mean no effect.
    const bool wanted = Morvane::localSettings && Morvane::localSettings->enableTapFx &&
                        !(Morvane::instance && Morvane::instance->InBattle());
    if (wanted && Morvane::input && Morvane::input->SystemClicked())
        CmpTapEffect::Spawn(transform)->SetContent(Morvane::input->GetVirtualCursorPosition());
}

void ScreenOverlay::RefreshPlayerDataUI() {
    const auto& player = PlayerManager::playerData;
    // InitPlayerProfileIcon dereferences playerData at once, so this test stands for it too.
    if (!player) return;
    profileName_Label->SetText(player->name);
    RefreshBalances();
    InitPlayerProfileIcon();
}

void ScreenOverlay::InitPlayerProfileIcon() {
    const PlayerClientData& player = *PlayerManager::playerData;
    const std::string& facebookId = player.facebookData->facebookId;
    // This runs in each tick, so an unchanged pair of ids ends it here. If only the Facebook id
    // changes, the picture is still shown anew, since ProfilePicture::Show takes that id as well.
    if (shownIconId == player.profileIconId && shownFacebookId == facebookId) return;
    const auto icon = KivDefinition::LookupDefinition<PlayerProfileIconDef>(player.profileIconId);
    if (!icon) return;   // the definitions come after the login
    // Remembered only once the definition is found. Set earlier, a first miss would count as shown
    // and the icon would not be tried again in the next tick.
    shownIconId = player.profileIconId;
    shownFacebookId = facebookId;
    ProfilePicture::Show(*icon, ProfileIcon_Sprite, ProfileIconTexture_TextureWidget, facebookId);
}

void ScreenOverlay::ShowScrollingText(const std::string& text, Vec3 position, ScrollingTextOptions options) {
    // One label serves for each text, so a new one cuts off the old, whose routine would otherwise
    // go on moving and fading it.
    RoutineHost::StopCR(scrollingTextCR);
    scrollingTextCR = RoutineHost::StartCR(ShowTextCR(text, position, std::move(options)));
}

Routine ScreenOverlay::ShowTextCR(std::string text, Vec3 position, ScrollingTextOptions options) {
    Label& label = *ScrollLabel_Label;
    label.SetText(text);
    label.GetComponent<KivLabel>()->SetStyle({.fontId = int(eLabelFontType::DisplayBold),
                                              .colorId = int(options.color),
                                              .sizeId = int(eLabelSizeType::Size40),
                                              .strokeId = int(eLabelStrokeType::Black)});
    label.SetDepth(options.depth);
    label.transform->SetPosition({position.x, position.y, label.transform->Position().z});
    label.transform->SetLocalScale(Vec3(1));
    SetActiveTo(ScrollLabel_Label, true);
    // Has to follow the text, style and scale, which decide the label's width, and precede the
    // reading of place, so that the climb starts from the corrected position.
    WidgetExtensions::ClampWithinCamXBounds(ScrollLabel_Label, SCROLL_EDGE);
    const Vec3 place = label.transform->LocalPosition();
    // Also asked before the first step: if a transition is already running, the loop is skipped
    // and the text is hidden at once.
    const auto isInterrupted = [ignore = options.ignoreTransitions] {
        return !ignore && (KivUI::TransitionInProgress() ||
                           (ScreenMain::instance && ScreenMain::instance->IN_TRANSITION()));
    };
    // It only follows the parent: as a child it would be destroyed or pooled with it.
    const auto parentPlace = [&] { return label.transform->Parent()->ToLocal(options.parent->Position()); };
    // Only the parent's movement from here on counts: if it goes from (10, 0) to (14, 2) in the
    // label's space, the text is carried by (4, 2).
    const Vec3 parentStart = options.parent ? parentPlace() : Vec3(0);
    Vec3 carried{0};
    for (float since = 0; since < SCROLL_SECONDS && !isInterrupted(); since += RoutineHost::dt) {
        // When the parent is gone or inactive, the last offset stays, so the text climbs on from
        // where it was instead of jumping back.
        if (options.parent && options.parent->object->IsActiveInHierarchy())
            carried = parentPlace() - parentStart;
        // At 0.5 s the text is 3 units up and still opaque, at 1 s it is 6 up at half alpha, and
        // at 1.5 s it is 9 up and invisible.
        label.transform->SetLocalPosition(place + carried + Vec3(0, SCROLL_SPEED * since, 0));
        label.SetAlpha(Clamp01(SCROLL_GONE_SECONDS - since));
        co_yield NextFrame{};
        // The label can be destroyed during the yield, which would leave the reference to it
        // dangling, so this test comes before any further use.
        if (!ScrollLabel_Label) co_return;   // the game loads itself again
    }
    // Reached after an interruption by a transition as well as at the end. A routine stopped by
    // ShowScrollingText does not get here, but the next text reuses the label.
    SetActiveTo(ScrollLabel_Label, false);
}
