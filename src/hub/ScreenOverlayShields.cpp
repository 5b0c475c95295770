/*
 * Blocks and guides the player's taps from the overlay: a counted shield for tutorials, a dimmed
 * shield with a spinner for purchases, and an animated pointer that waits for a tap on a given
 * area. Each purchase call first stops the delay or fade it would collide with. The pointer's
 * routine owns the tutorial container while it runs: it shows it, moves it, opens the tap button
 * and puts all of it away again.
 */
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

constexpr float PURCHASING_ALPHA = 0.5f, PURCHASING_DELAY = 1;
constexpr float POINTER_SECONDS = 0.2f, POINTER_FADE_SECONDS = 0.1f;
constexpr float POINTER_START = 100;   // units from the bottom right corner: outside the screen
constexpr float POINTER_REACH = 100;   // units that must be free below what it points at

void ScreenOverlay::EnableTutorialClickShield(bool enable) {
    // Requests nest: after two enables and one disable the count is 1 and the shield stays. A
    // surplus disable stops at 0, so that the next enable still raises it.
    clickShieldCounter = std::max(clickShieldCounter + (enable ? 1 : -1), 0);
    // Passing the present flag on changes nothing about the suspension, but sets the shield by the
    // new count.
    SuspendClickShield(clickShieldSuspended);
}

void ScreenOverlay::SuspendClickShield(bool suspend) {
    // The count lives on during a suspension, so lifting it brings the shield back if someone
    // still wants it.
    clickShieldSuspended = suspend;
    SetActiveTo(TutorialClickShield_Widget, clickShieldCounter > 0 && !suspend);
}

void ScreenOverlay::ShowGuidance(bool show) { SetActiveTo(Guidance_Transform, show); }

void ScreenOverlay::ShowPurchasingClickShield(bool show) {
    // A delay still running would raise the shield after it was hidden, and a fade still running
    // would switch off one that was just shown.
    GAME::StopCR(shieldDelay);
    GAME::StopCR(shieldFade);
    purchasingSpinner->SetActiveTo(show);
    const auto& shield = PurchasingClickShield_Sprite;
    if (show) {
        SetActiveTo(shield, true);
        // An interrupted fade may have left a lower alpha.
        shield->SetAlpha(PURCHASING_ALPHA);
    } else if (IsActive(shield)) {
        // The sprite stays active until the fade ends, so IsShieldUp holds until then.
        shieldFade = GAME::RunCR(FadeOutCR(shield, 0, [shield] { SetActiveTo(shield, false); }));
    }
}

void ScreenOverlay::ShowPurchasingClickShieldSoon() {
    // A second call starts the second of waiting anew.
    GAME::StopCR(shieldDelay);
    shieldDelay = RoutineHost::DelayedFunction([this] { ShowPurchasingClickShield(true); }, PURCHASING_DELAY);
}

bool ScreenOverlay::IsShieldUp() const { return IsClickShieldUp() || IsActive(PurchasingClickShield_Sprite); }

void ScreenOverlay::ShowTutorialContainer(bool show) { SetActiveTo(TutorialContainer_Transform, show); }
bool ScreenOverlay::IsTutorialContainerShown() const {
    return TutorialContainer_Transform->object->IsActive();
}
void ScreenOverlay::EnableTapButton(bool enable) { SetActiveTo(TapButton_KivButton, enable); }
void ScreenOverlay::ShowTutorialSettingsButton(bool show) {
    SetActiveTo(TutorialSettingsButton_KivButton, show);
}

bool ScreenOverlay::ButtonPressed() const { return TapButton_KivButton->IsHeld(); }

static void HandleAnimationEventsForPointer(TrackEntry&, const AnimationEvent& event) {
    if (event.name == "Tap") KivAudio::PlaySound(eSoundFXType::FingerTap);
}

Routine ScreenOverlay::WaitForAreaTapCR(std::function<Vec3()> position, Vec2 size, Ref<KivButton> button) {
    const auto& pointer = TutorialPointer_SkeletonAnimation;
    const auto setAlpha = [pointer](float alpha) {
        if (pointer) pointer->GetSkeleton().color.a = alpha;
    };
    // From below, but from above at what lies near the screen's lower edge, where little of it would show.
    const auto turn = [pointer](Vec3 place) {
        // The origin is the middle of the screen. With a height of 1000 the lower edge is at -500:
        // a place at -420 gives -520 and turns the pointer, one at -400 gives -500 and does not.
        const bool fromAbove = place.y - POINTER_REACH < -KivUI::cachedSize.y / 2;
        pointer->transform->SetLocalEuler({0, 0, fromAbove ? 180 : 0});
    };
    tappedButton = false;
    ShowTutorialContainer(true);
    pointer->Initialize();   // also when it comes first while a message hides it; the last tap's handler goes
    setAlpha(1);
    turn(position());
    pointer->State().Set(0, "Idle_Up", true);
    // On a screen of 800 by 1000 this is (500, -400): 100 beyond the right edge and 100 above the
    // lower one.
    const Vec3 start{KivUI::cachedSize.x / 2 + POINTER_START, POINTER_START - KivUI::cachedSize.y / 2, 0};
    const Routine arrive = KivCR::Move(TutorialContainer_Transform, start, position(), POINTER_SECONDS);
    co_yield arrive;

    EnableTapButton(true);
    TapButton_Widget->SetSize(int(size.x), int(size.y));
    pointer->State().Set(0, "Tap_Up", true);
    pointer->State().AddEventHandler(HandleAnimationEventsForPointer);
    // The place is asked for in each frame, so pointer and tap area follow a target that moves.
    while (!tappedButton) {
        if (button) button->ShowVisuallyPressed(ButtonPressed());
        const Vec3 place = position();
        TutorialContainer_Transform->SetLocalPosition(place);
        turn(place);
        co_yield NextFrame{};
    }
    // The loop may end while the button still looks pressed.
    if (button) button->ShowVisuallyPressed(false);
    EnableTapButton(false);
    pointer->State().Set(0, "Idle_Up", true);
    const Routine fade = KivCR::Fade(setAlpha, 1, 0, POINTER_FADE_SECONDS);
    co_yield fade;
    ShowTutorialContainer(false);
}
