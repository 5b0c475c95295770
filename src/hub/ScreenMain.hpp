#pragma once
#include "battle/KivCamSettings.hpp"
#include "core/Event.hpp"
#include "hub/MainNavigationButton.hpp"
#include "hub/MainSelection.hpp"
#include "ui/UIBase.hpp"
#include <array>

class CamBoundsFocus;
class Grid;
class KivButton;
class KivCenterOnChild;
class KivLabel;
class ManagementArenaRefs;
class SceneProp;
class ScrollView;
class Sprite;
class UIInnerScreen;

struct ScreenMainContent {
    eMainSelectionType startingScreen = eMainSelectionType::Home;
};

struct eMainSelectionTypeExtensions {
    static std::string GetLOCToken(eMainSelectionType page);   // its name, in the player's language
};

// The hub between battles: five pages side by side, one of them in the middle, and the row of buttons that lead to
// them.
class ScreenMain : public UIBase {
public:
    static inline Ref<ScreenMain> instance;

    eMainSelectionType selected = eMainSelectionType::None;
    Ref<UIInnerScreen> selectedInnerScreen;
    bool scrollViewIsMoving = false;
    Event<> onCenterFinished;   // a page has arrived in the middle

    void OnInnerScreenLoaded(const Ref<UIInnerScreen>& page);
    void CenterTo(eMainSelectionType type);
    MainNavigationButton* GetNavButton(eMainSelectionType type) const;   // Home has none
    void OnNavigationSelection(eMainSelectionType type);
    void RefreshNavButtons();
    static void ShowNavButtons(bool show) { instance->ToggleNavigationButtons(show); }
    void ToggleNavigationButtons(bool show);
    void RefreshNotifFlags();          // the badges that say where something waits
    static bool ShouldShowNewIcon();   // a profile picture that the player has not looked at here
    void ShowChallengeMark(bool show);
    void EnableScrolling(bool enable);
    void AlphaHide();   // for what fills the screen, and back
    void AlphaShow();
    // These two are parts of the answers of hub/HubState.hpp, which says what to ask.
    bool IN_TRANSITION() const;
    bool NOT_IN_TRANSITION() const;
    bool CAN_EXIT() const;   // the player asks to go back in this frame, and may
    bool IsRowMoving() const { return showingNavButtonsState == eTransitionState::InTransition; }
    bool IsRowShown() const { return showingNavButtonsState == eTransitionState::Showing; }
    static bool IsBusy();   // one of the pages waits for the server
    static void ShowMainHudElements();
    static void ShowExitPopup();
    static void ShowArenaPopup(bool closeAfterUnlock, bool sfx);
    static Routine ShowArenaPopupCR(bool closeAfterUnlock, bool sfx);   // plays the unlock if one waits
    static Routine UnlockArenaCR();
    static void ComingSoonPopup();

    void FadeInDim(Color top, Color bottom);
    void FadeOutDim();
    Vec2 PageWorldSize() const { return finalWorldInnerScreenSize; }
    bool IsVisible(const Bounds& box) const;

    // ScreenMainArena.cpp: the player's arena lies behind the Home page, in three dimensions.
    void ShowManagementArenaAndUnits(bool show);
    static inline Ref<CamBoundsFocus> managementCamFocus;
    static inline KivCamSettings managementCamSettings;
    static inline Bounds totalDisplayBounds;   // what the camera frames behind Home
    static inline std::vector<Ref<SceneProp>> currentDisplayUnits;
    static void CreateDisplayUnits();   // hidden, one for each place of a deck. The hub does without them
    static void SetScenePropsStatus(bool active);
    static void StaticCleanup() { currentDisplayUnits.clear(); }
    // The camera hurries there. The size is what it sees of the world on a screen of the standard size; the hub's next
    // showing takes it back.
    void FocusOn(Vec2 center, Vec2 size, std::function<void()> onArrived);

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void OnGainFocus() override;
    void Tick(float dt) override;
    void Cleanup() override;
    void LateUpdate() override;
    void LocalizationChanged(eKivLocLanguage newLanguage) override;
    void OnScreenSizeChange() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

    Ref<ScrollView> InnerScreens_ScrollView;
    Ref<Panel> InnerScreens_Panel, MainDimPanel_Panel;
    Ref<Grid> InnerScreenGrid_Grid, StoreNotes_Grid;
    Ref<KivCenterOnChild> InnerScreenGrid_KivCenterOnChild;
    Ref<Sprite> MainDim_Sprite;
    Ref<Sprite> BottomBarBg_Sprite;
    Ref<Transform> socialNotif_Transform;
    Ref<KivButton> eventsButton_KivButton, teamButton_KivButton, storeButton_KivButton,
        socialButton_KivButton;
    Ref<Transform> eventLock_Transform, teamLock_Transform, storeLock_Transform, socialLock_Transform;
    Ref<Transform> navButtons_Transform, teamButtonNotif_Transform, storeButtonNotif_Transform,
        teamNotif_Transform, socialButtonNotif_Transform, storeNotif_Transform, ValueBundleNotif_Transform,
        DailyDealNotif_Transform, eventNotif_Transform;
    Ref<KivLabel> eventLabel_KivLabel;

private:
    static constexpr size_t PAGES = size_t(eMainSelectionType::COUNT);

    void SetScreenSettings();
    void OnCenter(const Ref<SceneObject>& object);
    void OnFinished();
    void UpdateVisibility();
    void DeselectButtons();
    void HideButtons();
    void RefreshStoreBadges();
    void RefreshEventsBadge();
    Ref<UIInnerScreen> PageOf(eMainSelectionType type) const;
    void HandleBackKey();
    Routine ShowNavButtonsCR();
    Routine HideNavButtonsCR();
    void FadeDim(float to, float seconds);
    void FadeBand(float to);
    void CreateManagementArena();
    void RecreateManagementArena();
    void FrameManagementArena();

    enum class eTransitionState { Showing, Hiding, InTransition };
    eTransitionState showingNavButtonsState = eTransitionState::Showing;
    std::vector<std::unique_ptr<MainNavigationButton>> navigationButtons;
    std::array<Ref<UIInnerScreen>, PAGES> innerScreens;
    std::array<Ref<Widget>, PAGES> innerScreenContainers;
    Ref<ManagementArenaRefs> managementRefs;
    Ptr<ScreenMainContent> content;
    Vec2 laidOutFor{0};   // size of the screen
    Vec2 finalWorldInnerScreenSize{0};
    bool centeringToInnerScreen = false;
    bool clickedShop = false;   // the daily deals are announced until then
    RoutineHandle navButtonCR, fadeDimCR, bandCR;
};
