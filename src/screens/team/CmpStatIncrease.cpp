/*
 * Shows one stat with its current value and then counts up what the next level adds. SetContent
 * must come first, as it stores the numbers that CountUpFinalValue reads. The counter calls
 * ShowGain with each intermediate gain and ShowFinalValue once at its end, when the current value
 * gives way to the final one. Destroy stops a counter that is still running.
 */
#include "screens/team/CmpStatIncrease.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Formatted.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CmpStatIncrease, KivCmp, statIcon_Sprite, statName_Label, currentValue_Label, amountLabel_Label)

constexpr int ICON_SIZE = 76;

Ref<CmpStatIncrease> CmpStatIncrease::Spawn(const Ref<Transform>& parent) {
    const auto row = ObjFromPrefab<CmpStatIncrease>(parent);
    Reset(row->transform);
    return row;
}

void CmpStatIncrease::SetContent(const StatIncreaseContent& stat) {
    content = stat;
    ShowFitted(statIcon_Sprite, nullptr, stat.statIcon, ICON_SIZE);
    statName_Label->SetText(stat.statName);
    SetAmountLabel(*currentValue_Label, stat.currentAmount, stat.displayType);
    // Takes back the green that ShowFinalValue leaves behind, so a row can be filled again.
    currentValue_Label->GetComponent<KivLabel>()->SetColor(eLabelColorType::White);
    amountLabel_Label->SetText("");
}

void CmpStatIncrease::Highlight(const UIHighlightArgs& args) { FlashAll(transform, args); }

void CmpStatIncrease::CountUpFinalValue(float countTime) {
    const float gain = content.finalValue - content.currentAmount;
    // Without a gain nothing is counted, and the row keeps its white value and an empty amount.
    if (gain <= 0) return;
    // Whole numbers start at 1 so that the player never sees +0. A gain below 1 starts at the gain
    // itself, so the counter does not run backwards.
    const float first = content.displayType == eStatValueDisplayType::Int ? std::min(gain, 1.0f) : 0;
    // The callbacks outlive this call, so each checks that the row still has its scene object
    // before touching a label.
    const Ref<CmpStatIncrease> self = this;
    const auto show = [self](float value) {
        if (self && self->sceneObject) self->ShowGain(value);
    };
    const auto end = [self] {
        if (self && self->sceneObject) self->ShowFinalValue();
    };
    countCR = GAME::RunCR(
        KivCR::FloatCounter(show, first, gain, countTime, KivUI::curves().reallyFastToSlow, 0, end));
}

void CmpStatIncrease::SetAmountLabel(Label& label, float amount, eStatValueDisplayType displayType,
                                     const std::string& prefix) {
    using enum eStatValueDisplayType;
    switch (displayType) {
    case Int: return label.SetText(prefix + ToCommaString(RoundToInt(amount)));
    // Keeps one decimal even for whole values, so the text does not change width while counting: 2
    // reads 2.0 here but 2 in FormatDisplayValue.
    case Float: return label.SetText(prefix + Localized(Formatted("{0:0.0}", amount)));
    case Percent:
    case Time: return label.SetText(prefix + FormatDisplayValue(displayType, amount));
    default: return;
    }
}

void CmpStatIncrease::Destroy() {
    GAME::StopCR(countCR);
    KivCmp::Destroy();
}

void CmpStatIncrease::ShowGain(float gain) {
    const std::string before = amountLabel_Label->GetText();
    SetAmountLabel(*amountLabel_Label, gain, content.displayType, content.positive ? "+" : "-");
    // The counter passes many fractions that read the same, such as 3.1 and 3.4 for an Int, so the
    // tick sounds only when the text changes.
    if (amountLabel_Label->GetText() != before) KivAudio::PlaySound(eSoundFXType::StatIncreaseTicker);
}

void CmpStatIncrease::ShowFinalValue() {
    FlashAll(amountLabel_Label->transform, GameDefinition().buttonClickHighlight);
    // The amount label keeps the gain it last showed, so the new total and what was added stand
    // side by side.
    SetAmountLabel(*currentValue_Label, content.finalValue, content.displayType);
    currentValue_Label->GetComponent<KivLabel>()->SetColor(eLabelColorType::UpgradeGreen);
    KivCR::Pop(amountLabel_Label->transform, 0.1f, 0.5f);
    KivCR::Pop(currentValue_Label->transform, 0.1f, 0.5f);
    KivAudio::PlaySound(eSoundFXType::StatFinalTicker);
}
