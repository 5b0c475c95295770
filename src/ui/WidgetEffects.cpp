/*
 * Switches greyscale on widgets and plays highlights that rise to a peak, hold it for a frame and
 * end at once. Each highlight is a routine whose handle is kept in running under the widget's id,
 * so a new one can stop its predecessor. Labels are tinted by changing their colours, whose former
 * values wait in PreHiColor and PreHiEffectColor; other widgets use the highlight effect.
 */
#include "ui/WidgetEffects.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Label.hpp"

KV_ENUM(UIColorType, White, Red, Green, Blue, Yellow, Count)
KV_RECORD(UIHighlightArgs, void, colorType, highlightMax, time, curve)

UIHighlightArgs WidgetEffects::ClickHighlightArgs{UIColorType::White, 0.5f, 0.12f, {}};

// By the widget's id.
static std::unordered_map<int, RoutineHandle> running;

Color UIHighlightArgs::color() const {
    return UIColors::Values[std::clamp(int(colorType), 0, int(UIColorType::Count) - 1)];
}

void WidgetEffects::UseGreyScale(const Ref<Widget>& widget, bool use) {
    if (widget && widget->CanHaveEffects()) widget->SetEffect(UIEffectType::Grayscale, use);
}

void WidgetEffects::UseGreyScale(const std::vector<Ref<Widget>>& widgets, bool use) {
    for (const auto& w : widgets) UseGreyScale(w, use);
}

static Label* AsLabel(const Ref<Widget>& widget) {
    return widget && widget->Type().IsA(TypeOf<Label>()) ? static_cast<Label*>(widget.Get()) : nullptr;
}

static void RestoreColors(Label& label) {
    // Emptying the fields lets this run twice: the second call finds nothing and leaves a newer
    // colour alone.
    if (const auto color = std::exchange(label.PreHiColor, std::nullopt)) label.SetColor(*color);
    if (const auto color = std::exchange(label.PreHiEffectColor, std::nullopt)) label.SetEffectColor(*color);
}

// One step of the rise: a label is tinted, anything else mixed with white.
static void ShowHighlight(const Ref<Widget>& widget, const UIHighlightArgs& args, float progress) {
    const float amount = args.highlightMax * args.curve.At(progress);   // without keys the progress itself
    Label* label = AsLabel(widget);
    if (!label) return widget->SetHighlight(amount);
    const Color target = args.color();
    // Mixed from the stored colour, not the present one, or the tint would build up from frame to
    // frame.
    label->SetColor(Lerp(label->PreHiColor.value_or(target), target, amount));
    label->SetEffectColor(Lerp(label->PreHiEffectColor.value_or(target), target, amount));
}

static Routine HighlightCR(Ref<Widget> widget, UIHighlightArgs args, std::function<void()> onFinished,
                           float startDelay) {
    // Read now because the widget may be gone when the entry in running is erased.
    const int id = widget->instanceId;
    if (startDelay > 0) co_yield Seconds{startDelay};
    if (Label* label = AsLabel(widget)) {
        label->PreHiColor = label->GetColor();
        label->PreHiEffectColor = label->EffectColor();
    } else if (widget) {
        widget->SetEffect(UIEffectType::Highlight, true);
    }

    // With a time of 0.12 and frames of 0.02 seconds, progress grows by a sixth per frame. The
    // loop stops short of 1, so the peak is shown separately below.
    for (float progress = 0; widget && progress < 1; progress += Clock::dt / args.time) {
        ShowHighlight(widget, args, progress);
        co_yield NextFrame{};
    }
    if (widget) {
        ShowHighlight(widget, args, 1);
        co_yield NextFrame{};
    }
    if (widget) {
        if (Label* label = AsLabel(widget)) RestoreColors(*label);
        widget->SetHighlight(0);
        widget->SetEffect(UIEffectType::Highlight, false);
    }
    // Erased before the callback, which may start a new highlight on the same widget; erasing
    // afterwards would lose the new handle.
    running.erase(id);
    SafeInvoke(onFinished);
}

RoutineHandle WidgetEffects::Highlight(const Ref<Widget>& widget, const UIHighlightArgs& args,
                                       std::function<void()> onFinished, float startDelay) {
    // Restores the colours of a highlight still under way before the new one records them;
    // otherwise a tinted colour would be taken for the original. The widget must not be null.
    ClearHighlight(widget);
    const int id = widget->instanceId;
    const auto handle = RoutineHost::StartCR(HighlightCR(widget, args, std::move(onFinished), startDelay));
    if (handle) running[id] = handle;
    return handle;
}

RoutineHandle WidgetEffects::HighlightClick(const Ref<Widget>& widget, std::function<void()> onFinished,
                                            float startDelay) {
    return Highlight(widget, ClickHighlightArgs, std::move(onFinished), startDelay);
}

void WidgetEffects::HighlightClick(const std::vector<Ref<Widget>>& widgets) {
    for (const auto& w : widgets)
        if (w) HighlightClick(w);
}

void WidgetEffects::ClearHighlight(const Ref<Widget>& widget) {
    const auto found = running.find(widget->instanceId);
    if (found != running.end()) {
        RoutineHost::StopCR(found->second);
        running.erase(found);
    }
    // A stopped routine does not reach its own ending, so the same restoring is done here.
    if (Label* label = AsLabel(widget)) RestoreColors(*label);
    widget->SetEffect(UIEffectType::Highlight, false);
    widget->SetHighlight(0);
}
