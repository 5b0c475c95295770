/*
 * Declares the row for a single grown stat, which is spawned, filled through SetContent and then
 * told to count up.
 */
#pragma once
#include "engine/core/Routine.hpp"
#include "screens/team/CardValues.hpp"
#include "ui/KivCmp.hpp"

class Label;
class Sprite;
struct UIHighlightArgs;

// One value that has grown with a card's level, 364 x 100.
class CmpStatIncrease : public KivCmp {
public:
    static Ref<CmpStatIncrease> Spawn(const Ref<Transform>& parent);
    void SetContent(const StatIncreaseContent& stat);
    void Highlight(const UIHighlightArgs& args);
    void CountUpFinalValue(float countTime);
    // Static, so other screens can format a label the same way without a row. For a display type
    // it does not handle, the label keeps its text.
    static void SetAmountLabel(Label& label, float amount, eStatValueDisplayType displayType,
                               const std::string& prefix = "");
    void Destroy() override;

private:
    void ShowGain(float gain);
    void ShowFinalValue();

    Ref<Sprite> statIcon_Sprite;
    Ref<Label> statName_Label, currentValue_Label, amountLabel_Label;
    StatIncreaseContent content;
    // Kept so that Destroy can stop the counter.
    RoutineHandle countCR;
};
