#pragma once
#include "core/RoutineHost.hpp"
#include "engine/core/Curve.hpp"

class Widget;

enum class UIColorType { White, Red, Green, Blue, Yellow, Count };

struct UIColors {
    static constexpr Color Values[] = {
        {1, 1, 1, 1}, {1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {0.8f, 0.8f, 0, 1}};
};

// How a widget flashes: towards white, or a label towards that colour.
struct UIHighlightArgs {
    UIColorType colorType = UIColorType::White;
    float highlightMax = 0;   // strength at the peak
    float time = 0;           // seconds of the rise
    Curve curve;

    Color color() const;
};

// Highlights of widgets. A widget has one at a time: a new one first undoes the last.
struct WidgetEffects {
    static UIHighlightArgs ClickHighlightArgs;   // set by the application

    static void UseGreyScale(const Ref<Widget>& widget, bool use);   // pictures only
    static void UseGreyScale(const std::vector<Ref<Widget>>& widgets, bool use);

    static RoutineHandle Highlight(const Ref<Widget>& widget, const UIHighlightArgs& args,
                                   std::function<void()> onFinished = nullptr, float startDelay = 0);
    static RoutineHandle HighlightClick(const Ref<Widget>& widget, std::function<void()> onFinished = nullptr,
                                        float startDelay = 0);
    static void HighlightClick(const std::vector<Ref<Widget>>& widgets);
    static void ClearHighlight(const Ref<Widget>& widget);
};
