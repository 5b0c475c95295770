#pragma once
#include "core/RoutineHost.hpp"
#include "engine/core/Curve.hpp"
#include <optional>

class BoxCollider2D;
class Grid;
class ScrollView;
class Sprite;
class UIRect;
class Widget;

// Operations on widgets and lists that every screen uses.
struct WidgetExtensions {
    static void SetParentUI(const Ref<Transform>& self,
                            const Ref<Transform>& parent);   // keeps its place on the screen

    // Before and after the entries of a scrolling list are exchanged. The box, which takes the touches between the
    // entries, and the widget end up as large as the content.
    static void BeforePopulate(const Ref<ScrollView>& list, const Ref<Widget>& widget,
                               const Ref<BoxCollider2D>& box);
    static void AfterPopulate(const Ref<ScrollView>& list, const Ref<Grid>& grid, const Ref<Widget>& widget,
                              const Ref<BoxCollider2D>& box);
    static void SnapColliderToFinalBounds(const Ref<ScrollView>& list, const Ref<Widget>& widget,
                                          const Ref<BoxCollider2D>& box);
    // Scrolls until the entry lies in the middle, or as near to it as the ends allow. Without a curve: fast, then slow.
    static RoutineHandle CenterOn(const Ref<ScrollView>& list, const Ref<Transform>& entry, float seconds,
                                  std::optional<Curve> curve = {},
                                  std::function<void()> onFinished = nullptr);

    // Follow a value smoothly. The velocity belongs to the moved value and is kept between the calls of a motion.
    static float SmoothTo(float current, float target, float& velocity, float smoothingTime);
    static void SmoothFillTo(const Ref<Sprite>& main, float target, float& velocity, float smoothingTime);
    static void SmoothFillMatch(const Ref<Sprite>& main, const Ref<Sprite>& behind, float& velocity,
                                float smoothingTime);

    static void ClampWithinCamXBounds(const Ref<UIRect>& thing, float padding);   // world units
};
