#pragma once
#include "core/RoutineHost.hpp"
#include "core/ShakeParams.hpp"
#include "engine/core/Curve.hpp"
#include "hub/OverlayElement.hpp"

class Label;
class PopupConfirmChoice;
class Sprite;
class Widget;
struct UIHighlightArgs;

// Visual operations that every screen uses.
struct GAME {
    static RoutineHandle RunCR(Routine routine) { return RoutineHost::StartCR(std::move(routine)); }
    static void StopCR(RoutineHandle& handle) { RoutineHost::StopCR(handle); }
    static void StopCR(std::vector<RoutineHandle>& handles);   // the list keeps its length

    static RoutineHandle ShowOverlayBits(OverlayElementType mask);
    static RoutineHandle ShowOverlayBitsAndBack(OverlayElementType mask, std::function<void()> onBackClick);

    // One shake per object: a new one stops the last and runs its clean-up first.
    static RoutineHandle Shake(const Ref<Transform>& transform, const ShakeParams& args, float shakeModifier = 1, bool useWorldRot = false,
                               std::function<void()> onDispose = nullptr, std::function<void()> onFinished = nullptr);

    // Counts a label up or down; nothing starts when both amounts are equal. Sound -1 is none.
    struct CountUpOptions {
        float countTime = 2;
        Curve countCurve;
        bool usePlusMinus = false;
        int finalCountSound = -1, tickSound = -1;
        bool popNumber = true;
        std::function<void()> onFinished;
    };
    static RoutineHandle CountUp(const Ref<Label>& label, int startAmount, int finalAmount, CountUpOptions options);

    // A bar with a label "current/maximum".
    struct FillOptions {
        Ref<Transform> finalPopT;
        float fillTime = 2;
        int onFullSound = -1;
        std::function<void()> onFinished, onLabelChange;
        bool playTickUpSound = true;
    };
    static RoutineHandle FillEffect(float current, float final, float max, const Ref<Label>& label, const Ref<Sprite>& fill, FillOptions options);

    static RoutineHandle FlashAndPop(const Ref<Widget>& widget, float popAmount = 0.2f, float popTime = 0.2f, const UIHighlightArgs* highlightArgs = nullptr);

    static Ref<PopupConfirmChoice> ShowYesNo(std::function<void()> yes, std::function<void()> no = nullptr, std::string title = {}, std::string yesText = {},
                                             std::string noText = {}, std::string message = {}, std::function<void()> onClosing = nullptr);
};
