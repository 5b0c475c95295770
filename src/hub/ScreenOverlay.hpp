#pragma once
#include "hub/MainSelection.hpp"
#include "platform/Pauses.hpp"
#include "ui/OverlayElement.hpp"
#include "ui/UIBase.hpp"

class BattleOverlay;
class CmpSpinner;
class KivButton;
class Label;
class SkeletonAnimation;
class SlideOutBanner;
class Sprite;
class TextureWidget;
class UILiveEffect;
struct OpenChestData;
enum class eCurrencyType;
enum class eLabelColorType;
struct FriendData;
struct PlayerLevelDef;

// Lies above every screen for the application's whole life: currencies, profile, the buttons at the edges, and the
// widgets of a battle. Screens say which of its elements they want to see.
class ScreenOverlay : public UIBase {
public:
    static inline Ref<ScreenOverlay> instance;

    using Bits = OverlayElementType;
    static constexpr Bits SHOP_SHOW_MASK = Bits::currencies;
    static constexpr Bits SOCIAL_SHOW_MASK = Bits::inviteFriendContainer;
    static constexpr Bits TEAM_SHOW_MASK = Bits::currencies | Bits::wildcardContainer;
    static constexpr Bits MAIN_SHOW_MASK_TRAINING_ARENA =
        Bits::currencies | Bits::playerProfileTab | Bits::settingsContainer;
    static constexpr Bits MAIN_SHOW_MASK = MAIN_SHOW_MASK_TRAINING_ARENA | Bits::leaderboardContainer;
    static constexpr Bits PLAYING_SHOW_MASK = Bits::leftInfo | Bits::rightInfo | Bits::timer |
                                              Bits::abilities | Bits::teamFighters | Bits::KOContainers;

    OverlayElementType currentMask = OverlayElementType::None;
    bool inScreenTransition = true;   // until the first change of the mask has ended
    std::function<void()> currentBackAction;

    // None when that mask is shown already.
    RoutineHandle ShowElementBits(OverlayElementType mask);
    RoutineHandle ShowElementBitsAndBack(OverlayElementType mask, std::function<void()> onBackClick);
    void OnBackButtonClick();
    void ShowLeaderboard();
    void InviteFriendClicked();
    Ref<Transform> InviteFriendButton() const;
    void SoftCurrencyIconsClicked();
    void HardCurrencyIconsClicked();
    static void ScaleCorners(SceneObject& screen);           // as the platform wants them
    void ShowNewIconMark(bool show);                         // on the profile picture
    void ShowStoreCurrencySection(eCurrencyType currency);   // from the hub, once the player has one

    // Opens chests on their screen, in place of everything, and gives the player what they hold. Then the hub shows
    // that page. The completion comes also without a chest.
    void ShowRewards(std::vector<Ptr<OpenChestData>> data, eMainSelectionType mainScreenTab,
                     std::function<void()> completeCallback = nullptr,
                     eStoreTabType storeTab = eStoreTabType::Chests);
    Ref<Transform> CurrencyIcon(eCurrencyType currency) const;   // where rewards fly to
    Ref<Transform> BackButton() const;

    void RefreshPlayerDataUI();
    void RefreshWildcards();

    // Floats up from a place and fades; one at a time. A screen that comes or goes ends it.
    struct ScrollingTextOptions {
        eLabelColorType color{1};   // white
        Ref<Transform> parent;      // moves with it
        int depth = 400;
        bool ignoreTransitions = false;
    };
    void ShowScrollingText(const std::string& text, Vec3 position, ScrollingTextOptions options);
    void ShowScrollingText(const std::string& text, Vec3 position) { ShowScrollingText(text, position, {}); }

    // ScreenOverlaySocial.cpp: banners for challenges of friends, one after the other and only over the hub.
    void QueueFriendChallengeRequest(const Ptr<FriendData>& challenger);
    void CheckForFriendChallenges();

    // Unix times of the server; -1 is none.
    void SetMaintenanceModeStartTime(int64_t time);
    void SetNewVersionStartTime(int64_t time);

    // ScreenOverlayReadouts.cpp: the balances follow the account, but stand still while there is a BalancePause. What
    // lands meanwhile is counted up, as far as the account has it.
    void CountUpCurrentCurrency(eCurrencyType currency, int64_t landed);
    // What a match has brought is counted up when the player is back on the hub.
    void KeepForHub() { keptForHub.emplace(); }
    void CountUpGoals();

    // The level bar fills smoothly, and to its end for each level that was gained.
    bool canUpdateLevelFill = false;
    bool pausePlayerXpBarTick = false;   // a new level is being shown
    uint32_t ShownLevel() const { return currentLevel; }
    float ShownXP() const { return currentVisualXP; }
    void ForceSnapLevelAndProgress();
    void GainXPEffect();

    // ScreenOverlayShields.cpp: the first shield is up until everybody who raised it has lowered it; the other one, with
    // a spinner, does what it was told last.
    void EnableTutorialClickShield(bool enable);
    void SuspendClickShield(bool suspend);   // lets taps through meanwhile, and keeps the count
    void ShowGuidance(bool show);            // false: shield and hand make way for a message
    bool IsClickShieldUp() const { return clickShieldCounter > 0; }
    void ShowPurchasingClickShield(bool show);
    void ShowPurchasingClickShieldSoon();   // after a second: most answers come before, and lower it
    bool IsShieldUp() const;                // of either kind

    // A hand points there, in units of the interface, and follows the place until the player taps that area. The
    // button, if any, looks pressed with it, but is left to the caller.
    Routine WaitForAreaTapCR(std::function<Vec3()> position, Vec2 size, Ref<KivButton> button = {});
    void ShowTutorialContainer(bool show);
    bool IsTutorialContainerShown() const;
    void EnableTapButton(bool enable);
    void TappedArea() { tappedButton = true; }
    bool ButtonPressed() const;   // that area is held down
    void ShowTutorialSettingsButton(bool show);
    static Routine OnShowUnlockArenaCR();   // the hub's unlock of an arena, behind the shield

    // A full-screen colour.
    void FadeOverlay(Color color, float startAlpha, float endAlpha, float time,
                     std::function<void()> onComplete = nullptr);
    Routine FadeOverlayCR(Color color, float startAlpha, float endAlpha, float time,
                          std::function<void()> onComplete = nullptr);
    void FadeOverlaySprite(float alpha);

    ~ScreenOverlay() override;
    void OnCreated() override;
    void Init() override;
    void Tick(float dt) override;
    void OnDestroyed() override;
    void LocalizationChanged(eKivLocLanguage newLanguage) override;

private:
    void AddElements();
    Routine ShowElementBitsCR(OverlayElementType mask, bool forceShow);

    void InitializeSlideouts();
    bool CanLeadToStore() const;
    void CoverScreen();
    void BindButtons();
    void TellOfSilence();
    void CheckForTapEffects();
    Routine ShowTextCR(std::string text, Vec3 position, ScrollingTextOptions options);

    void InitPlayerProfileIcon();
    void RefreshBalances();
    void TickPlayerLevelBar();
    void ShowLevelProgress(const Ptr<PlayerLevelDef>& next);
    void GainLevel(const Ptr<PlayerLevelDef>& reached);
    void BeginLevel();

    Ref<BattleOverlay> Battle_BattleOverlay;
    Ref<Sprite> Overlay_Sprite, LevelBarFill_Sprite, ProfileIcon_Sprite;
    Ref<KivButton> backButton_KivButton, SettingsButton_KivButton, LeaderboardButton_KivButton,
        ProfileIconButton_KivButton, softCurIcon_KivButton, hardCurIcon_KivButton,
        InviteFriendButtonBacking_KivButton;
    Ref<TextureWidget> ProfileIconTexture_TextureWidget;
    Ref<Label> WildcardRareLabel_Label, WildcardEpicLabel_Label, WildcardLegendaryLabel_Label,
        WildcardHeroLabel_Label;
    Ref<KivButton> MaintenanceModeBg_KivButton, NewVersionBg_KivButton;
    Ref<Transform> MaintenanceModeContainer_Transform, NewVersionContainer_Transform;
    Ref<Label> MaintenanceModeLabel_Label, NewVersionLabel_Label;
    std::unique_ptr<SlideOutBanner> maintenanceBanner, newVersionBanner;
    Ref<Label> profileName_Label, profileLevel_Label, LevelBarLabel_Label, softCurVal_Label, hardCurVal_Label,
        ScrollLabel_Label;
    Ref<UILiveEffect> LevelBarFill_UILiveEffect;
    Ref<Widget> TutorialClickShield_Widget, TapButton_Widget;
    Ref<Sprite> XPIcon_Sprite, PurchasingClickShield_Sprite;
    Ref<Transform> PurchasingSpinner_Transform, Silence_Transform, Guidance_Transform,
        TutorialContainer_Transform;
    Ref<SkeletonAnimation> TutorialPointer_SkeletonAnimation;
    Ref<KivButton> ReloadButton_KivButton, TapButton_KivButton, TutorialSettingsButton_KivButton;

    Routine ShowFriendChallengesCR();
    Ref<Transform> FriendChallengeContainer_Transform, NewIconUnlocked_Transform, WildcardGrid_Transform;
    std::vector<Ptr<FriendData>> _queuedFriendChallenges;
    RoutineHandle _showingFriendRequestsCR;

    int shownIconId = -1;
    std::string shownFacebookId;

    struct Balance {
        Ref<Label> label;
        int64_t shown = -1;   // or counted towards
        RoutineHandle counting;

        void Show(int64_t amount);
        void CountTo(int64_t amount);
    };
    Balance softCurrency, hardCurrency;
    std::optional<BalancePause> keptForHub;

    uint32_t currentLevel = 0;   // that the bar shows
    float currentVisualXP = 0, currentLevelFillV = 0;
    int lastVisualXP = -1;   // in the label
    bool setInitialLevelAndXp = false, handlingLevelUp = false;

    int clickShieldCounter = 0;
    bool clickShieldSuspended = false;
    Ref<CmpSpinner> purchasingSpinner;
    RoutineHandle shieldDelay, shieldFade;
    bool tappedButton = false;

    RoutineHandle scrollingTextCR;
    OverlayElement::List totalElements;   // by type, then as they were added
    std::vector<RoutineHandle> currentRoutines;
    bool initializedHUDElements = false;
};
