/*
 * Runs the short prompts laid over a battle: the score recap, the choose-target prompt, the
 * respawn countdown and a queue of tips. Their coroutine handles are kept in members, so that a
 * new request can stop the run before it. Tips differ: a running routine is left alone and takes
 * further tips from the shared queue. HideMessages ends countdown and tips; HidePrompts also ends
 * the recap and forgets the left score, by which the next recap picks its order.
 */
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/HudSide.hpp"
#include "content/KivLoc.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/ui/Label.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/UIBase.hpp"

constexpr float TIP_SCALE_SECONDS = 0.2f;

std::pair<int, int> RespawnCount(float timeLeft, int dots) {
    const float gone = std::ceil(timeLeft) - timeLeft;   // of this second
    return {int(timeLeft) + 1, std::max(RoundToInt(gone * float(dots + 1)) - 1, 0)};
}

void BattleOverlay::HidePrompts() {
    // ShowScore compares against this value, so a new battle has to start from zero.
    leftScore = 0;
    HideScore();
    Hide(CancelContainer_Widget);
    HideMessages();
}

void BattleOverlay::HideScore() {
    // The list holds the recap and the scalings it has started; both have to stop, or a label
    // would go on changing size.
    RoutineHost::StopCRs(showingScoreCR);
    showingScoreCR.clear();
    for (const auto& label : {LeftScore_Label, ScoreDash_Label, RightScore_Label}) Hide(label);
}

// Whoever has just scored comes first.
void BattleOverlay::ShowScore(int left, int right) {
    HideScore();
    const InGameScoreRecapSettings& look = GameDefinition().inGameScoreRecapSettings;
    const auto prepare = [](const Ref<Label>& label, Color color, Color outline) {
        label->SetColor(color);
        label->SetEffectColor(outline);
        // The labels are shown at size zero, so nothing is seen until ShowScoreCR scales them up.
        SetScale(label->transform, 0);
        Show(label);
    };
    const bool oursIsLeft = LeftSide_HudSide->IsOurs();
    prepare(oursIsLeft ? LeftScore_Label : RightScore_Label, look.ourColor, look.ourOutlineColor);
    prepare(oursIsLeft ? RightScore_Label : LeftScore_Label, look.theirColor, look.theirOutlineColor);
    prepare(ScoreDash_Label, look.dashColor, look.dashOutlineColor);
    LeftScore_Label->SetNumber(left);
    RightScore_Label->SetNumber(right);
    // The exchange stores the new left score and returns the old one. From 1:1 to 2:1 the test is
    // 2 > 1 and the left comes first; from 1:1 to 1:2 it is 1 > 1 and the right does.
    const RoutineHandle recap = StartRoutine(ShowScoreCR(left > std::exchange(leftScore, left)));
    showingScoreCR.push_back(recap);
}

Routine BattleOverlay::ShowScoreCR(bool leftFirst) {
    const InGameScoreRecapSettings& look = GameDefinition().inGameScoreRecapSettings;
    std::array order{LeftScore_Label, ScoreDash_Label, RightScore_Label};
    if (!leftFirst) std::ranges::reverse(order);
    for (const auto& label : order) {
        // The scaling isn't waited for, so the next label may start before this one has finished.
        showingScoreCR.push_back(StartRoutine(
            KivCR::Scale(label->transform, Vec3(0), Vec3(1), look.showTime, KivUI::curves().hugeOverShoot)));
        co_yield Seconds{look.waitBetweenShowing};
    }
    co_yield Seconds{look.showingWaitTime};
    // The label that came last goes first.
    std::ranges::reverse(order);
    for (const auto& label : order) {
        showingScoreCR.push_back(StartRoutine(
            KivCR::Scale(label->transform, Vec3(1), Vec3(0), look.hideTime, KivUI::curves().transOut, true)));
        co_yield Seconds{look.waitBetweenHiding};
    }
}

void BattleOverlay::UseChooseTargetLabel(bool enable) {
    const Ref<Widget> prompt = CancelContainer_Widget;
    const float seconds = UIBase::windowTransSpeed();
    RoutineHost::StopCR(showingChooseCR);
    if (!enable) {
        // Starts from the present alpha, so that a fade-in cut short doesn't jump. The prompt is
        // hidden once it has faded, and the callback holds its own reference because it runs after
        // this method has returned.
        showingChooseCR = StartRoutine(
            KivCR::FadeCR(prompt, prompt->Alpha(), 0, seconds, {}, 0, [prompt] { Hide(prompt); }));
        return;
    }
    Show(prompt);
    GAME::FlashAndPop(CancelLabel_Label);
    showingChooseCR = StartRoutine(KivCR::FadeCR(prompt, 0, 1, seconds));
}

void BattleOverlay::UseRespawnTimerLabel(float seconds, int dots) {
    RoutineHost::StopCR(respawningInCR);
    respawningInCR = StartRoutine(RespawnTimerCR(seconds, dots));
}

void BattleOverlay::HideMessages() {
    RoutineHost::StopCR(respawningInCR);
    Hide(RespawningContainer_Widget);
    RoutineHost::StopCR(showingBattleTipCR);
    // The running routine has already moved its tip out of the queue, so this drops just the
    // waiting ones.
    battleTips.clear();
    Hide(IconTipContainer_Transform);
}

Routine BattleOverlay::RespawnTimerCR(float timeLeft, int dots) {
    Label& label = *RespawningLabel_Label;
    // Its left end is where it would be without dots, so that they don't push the words about.
    const auto show = [&label](std::pair<int, int> count) {
        const std::string words = TextWith("ui_respawning_in", "{TIME}", std::to_string(count.first));
        label.SetText(words);
        SetLocalX(label.transform, -label.PrintedSize().x / 2);
        label.SetText(words + std::string(size_t(count.second), '.'));
    };
    // Rounded up here because RespawnCount would show 4 for exactly 3.0 seconds.
    std::pair shown(int(std::ceil(timeLeft)), 0);
    show(shown);
    Show(RespawningContainer_Widget);
    co_yield KivCR::FadeCR(RespawningContainer_Widget, 0, 1, UIBase::windowTransSpeed());
    while (timeLeft > 0) {
        // The time starts to run after the fade-in has ended.
        timeLeft -= RoutineHost::dt;
        // The label is measured and written again just when the number or the dots have changed,
        // not on every frame.
        if (const auto count = RespawnCount(timeLeft, dots); std::exchange(shown, count) != count)
            show(count);
        co_yield NextFrame{};
    }
    co_yield KivCR::FadeCR(RespawningContainer_Widget, 1, 0, UIBase::windowTransSpeed());
    Hide(RespawningContainer_Widget);
}

void BattleOverlay::QueueBattleTip(BattleTipData tip) {
    battleTips.push_back(std::move(tip));
    // One routine serves the whole queue; a second would fight over the same box and label.
    if (!showingBattleTipCR) showingBattleTipCR = StartRoutine(ShowBattleTipsCR());
}

Routine BattleOverlay::ShowBattleTipsCR() {
    const Ref<Transform> box = IconTipContainer_Transform;
    // Checked again after each tip, so tips queued meanwhile are shown too. A tip with a display
    // time of 3 seconds takes 3.4 with both scalings.
    while (!battleTips.empty()) {
        const BattleTipData tip = std::move(battleTips.front());
        battleTips.pop_front();
        IconTipDesc_Label->SetText(tip.text);
        Show(box);
        co_yield KivCR::Scale(box, Vec3(0), Vec3(1), TIP_SCALE_SECONDS, KivUI::curves().hugeOverShoot);
        co_yield Seconds{tip.displayTime};
        co_yield KivCR::Scale(box, Vec3(1), Vec3(0), TIP_SCALE_SECONDS);
    }
    Hide(box);
}
