/*
 * Turns a card's level and copies into a count such as "8/10", a bar and a level. ContentFor
 * gathers the numbers from the player's collection; SetContent stores them and shows the end
 * state, added copies included. For an animation, SetEmpty or SetToCurrent can set the starting
 * look, and FillEffect counts from the stored progress up to the final one.
 */
#include "screens/cards/CmpUnitProgressBar.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/UILiveEffect.hpp"

KV_RECORD(CmpUnitProgressBar, KivCmp, progressText_Label, levelLabel_Label, levelLabelAlt_Label,
          Level_Transform, AlternateLevel_Transform, MaxLevelContainer_Transform, progressFilling_Sprite,
          progressFilling_UILiveEffect)

constexpr Color MAXED_TEXT{1, 0.93f, 0.6f, 1};

CmpUnitProgressBar::Content CmpUnitProgressBar::ContentFor(const CardDef& card, int addedProgress) {
    const auto owned = PlayerManager::cards.GetInst(card.id);
    Content content{.level = owned ? owned->level : 1, .addedProgress = addedProgress};
    // Wildcards of the card's rarity count as copies: 6 copies and 2 wildcards give 8. A card that
    // is not owned has the wildcards alone.
    content.progress = (owned ? owned->progress : 0) + PlayerManager::GetWildcardCount(card.rarity);
    const auto step = DefManager::unitProgressionFile->GetProgressionForLevelAndRarity(
        content.level, card.rarity, &content.maxed);
    // Without a next step the requirement is 0, which ShowCount draws as a full bar.
    content.reqProgress = step ? step->amount : 0;
    return content;
}

Ref<CmpUnitProgressBar> CmpUnitProgressBar::Spawn(const Ref<Transform>& parent) {
    const auto bar = ObjFromPrefab<CmpUnitProgressBar>(parent);
    Reset(bar->transform);
    return bar;
}

void CmpUnitProgressBar::SetContent(const Content& content) {
    // A count still running would write over the new numbers at its next step.
    StopFilling();
    progress = content.progress;
    reqProgress = content.reqProgress;
    finalProgress = float(progress + content.addedProgress);
    SetActiveTo(Level_Transform, content.level > 0 && !content.useAlternateLevel);
    SetActiveTo(AlternateLevel_Transform, content.level > 0 && content.useAlternateLevel);
    levelLabel_Label->SetNumber(content.level);
    levelLabelAlt_Label->SetText(KivLoc::GetText("ui_level") + " " + std::to_string(content.level));
    SetActiveTo(MaxLevelContainer_Transform, content.maxed);
    progressFilling_Sprite->SetSprite(content.maxed ? "BarFill_Yellow" : "BarFill_Violet");
    progressText_Label->SetColor(content.maxed ? MAXED_TEXT : Color::WHITE);
    ShowCount(finalProgress, finalProgress);
    // This has to follow ShowCount, as it replaces the "count/required" text by the bare count and
    // fills the bar whatever the numbers are.
    if (content.maxed) {
        progressText_Label->SetText(ToCommaString(progress));
        progressFilling_Sprite->SetFillAmount(1);
    }
    // With 8 copies, 4 added and 10 needed the effect is on from the start, since 12 reaches 10.
    SetEnabledTo(progressFilling_UILiveEffect, !content.maxed && finalProgress >= float(reqProgress));
}

void CmpUnitProgressBar::ShowCount(float count, float filled) {
    progressText_Label->SetText(ToCommaString(RoundToInt(count)) + "/" + ToCommaString(reqProgress));
    // 12 of 10 is clamped to a full bar, and 5 of 10 fills half. A requirement of 0 is caught
    // first, as it would divide by zero.
    progressFilling_Sprite->SetFillAmount(reqProgress > 0 ? Clamp01(filled / float(reqProgress)) : 1);
}

void CmpUnitProgressBar::SetEmpty() { ShowCount(0, 0); }
// The text goes back to the count before the reward while the bar keeps the final fill: 3 copies,
// 4 added and 10 needed give "3/10" at 0.7.
void CmpUnitProgressBar::SetToCurrent() { ShowCount(float(progress), finalProgress); }
void CmpUnitProgressBar::StopFilling() { GAME::StopCR(fillCR); }

RoutineHandle CmpUnitProgressBar::FillEffect(float fillTime, int fullSound) {
    // Two counts at once would fight over the same label and bar.
    StopFilling();
    const auto show = [self = Ref(this)](float count) {
        if (self) self->ShowCount(count, count);
    };
    const auto finish = [self = Ref(this), fullSound] {
        if (!self) return;
        KivCR::Pop(self->progressText_Label->transform, 0.2f, 0.2f);
        if (self->progress >= self->reqProgress && fullSound != 0) KivAudio::PlaySound(fullSound);
    };
    // The handle is kept as well as returned, so that StopFilling and the next SetContent can end
    // the count.
    return fillCR = GAME::RunCR(KivCR::FloatCounter(show, float(progress), finalProgress, fillTime,
                                                    KivUI::curves().slowToFast, 0, finish));
}
