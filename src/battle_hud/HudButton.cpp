/*
 * Gives card and ability buttons their click handling, key hint, lock and tutorial finger.
 * Initialize prepares a button for use and subscribes to the finger's animation; Cleanup undoes
 * that subscription. The finger's alpha lives in its skeleton, and fades, visibility and the tap
 * sound all go by that one value.
 */
#include "battle_hud/HudButton.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/anim/Animation.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/KivButton.hpp"
#include "ui/UITooltip.hpp"

KV_RECORD(HudButton, KivCmp, PointerAnim_SkeletonAnimation, FTUELockedContainer_Transform,
          FTUEAbilitySprite_KivButton, ControllerIcon_Sprite, KeyboardKey_Label)

constexpr float POINTER_FADE_SECONDS = 0.1f;
constexpr int LOCKED_TEXT_DEPTH = 1000;
constexpr float LOCKED_TEXT_RISE = 30;   // units above the button: the text is wider

void HudButton::Initialize(const Ref<KivButton>& tapped, std::function<void()> onClick,
                           const char* actionName, int slot) {
    // The same object can be set up again, so scale, tutorial counters and finger all go back to
    // their starting state here.
    ResetScale(transform);
    button = tapped;
    button->clickCallback = std::move(onClick);
    button->bulgeOnClick = true;
    FTUEAbilitySprite_KivButton->clickCallback = [this, slot] { FTUELockedClick(slot); };
    // Slots count from 0 but input names from 1, so slot 0 asks for the action name followed by
    // "1".
    InputCmp.SetContent(actionName + std::to_string(slot + 1), ControllerIcon_Sprite, KeyboardKey_Label);
    InputCmp.SetInputTip();

    tutorialTipData = nullptr;
    currentTutorialTipTimer = 0;
    currentTutorialUseCount = 0;
    PointerAnim_SkeletonAnimation->Initialize();   // which drops the subscription of its last use
    SetPointerAlpha(0);
    AnimationState& pointer = PointerAnim_SkeletonAnimation->State();
    pointer.Set(0, "Tap", true);
    pointerEvents = pointer.AddEventHandler([this](TrackEntry&, const AnimationEvent& event) {
        // The animation loops even during a fade, so the sound waits for full alpha.
        if (event.name == "Tap" && PointerAlpha() == 1) KivAudio::PlaySound(eSoundFXType::FingerTap);
    });
}

// Must come after Initialize, which sets the button and the callback that this removes.
void HudButton::TutorialInitialize() {
    button->clickCallback = nullptr;
    button->bulgeOnClick = false;
}

void HudButton::ShowLock(bool locked) { SetActiveTo(FTUELockedContainer_Transform, locked); }

// For slot 2 the text names battle 3. With a lock 80 units high it starts 40 + 30 = 70 units above
// the lock's origin.
void HudButton::FTUELockedClick(int slot) const {
    const Ref<Widget>& lock = FTUEAbilitySprite_KivButton->widget;
    ScreenOverlay::instance->ShowScrollingText(
        TextWith("ftue_unlocks_in_battle", "{NUMBER}", std::to_string(slot + 1)),
        lock->transform->ToWorld({0, float(lock->Height()) / 2 + LOCKED_TEXT_RISE, 0}),
        {.depth = LOCKED_TEXT_DEPTH});
}

float HudButton::PointerAlpha() const { return PointerAnim_SkeletonAnimation->GetSkeleton().color.a; }

// While it cannot be seen it does not move either.
void HudButton::SetPointerAlpha(float alpha) {
    PointerAnim_SkeletonAnimation->GetSkeleton().color.a = alpha;
    PointerAnim_SkeletonAnimation->GetComponent<MeshRenderer>()->SetEnabled(alpha > 0);
    PointerAnim_SkeletonAnimation->SetEnabled(alpha > 0);
}

void HudButton::TutorialShowPointer(bool show) {
    RoutineHost::StopCR(tapFingerCR);
    // Judging by the real alpha makes a call without effect once the goal is reached, while a turn
    // in mid-fade goes on from, say, 0.4 instead of jumping.
    if (show ? PointerAlpha() < 1 : PointerAlpha() > 0)
        tapFingerCR = RoutineHost::StartCR(FadePointerCR(show ? 1 : 0));
}

Routine HudButton::FadePointerCR(float to) {
    co_yield KivCR::Fade([this](float alpha) { SetPointerAlpha(alpha); }, PointerAlpha(), to,
                         POINTER_FADE_SECONDS);
    // Only a fade to 0 has this rest, which keeps the routine running although nothing is visible
    // any more.
    if (to == 0 && fingerRest > 0) co_yield Seconds{fingerRest};
}

void HudButton::SetTooltip(const Ref<SceneObject>& target, const Ref<Widget>& icon,
                           UITooltipContent content) {
    content.ShowArrow = true;
    UITooltipReceiverEX::SetTooltipEX(target, icon, std::move(content));
}

void HudButton::Cleanup() {
    RoutineHost::StopCR(tapFingerCR);
    SetPointerAlpha(0);
    // Cleanup can run at the end of the match and again from Destroy; swapping the id for 0 keeps
    // the second run from naming the old handler.
    PointerAnim_SkeletonAnimation->State().RemoveEventHandler(std::exchange(pointerEvents, 0));
}

void HudButton::Destroy() {
    Cleanup();
    KivCmp::Destroy();
}
