/*
 * Plays a battle's tip bubbles in turn over a background and tells the running game when the
 * player closes them. Show sets current and starts the show routine. Tick turns clicks into the
 * next bubble or, once that routine has ended, into the closing message and the exit. current
 * stays set until HideAtOnce clears it, and hideCR marks an exit under way.
 */
#include "battle_hud/TutorialTipBubbles.hpp"
#include "battle/Game.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/ListExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Widget.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "tutorial/TutorialManager.hpp"

KV_RECORD(TutoralBattleTipBubbleData, void, bubbleWidget, delay)
KV_RECORD(TutorialBattleTipBubbles, void, tipBubbles)
KV_RECORD(TutorialTipBubbles, Component, tutorialTipBubbles, TutorialTipBG_Widget,
          TutorialTapToContinue_Transform)

constexpr float BG_FADE_SECONDS = 0.1f;

Ref<Animator> TutoralBattleTipBubbleData::GetAnimator() const {
    return bubbleWidget->GetComponent<Animator>();
}

static void LetFightBegin() {
    if (Game* game = Game::Running()) game->SendClosedTutorialTips();
}

void TutorialTipBubbles::OnCreated() {
    // Must be read before HideAtOnce sets the alpha to 0, as both fades use it.
    originalBgAlpha = TutorialTipBG_Widget->Alpha();
    HideAtOnce();
}

void TutorialTipBubbles::Show(int battle) {
    HideAtOnce();
    if (!InBounds(tutorialTipBubbles, battle)) return LetFightBegin();
    current = &tutorialTipBubbles[size_t(battle)];
    showCR = StartRoutine(ShowTutorialBattleTipBubblesCR());
}

// Earlier bubbles stay up while later ones join them; they leave together in
// HideTutorialBattleTipBubblesCR. Each one, the last included, waits for a tap or its delay.
Routine TutorialTipBubbles::ShowTutorialBattleTipBubblesCR() {
    co_yield KivCR::FadeCR(TutorialTipBG_Widget, 0, originalBgAlpha, BG_FADE_SECONDS);
    int number = 0;
    for (const TutoralBattleTipBubbleData& bubble : current->tipBubbles) {
        const std::string step = "Tip bubble " + std::to_string(++number);
        TutorialManager::LogFtueBattleAction(step + " shown");
        Hide(TutorialTapToContinue_Transform);
        ::Show(bubble.bubbleWidget);
        bubble.bubbleWidget->SetAlpha(1);
        bubble.GetAnimator()->Play("TutorialIn");
        KivAudio::PlaySound(eSoundFXType::TipBubble);
        co_yield Seconds{bubble.GetAnimator()->ClipLength("TutorialIn")};

        ::Show(TutorialTapToContinue_Transform);
        clickedForNextBubble = false;   // taps during the entrance don't count
        // Even a delay of 0 waits one frame, since the time starts at 0 and the comparison
        // includes the limit.
        for (float since = 0; !clickedForNextBubble && since <= bubble.delay; since += RoutineHost::dt)
            co_yield NextFrame{};
        TutorialManager::LogFtueBattleAction(step + " complete");
    }
}

void TutorialTipBubbles::Tick() {
    if (!current || hideCR || !App::input || !App::input->SystemClicked()) return;
    clickedForNextBubble = true;
    // While bubbles are still coming, a tap only moves on; the fight is let go by a tap after the
    // last wait.
    if (showCR) return;
    LetFightBegin();
    HideTutorialTipBubbles();
}

void TutorialTipBubbles::HideTutorialTipBubbles() {
    if (!current || hideCR) return;
    // Stopped first, or it could bring up another bubble during the exit.
    RoutineHost::StopCR(showCR);
    hideCR = StartRoutine(HideTutorialBattleTipBubblesCR());
}

Routine TutorialTipBubbles::HideTutorialBattleTipBubblesCR() {
    Hide(TutorialTapToContinue_Transform);
    float seconds = 0;
    for (const TutoralBattleTipBubbleData& bubble : current->tipBubbles) {
        bubble.GetAnimator()->Play("TutorialOut");
        seconds = bubble.GetAnimator()->ClipLength("TutorialOut");
    }
    StartRoutine(KivCR::FadeCR(TutorialTipBG_Widget, originalBgAlpha, 0, BG_FADE_SECONDS));
    co_yield Seconds{seconds};
    // Comes last, because it stops the component's routines, and this is one of them.
    HideAtOnce();
}

void TutorialTipBubbles::HideAtOnce() {
    // Before current is cleared, because the show routine reads it after its fade.
    StopRoutines();
    current = nullptr;
    TutorialTipBG_Widget->SetAlpha(0);
    Hide(TutorialTapToContinue_Transform);
    for (const TutorialBattleTipBubbles& set : tutorialTipBubbles)
        for (const TutoralBattleTipBubbleData& bubble : set.tipBubbles) Hide(bubble.bubbleWidget);
}
