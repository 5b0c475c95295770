/*
 * Plays a tour in stages: a cutout sweeps to the target, a dialog slides in from one edge and its
 * pages are typed out one after another. SetContent must supply the stages before TransInCR shows
 * the first. The end of the typing brings up the next label or the pointing finger, and a click
 * seen by Tick then calls NextTip, which goes to the next page, the next stage or Close. A click
 * counts as an answer once finishedTyping and finishedSettingStage are both true; an earlier one
 * sets speedMult to hurry the moves still to come.
 */
#include "tutorial/PopupTip.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Attributes.hpp"
#include "core/BoundsExtensions.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/UIInnerScreen.hpp"
#include "platform/InputManager.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/UIKivTypeWriter.hpp"

KV_ENUM(TipPosition, Top, Bot, Left, Right)
KV_RECORD(PopupTipStage, void, target, visitsEach, titleToken, descTokens, alternateIconSprite, dontUseCutout,
          useFinger, highlightThenDialog, highlightThenDialogDelay, boundsSizeOffset, boundsPosOffset,
          fingerPosOffset, dialogPosOffset, tipStartPosition, fingerStartPosition, fingerRotation,
          overlayBits, useHugeOvershoot)
KV_MEMBERS(PopupTipStage, Marked("overlayBits", BitMaskAttribute()))
KV_RECORD(PopupTipContent, void, stages)
KV_RECORD(PopupTip, UIBase, centerOnTime, nextScaleIn, nextScaleOut, ClipPanel_Panel, CutoutRing_Sprite,
          TipIcon_Sprite, IconContainer_Transform, NextContainer_Transform, PointerContainer_Transform,
          TitleLabel_Label, DescLabel_Label, NextLabel_Label, DescLabel_UIKivTypeWriter,
          Pointer_SkeletonAnimation, TapButton_KivButton)

constexpr int ABOVE_EVERYTHING = 10000, ICON_SIZE = 136;
// HURRY divides durations: a move of 0.5 seconds takes 0.125. A move reads speedMult when it is
// created, so one already under way keeps its pace.
constexpr float HURRY = 4, POINTER_FADE_SECONDS = 0.2f;
constexpr float FOLLOW_SECONDS = 1.5f;   // after a change of size, while the screen below finds its places
constexpr Vec2 DIALOG_HALF{330, 140}, POINTER_HALF{70, 70};

void PopupTipContent::SetStageContent(int index, const Bounds& worldBounds, Vec2 fingerWorldPos,
                                      const Ref<KivButton>& button, std::vector<Bounds> multiWorldBounds) {
    if (!InBounds(stages, index)) return;
    PopupTipStage& stage = stages[size_t(index)];
    stage.worldBounds = worldBounds;
    stage.fingerWorldPos = fingerWorldPos;
    stage.buttonWantingToClick = button;
    stage.multiWorldBounds = std::move(multiWorldBounds);
}

void PopupTipStage::MeasureTargets() {
    // Targets that have gone are dropped. If none is left, the last measurements stay, as do boxes
    // that were set by hand through SetStageContent.
    std::erase_if(targets, [](const Ref<Transform>& target) { return !target; });
    if (targets.empty()) return;
    multiWorldBounds.clear();
    // The box grows from the first target and not from an empty box, which would draw the origin
    // into it.
    worldBounds = WorldBoundsOf(targets.front());
    fingerWorldPos = Vec2(targets.front()->Position());
    for (const auto& target : targets) {
        if (visitsEach)
            multiWorldBounds.push_back(WorldBoundsOf(target));
        else
            worldBounds.Encapsulate(WorldBoundsOf(target));
    }
}

// Bounds take half sizes: a screen of 1280 by 720 gives extents of 640 by 360.
static Bounds WholeScreen() { return {Vec3(0), {KivUI::cachedSize / 2.0f, 0}}; }

// From the middle of the screen towards that edge.
static Vec2 Towards(TipPosition side) {
    // Indexed by the value of TipPosition, so the entries must keep the order Top, Bot, Left,
    // Right.
    constexpr std::array<Vec2, 4> WAYS{{{0, 1}, {0, -1}, {-1, 0}, {1, 0}}};
    return WAYS[size_t(side)];
}

// Just outside the screen on that side, shifted along it.
static Vec2 Outside(TipPosition side, Vec2 half, Vec2 offset) {
    const Vec2 way = Towards(side);
    // The offset counts only across the way. For Top, a screen height of 720 and a half height of
    // 140, y is 360 + 140 = 500 and x is offset.x.
    return way * (KivUI::cachedSize / 2.0f + half) + (1.0f - glm::abs(way)) * offset;
}

static void PlayTipSlideSound(TipPosition side) {
    KivAudio::PlaySound(Towards(side).x == 0 ? eSoundFXType::UI_SwipeVertical : eSoundFXType::UI_SwipeQuick);
}

void PopupTip::OnCreated() {
    // Just a flag, which FingerCR polls each frame and SetCurrentStage clears.
    TapButton_KivButton->clickCallback = [this] { tappedButton = true; };
    DescLabel_UIKivTypeWriter->OnChanged = [](std::string_view) {
        KivAudio::PlaySound(eSoundFXType::TextTypeSound);
    };
    DescLabel_UIKivTypeWriter->onFinished = [this] {
        // The typewriter may end while the popup is hidden or closing, when neither the label nor
        // the finger should appear any more.
        if (object->IsActiveInHierarchy() && !IsTransOut()) StartRoutine(TypewritterFinishedCR());
    };
}

void PopupTip::SetContent(const UIContent& c) {
    curContent = c.As<PopupTipContent>();
    // A tour without stages is treated as no content, so Stage() never indexes an empty list; Tick
    // then closes the popup.
    if (curContent && curContent->stages.empty()) curContent = nullptr;
    currentStageIndex = 0;
    speedMult = 1;
    finishedSettingStage = false;
}

void PopupTip::Init() {
    UIBase::Init();
    panel->sortingLayer = ClipPanel_Panel->sortingLayer = eSortingLayer::FG;
    panel->SetOrder(ABOVE_EVERYTHING);
    // Taken before any stage changes the overlay, so that TransOutCR can bring the former state
    // back.
    overlayBefore.Take();
}

// A stage that was given no target points at nothing.
bool PopupTip::HasCutout() {
    return !Stage().dontUseCutout &&
           (Stage().worldBounds.extents != Vec3(0) || !Stage().multiWorldBounds.empty());
}

Bounds PopupTip::Target() {
    if (!HasCutout()) return {};
    const PopupTipStage& stage = Stage();
    // A list of boxes takes precedence over the single box, and the index says which of them is
    // being visited.
    const Bounds& world = stage.multiWorldBounds.empty()
                              ? stage.worldBounds
                              : GetValueClampedAt(stage.multiWorldBounds, stage.curMultiWorldBoundsIndex);
    const Bounds box = InverseTransformBoundsToLocal(world, transform);
    // boundsSizeOffset is meant for the full size, so half of it goes to each side: 20 widens the
    // box by 10 left and right.
    return {{Vec2(box.center) + stage.boundsPosOffset, 0},
            {Vec2(box.extents) + stage.boundsSizeOffset / 2.0f, 0}};
}

void PopupTip::SetCurrentStage() {
    const PopupTipStage& stage = Stage();
    TitleLabel_Label->SetText(KivLoc::GetText(stage.titleToken));
    ShowFitted(TipIcon_Sprite, nullptr, OrDefault(stage.alternateIconSprite, "head_0"), ICON_SIZE);
    // The typewriter is ended before the label is emptied, as it could otherwise put its old text
    // back.
    DescLabel_UIKivTypeWriter->Finish(false);
    DescLabel_UIKivTypeWriter->SetEnabled(false);
    DescLabel_Label->SetText("");
    finishedTyping = tappedButton = false;
    // NextTip may still be shrinking the label, and that routine would overwrite the scale set
    // below.
    Routines::Stop(buttonCR);
    SetScale(NextContainer_Transform, 0);
    SetActiveTo(PointerContainer_Transform, false);
    SetCurrentDestinations();
    GAME::ShowOverlayBits(stage.overlayBits);
}

void PopupTip::SetCurrentDestinations() {
    const PopupTipStage& stage = Stage();
    const Bounds target = Target();
    const Vec2 way = Towards(stage.tipStartPosition), across = glm::abs(way);
    // On a screen smaller than the dialog the difference would be negative and the limits of the
    // clamp would cross. Zero centres the dialog on that axis instead.
    const Vec2 room = glm::max(KivUI::cachedSize / 2.0f - DIALOG_HALF, Vec2(0));
    dialogStart = Outside(stage.tipStartPosition, DIALOG_HALF, stage.dialogPosOffset);
    // Across the way the dialog keeps its starting place; along it, it stops beside the target,
    // with the offset measured away from it. For Top, a target centred at (200, 100) with a half
    // height of 30 and no offset gives (0, 270), which a screen height of 720 limits to 360 - 140
    // = 220.
    dialogEnd = (1.0f - across) * dialogStart + across * Vec2(target.center) +
                way * (Vec2(target.extents) + DIALOG_HALF + stage.dialogPosOffset);
    dialogEnd = HasCutout() ? glm::clamp(dialogEnd, -room, room) : Vec2(0);   // never beyond the screen
    IconContainer_Transform->SetLocalPosition({dialogStart, 0});
}

void PopupTip::SetCutout(const Bounds& box) {
    cutout = box;
    // A curve that overshoots can carry the extents below zero, which is no valid clip size.
    const Vec2 size = glm::max(Vec2(box.Size()), Vec2(0));
    ClipPanel_Panel->SetClipRange({box.center.x, box.center.y, size.x, size.y});
    CutoutRing_Sprite->transform->SetLocalPosition(box.center);
    // The ring reaches 5 units beyond the hole on each side.
    CutoutRing_Sprite->SetSize(int(size.x) + 10, int(size.y) + 10);
    SetActiveTo(CutoutRing_Sprite, std::min(size.x, size.y) > 16);
}

Routine PopupTip::TweenCR(std::function<void(float)> show, float seconds) {
    // The curve may pass 1 before it settles, which is why the moves built on this use
    // LerpUnclamped.
    return KivCR::FloatCounter(std::move(show), 0, 1, seconds,
                               Stage().useHugeOvershoot ? KivUI::curves().hugeOverShoot
                                                        : KivUI::curves().transIn);
}

Routine PopupTip::MoveCutoutCR(Bounds from, Bounds to, float seconds) {
    return TweenCR(
        [=, this](float t) {
            SetCutout({LerpUnclamped(from.center, to.center, t), LerpUnclamped(from.extents, to.extents, t)});
        },
        seconds / speedMult);
}

Routine PopupTip::MoveDialogCR(Vec2 from, Vec2 to) {
    return TweenCR(
        [=, this](float t) {
            IconContainer_Transform->SetLocalPosition({LerpUnclamped(from, to, t), 0});
        },
        centerOnTime / speedMult);
}

Routine PopupTip::MoveBoundsCR(bool opening) {
    finishedSettingStage = false;
    PlayTipSlideSound(Stage().tipStartPosition);
    // With a target, the hole shrinks from the whole screen when opening and grows back to it when
    // closing. Without one, both ends are an empty box and there is no hole at all.
    const Bounds open = HasCutout() ? WholeScreen() : Bounds{};
    // Two sweeps at once would both write the cutout.
    Routines::Stop(sweepCR);
    sweepCR = StartRoutine(MoveCutoutCR(opening ? open : cutout, opening ? Target() : open, centerOnTime));
    if (Stage().highlightThenDialog) {
        // Without this wait the dialog slides in while the hole is still moving.
        co_yield sweepCR;
        if (Stage().highlightThenDialogDelay > 0)
            co_yield Seconds{Stage().highlightThenDialogDelay / speedMult};
    }
    co_yield MoveDialogCR(opening ? dialogStart : dialogEnd, opening ? dialogEnd : dialogStart);
    finishedSettingStage = true;
    speedMult = 1;
}

Routine PopupTip::TransInCR() {
    if (!curContent) co_return;
    SetCurrentStage();
    StartRoutine(FadeInCR(panel));
    co_yield MoveBoundsCR(true);
    // The text starts only when the dialog has arrived, so no page is typed off the screen.
    SetText(0);
}

Routine PopupTip::NextStageCR() {
    finishedSettingStage = false;
    // Must come before SetCurrentStage, which deactivates the pointer: FadePointer does nothing
    // for an inactive one.
    FadePointer();
    GAME::ShowOverlayBits(OverlayElementType::None);
    // Read before the index moves on, since HasCutout speaks of the current stage. If the old
    // stage had no hole, the next one closes in from the whole screen.
    const Bounds from = HasCutout() ? cutout : WholeScreen();
    ++currentStageIndex;
    Stage().curMultiWorldBoundsIndex = 0;
    const int stops = int(Stage().multiWorldBounds.size());
    Routines::Stop(sweepCR);
    // HasCutout now speaks of the new stage. If that has no hole, the present cutout shrinks away
    // to an empty box.
    if (stops == 0)
        sweepCR = StartRoutine(MoveCutoutCR(HasCutout() ? from : cutout, Target(), 2 * centerOnTime));
    // The dialog leaves along the old stage's path, so SetCurrentStage may replace dialogStart and
    // dialogEnd only after this.
    co_yield MoveDialogCR(dialogEnd, dialogStart);
    for (int i = 0; i < stops; ++i) {
        // Clicks during one sweep do not hurry the next.
        speedMult = 1;
        Stage().curMultiWorldBoundsIndex = i;
        sweepCR = StartRoutine(MoveCutoutCR(i == 0 ? from : cutout, Target(), 2 * centerOnTime));
        // The last sweep is not awaited: with three boxes the first two are visited in full, and
        // the dialog enters during the third.
        if (i + 1 < stops) co_yield sweepCR;
    }
    SetCurrentStage();
    if (Stage().highlightThenDialog && Stage().highlightThenDialogDelay > 0)
        co_yield Seconds{Stage().highlightThenDialogDelay / speedMult};
    PlayTipSlideSound(Stage().tipStartPosition);
    co_yield MoveDialogCR(dialogStart, dialogEnd);
    SetText(0);
    finishedSettingStage = true;
    speedMult = 1;
}

void PopupTip::SetText(int index) {
    finishedTyping = false;
    currentIndex = index;
    const std::string text = KivLoc::GetTextPT(GetValueClampedAt(Stage().descTokens, index));
    DescLabel_Label->SetText(text.empty() ? " " : text);   // the typewriter would wait for an empty one
    DescLabel_UIKivTypeWriter->SetEnabled(true);
    DescLabel_UIKivTypeWriter->ResetToBeginning();
}

Routine PopupTip::TypewritterFinishedCR() {
    // With three pages, index 2 is the last, as 2 + 1 >= 3.
    const bool isLastPage = currentIndex + 1 >= int(Stage().descTokens.size());
    NextLabel_Label->SetText(KivLoc::GetText(isLastPage ? "ui_common_ok" : "ui_common_next"));
    if (isLastPage && Stage().useFinger) {
        // FingerCR ends only after the tap, so finishedTyping stays false until then and clicks
        // elsewhere cannot lead on.
        co_yield FingerCR();
    } else {
        KivAudio::PlaySound(eSoundFXType::EmoteBubble);
        // The shrinking begun by NextTip may still run and would work against the growing label.
        Routines::Stop(buttonCR);
        co_yield KivCR::Scale(NextContainer_Transform, Vec3(0), Vec3(1), nextScaleIn,
                              KivUI::curves().hugeOverShoot);
    }
    finishedTyping = true;
}

void PopupTip::FadePointer() {
    // The fade runs on GAME and not on this popup, so it captures the finger itself and checks
    // that it still exists.
    const auto fade = [finger = Pointer_SkeletonAnimation](float alpha) {
        if (finger) finger->GetSkeleton().color.a = alpha;
    };
    if (IsActive(PointerContainer_Transform)) GAME::RunCR(KivCR::Fade(fade, 1, 0, POINTER_FADE_SECONDS));
}

Routine PopupTip::FingerCR() {
    // A copy, so what is read after the waits does not depend on the current stage index.
    const PopupTipStage stage = Stage();
    const Vec3 from(Outside(stage.fingerStartPosition, POINTER_HALF, stage.fingerPosOffset), 0);
    const Vec3 to(Vec2(transform->ToLocal({stage.fingerWorldPos, 0})) + stage.fingerPosOffset, 0);
    SetActiveTo(PointerContainer_Transform, true);
    // Taps do not count until the finger has arrived at its target.
    SetActiveTo(TapButton_KivButton, false);
    PointerContainer_Transform->SetLocalEuler({0, 0, stage.fingerRotation});
    AnimationState& finger = Pointer_SkeletonAnimation->State();
    Pointer_SkeletonAnimation->GetSkeleton().color.a = 1;
    finger.Set(0, "Idle_Up", true);
    co_yield KivCR::Move(PointerContainer_Transform, from, to, centerOnTime, KivUI::curves().hugeOverShoot);
    finger.Set(0, "Tap_Up", true);
    const int events = finger.AddEventHandler([](TrackEntry&, const AnimationEvent& event) {
        if (event.name == "Tap") KivAudio::PlaySound(eSoundFXType::FingerTap);
    });
    SetActiveTo(TapButton_KivButton, true);
    for (bool waits = true; waits;) {
        co_yield NextFrame{};
        // The body runs once more after the tap with waits false, which releases the pressed look
        // of the button below.
        waits = !tappedButton;
        if (stage.buttonWantingToClick)
            stage.buttonWantingToClick->ShowVisuallyPressed(waits && TapButton_KivButton->IsHeld());
    }
    // Without this, each further visit would add another handler and the tap sound would play
    // several times.
    finger.RemoveEventHandler(events);
    SetActiveTo(TapButton_KivButton, false);
}

void PopupTip::Tick(float dt) {
    UIBase::Tick(dt);
    if (IsOpen() && !curContent) Close();
    if (!IsOpen() || !App::input->SystemClicked()) return;
    // While stages change, finishedTyping is still true from the old page. finishedSettingStage is
    // what keeps a second click from skipping a stage.
    if (finishedTyping && finishedSettingStage)
        NextTip();
    else
        speedMult = HURRY;
    if (!finishedTyping) DescLabel_UIKivTypeWriter->Finish();   // which tells of its end once only
}

void PopupTip::OnScreenSizeChange() {
    UIBase::OnScreenSizeChange();
    // A further change of size starts the following time afresh, with one routine at work.
    Routines::Stop(followCR);
    followCR = StartRoutine(FollowTargetCR());
}

Routine PopupTip::FollowTargetCR() {
    for (float followed = 0; followed < FOLLOW_SECONDS;) {
        co_yield NextFrame{};
        // Frames in which a stage is still moving are not counted, and the running moves are not
        // overwritten.
        if (!curContent || !finishedSettingStage || sweepCR) continue;
        followed += Clock::dt;
        // All stages are measured, so that later stops are right as well.
        for (PopupTipStage& stage : curContent->stages) stage.MeasureTargets();
        SetCurrentDestinations();
        SetCutout(Target());
        // Must follow SetCurrentDestinations, which puts the dialog back at its start outside the
        // screen.
        IconContainer_Transform->SetLocalPosition({dialogEnd, 0});
    }
}

void PopupTip::NextTip() {
    KivAudio::PlaySound(eSoundFXType::UI_ButtonPositive);
    buttonCR = StartRoutine(KivCR::Scale(NextContainer_Transform, NextContainer_Transform->LocalScale(),
                                         Vec3(0), nextScaleOut, KivUI::curves().transOut));
    if (currentIndex + 1 < int(Stage().descTokens.size()))
        SetText(currentIndex + 1);
    else if (currentStageIndex + 1 < int(curContent->stages.size()))
        StartRoutine(NextStageCR());
    else
        Close();
}

Routine PopupTip::TransOutCR() {
    if (!curContent) co_return;
    FadePointer();
    overlayBefore.Restore();
    StartRoutine(FadeOutCR(panel));
    co_yield MoveBoundsCR(false);
    // The callback is taken out before it runs, so a second closing cannot call it again.
    SafeInvoke(std::exchange(curContent->onFinished, nullptr));
}
