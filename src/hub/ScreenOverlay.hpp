#pragma once
#include "hub/OverlayElement.hpp"
#include "ui/UIBase.hpp"

class KivButton;
class Label;
class SlideOutBanner;
class Sprite;

// Lies above every screen for the application's whole life: currencies, profile, the buttons at the edges, and the
// widgets of a battle. Screens say which of its elements they want to see.
class ScreenOverlay : public UIBase {
public:
    static inline Ref<ScreenOverlay> instance;

    static constexpr OverlayElementType SHOP_SHOW_MASK = OverlayElementType(1);
    static constexpr OverlayElementType SOCIAL_SHOW_MASK = OverlayElementType(65536);
    static constexpr OverlayElementType TEAM_SHOW_MASK = OverlayElementType(32769);
    static constexpr OverlayElementType MAIN_SHOW_MASK = OverlayElementType(12291);
    static constexpr OverlayElementType MAIN_SHOW_MASK_TRAINING_ARENA = OverlayElementType(4099);
    static constexpr OverlayElementType PLAYING_SHOW_MASK = OverlayElementType(3040);

    OverlayElementType currentMask = OverlayElementType::None;
    bool inScreenTransition = true;              // until the first change of the mask has ended
    std::function<void()> currentBackAction;

    // None when that mask is shown already.
    RoutineHandle ShowElementBits(OverlayElementType mask);
    RoutineHandle ShowElementBitsAndBack(OverlayElementType mask, std::function<void()> onBackClick);
    void OnBackButtonClick();

    void RefreshPlayerDataUI();
    // Floats up from a place and fades; one at a time.
    void ShowScrollingText(const std::string& text, Vec3 position);

    // Unix times of the server; -1 is none.
    void WarnOfMaintenance(int time);
    void WarnOfNewVersion(int time);

    // A full-screen colour.
    void FadeOverlay(Color color, float startAlpha, float endAlpha, float time, std::function<void()> onComplete = nullptr);
    Routine FadeOverlayCR(Color color, float startAlpha, float endAlpha, float time, std::function<void()> onComplete = nullptr);
    void FadeOverlaySprite(float alpha);

    ~ScreenOverlay() override;
    void OnCreated() override;
    void Init() override;
    void Tick(float dt) override;

private:
    void AddElements();
    Routine ShowElementBitsCR(OverlayElementType mask, bool forceShow);

    void RefreshLevelBar();
    void ShowTaps();
    Routine ShowTextCR(std::string text, Vec3 position);

    Ref<Sprite> Overlay_Sprite, LevelBarFill_Sprite, ProfileIcon_Sprite;
    Ref<KivButton> backButton_KivButton, SettingsButton_KivButton, LeaderboardButton_KivButton, ProfileIconButton_KivButton,
        softCurIcon_KivButton, hardCurIcon_KivButton;
    Ref<KivButton> MaintenanceModeBg_KivButton, NewVersionBg_KivButton;
    Ref<Transform> MaintenanceModeContainer_Transform, NewVersionContainer_Transform;
    Ref<Label> MaintenanceModeLabel_Label, NewVersionLabel_Label;
    std::unique_ptr<SlideOutBanner> maintenanceBanner, newVersionBanner;
    Ref<Label> profileName_Label, profileLevel_Label, LevelBarLabel_Label, softCurVal_Label, hardCurVal_Label, ScrollLabel_Label;
    int64_t lastSoftCurrency = -1, lastHardCurrency = -1;
    RoutineHandle scrollingTextCR;
    std::vector<std::unique_ptr<OverlayElement>> totalElements;   // by type, then as they were added
    std::vector<RoutineHandle> currentRoutines;
    bool initializedHUDElements = false;
};
