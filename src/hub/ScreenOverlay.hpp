#pragma once
#include "hub/OverlayElement.hpp"
#include "ui/UIBase.hpp"

class KivButton;
class KivLabel;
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

    // A full-screen colour.
    void FadeOverlay(Color color, float startAlpha, float endAlpha, float time, std::function<void()> onComplete = nullptr);
    Routine FadeOverlayCR(Color color, float startAlpha, float endAlpha, float time, std::function<void()> onComplete = nullptr);
    void FadeOverlaySprite(float alpha);

    void OnCreated() override;
    void Init() override;

private:
    void AddElements();
    Routine ShowElementBitsCR(OverlayElementType mask, bool forceShow);

    Ref<Sprite> Overlay_Sprite;
    Ref<KivButton> backButton_KivButton;
    std::vector<std::unique_ptr<OverlayElement>> totalElements;   // by type, then as they were added
    std::vector<RoutineHandle> currentRoutines;
    bool initializedHUDElements = false;
};
