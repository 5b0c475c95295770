/*
 * Draws a number as a filled bar and a "current/maximum" text, either at once or step by step in a
 * routine. Both ways go through Show and stop a running count first, so that two never write to
 * the bar together.
 */
#include "ui/widgets/CountingBar.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CountingBar, Component, fill, label)

void CountingBar::Show(float value) {
    if (fill) fill->SetFillAmount(maximum > 0 ? Clamp01(value / float(maximum)) : 1);
    SetActiveTo(label, maximum > 0);
    if (label) label->SetText(ToCommaString(int(value)) + "/" + ToCommaString(maximum));
}

void CountingBar::Set(int newCurrent, int newMaximum) {
    RoutineHost::StopCR(counting);
    current = newCurrent;
    maximum = newMaximum;
    Show(float(current));
}

void CountingBar::CountTo(int final, float seconds, std::function<void(int)> onStep,
                          std::function<void()> onFinished) {
    RoutineHost::StopCR(counting);
    // Starts from the current number, so that the number already on show is not reported as a
    // step.
    const auto step = [self = Ref(this), onStep = std::move(onStep), last = current](float value) mutable {
        if (!self) return;
        self->Show(value);
        // The counter passes fractions. Going from 3 to 5, 3.4 is still 3 and calls nothing, while
        // 4.2 calls onStep with 4. A frame that skips numbers reports just the one it lands on.
        if (std::exchange(last, int(value)) != int(value)) SafeInvoke(onStep, int(value));
    };
    // current takes the final number right away. Current() is thus ahead of the bar, and a
    // Set(current, maximum) in the middle of a count jumps to its end.
    counting = RoutineHost::StartCR(KivCR::FloatCounter(step, float(std::exchange(current, final)),
                                                        float(final), seconds, KivUI::curves().fastToSlow, 0,
                                                        std::move(onFinished)));
}
