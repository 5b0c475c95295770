#include "ui/GAME.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/NumberExtensions.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/PopupConfirmChoice.hpp"
#include "ui/WidgetEffects.hpp"

constexpr int NO_SOUND = -1;
constexpr int CARD_TICKS = 8;   // sounds that rise with the bar

struct RunningShake {
    RoutineHandle handle;
    std::function<void()> onDispose;
};
static std::unordered_map<int, RunningShake> shakes;   // by the transform's id

void GAME::StopCR(std::vector<RoutineHandle>& handles) {
    for (auto& handle : handles) RoutineHost::StopCR(handle);
}

RoutineHandle GAME::ShowOverlayBits(OverlayElementType mask) {
    return ScreenOverlay::instance ? ScreenOverlay::instance->ShowElementBits(mask) : RoutineHandle();
}

RoutineHandle GAME::ShowOverlayBitsAndBack(OverlayElementType mask, std::function<void()> onBackClick) {
    return ScreenOverlay::instance ? ScreenOverlay::instance->ShowElementBitsAndBack(mask, std::move(onBackClick)) : RoutineHandle();
}

RoutineHandle GAME::Shake(const Ref<Transform>& transform, const ShakeParams& args, float shakeModifier, bool useWorldRot,
                          std::function<void()> onDispose, std::function<void()> onFinished) {
    if (args.shakeAmount <= 0) return {};
    const int id = transform->instanceId;
    RunningShake before = std::exchange(shakes[id], {});
    RoutineHost::StopCR(before.handle);
    SafeInvoke(before.onDispose);
    const auto handle = RunCR(KivCR::Shake(transform, args, shakeModifier, useWorldRot, std::move(onFinished)));
    shakes[id] = {handle, std::move(onDispose)};
    return handle;
}

RoutineHandle GAME::CountUp(const Ref<Label>& label, int startAmount, int finalAmount, CountUpOptions options) {
    const auto format = [signs = options.usePlusMinus](int value) { return signs ? PlusMinusString(value) : ToCommaString(value); };
    if (startAmount == finalAmount) {
        label->SetText(format(startAmount));
        SafeInvoke(options.onFinished);
        return {};
    }
    const auto show = [=, tick = options.tickSound](int value) {
        const std::string text = format(value);
        if (!label || text == label->GetText()) return;
        if (tick != NO_SOUND && value != finalAmount) KivAudio::PlaySound(tick);
        label->SetText(text);
    };
    const auto finish = [label, sound = options.finalCountSound, pop = options.popNumber, onFinished = options.onFinished] {
        if (sound != NO_SOUND) KivAudio::PlaySound(sound);
        if (label) {
            WidgetEffects::HighlightClick(Ref<Widget>(label));
            if (pop) KivCR::Pop(label->transform, 0.1f, 0.5f);
        }
        SafeInvoke(onFinished);
    };
    return RunCR(KivCR::IntCounter(show, startAmount, finalAmount, options.countTime, options.countCurve, 0, finish));
}

RoutineHandle GAME::FillEffect(float current, float final, float max, const Ref<Label>& label, const Ref<Sprite>& fill, FillOptions options) {
    const auto text = [max](int value) { return ToCommaString(value) + "/" + ToCommaString(int(max)); };
    const auto share = [max](float value) { return max > 0 ? Clamp01(value / max) : 1; };
    label->SetText(text(RoundToInt(current)));
    const auto show = [=, onLabelChange = options.onLabelChange, ticks = options.playTickUpSound](float value) {
        if (!label || !fill) return;
        fill->SetFillAmount(share(value));
        const std::string now = text(RoundToInt(value));
        if (now == label->GetText()) return;
        label->SetText(now);
        SafeInvoke(onLabelChange);
        if (ticks) KivAudio::PlaySound(int(eSoundFXType::CardTick_1) + int(float(CARD_TICKS - 1) * share(value)));
    };
    const auto finish = [=, o = options] {
        if (label) label->SetText(text(int(final)));
        if (fill) fill->SetFillAmount(share(final));
        if (o.finalPopT) KivCR::Pop(o.finalPopT, 0.2f, 0.2f);
        if (o.onFullSound != NO_SOUND && current >= max) KivAudio::PlaySound(o.onFullSound);
        SafeInvoke(o.onFinished);
    };
    return RunCR(KivCR::FloatCounter(show, current, final, options.fillTime, KivUI::curves().slowToFast, 0, finish));
}

RoutineHandle GAME::FlashAndPop(const Ref<Widget>& widget, float popAmount, float popTime, const UIHighlightArgs* args) {
    WidgetEffects::Highlight(widget, args ? *args : WidgetEffects::ClickHighlightArgs);
    return KivCR::Pop(widget->transform, popTime, popAmount);
}

Ref<PopupConfirmChoice> GAME::ShowYesNo(std::function<void()> yes, std::function<void()> no, std::string title, std::string yesText,
                                        std::string noText, std::string message, std::function<void()> onClosing) {
    const auto content = Ptr<YesNoContent>::Make();
    content->yesCallback = std::move(yes);
    content->noCallback = std::move(no);
    content->title = std::move(title);
    content->yes = std::move(yesText);
    content->no = std::move(noText);
    content->message = std::move(message);
    content->onClosing = std::move(onClosing);
    return KivUI::Show<PopupConfirmChoice>(false, true, content);
}
