/*
 * Shows one attribute as a row with icon, value, gain and bar, and counts it up. SetContent must
 * come first: it stores the range and shows the start over an empty bar. FillStats then runs a
 * counter from start to end through ShowValue and closes with ShowCounted.
 */
#include "screens/cards/CmpAttribProg.hpp"
#include "core/Formatted.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/NumberExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "screens/rewards/RewardLook.hpp"
#include "ui/Colors.hpp"
#include "ui/Flash.hpp"
#include "ui/GAME.hpp"

KV_RECORD(CmpAttribProg, KivCmp, attributeIcon_Sprite, attribBarFill_Sprite, attribName_Label,
          attribValue_Label, attribGain_Label)

constexpr int ICON_SIZE = 60;

Ref<CmpAttribProg> CmpAttribProg::Spawn(const Ref<Transform>& parent) {
    const auto row = ObjFromPrefab<CmpAttribProg>(parent);
    Reset(row->transform);
    return row;
}

void CmpAttribProg::SetContent(const std::string& title, const std::string& iconName, float start, float end,
                               int decimals, float max) {
    // A counter still running from the earlier content would go on writing its values over the new
    // ones.
    GAME::StopCR(fillCR);
    startVal = start;
    endVal = end;
    maxVal = max;
    decimalPlaces = decimals;
    attribName_Label->SetText(title);
    ShowFitted(attributeIcon_Sprite, nullptr, iconName, ICON_SIZE);
    attribValue_Label->SetText(Text(start));
    attribValue_Label->SetColor(Color::WHITE);
    // Without decimals the cut values are subtracted, so the gain fits the numbers shown: 10.6 to
    // 12.4 reads 10, 12 and "+2", where the plain difference of 1.8 would read "+1". A loss brings
    // its own minus sign.
    attribGain_Label->SetText(end == start
                                  ? ""
                                  : (end > start ? "+" : "") +
                                        Text(decimals > 0 ? end - start : float(int(end) - int(start))));
    attribBarFill_Sprite->SetFillAmount(0);
}

std::string CmpAttribProg::Text(float value) const {
    if (decimalPlaces == 0) return ToCommaString(int(value));
    // Two decimals make the pattern "{0:0.00}".
    return Localized(Formatted("{0:0." + std::string(size_t(decimalPlaces), '0') + "}", value));
}

void CmpAttribProg::ShowValue(float value) {
    attribValue_Label->SetText(Text(value));
    // A maximum of zero or less gives a full bar and avoids the division; 150 of 200 fills 0.75.
    attribBarFill_Sprite->SetFillAmount(maxVal > 0 ? Clamp01(value / maxVal) : 1);
}

void CmpAttribProg::ShowCounted() {
    ShowValue(endVal);
    attribValue_Label->SetColor(Colors::activeGreen);
    FlashAll(transform);
    KivCR::Pop(attribValue_Label->transform, 0.1f, 0.5f);
}

RoutineHandle CmpAttribProg::FillStats(float fillTime, const Curve& curve) {
    // The row may be gone while the counter still runs, so both callbacks test their reference
    // first.
    const auto show = [self = Ref(this)](float value) {
        if (self) self->ShowValue(value);
    };
    const auto finish = [self = Ref(this)] {
        if (self) self->ShowCounted();
    };
    // The handle is kept so that the next SetContent can stop this run.
    return fillCR = GAME::RunCR(KivCR::FloatCounter(show, startVal, endVal, fillTime, curve, 0, finish));
}
