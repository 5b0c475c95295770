#pragma once
#include "core/RoutineHost.hpp"
#include "engine/core/Curve.hpp"
#include <array>
#include <optional>

class BoxCollider2D;
class Grid;
class Label;
class LetterTween;
class ScrollView;
class Sprite;
class UIRect;
class Widget;
enum class eSpace : uint8_t;

// Operations on widgets and lists that every screen uses.
struct WidgetExtensions {
    // Keeps its place on the screen.
    static void SetParentUI(const Ref<Transform>& self, const Ref<Transform>& parent);
    static void ClearText(const Ref<Label>& label);   // which may be none

    // Bottom left, top left, top right, bottom right.
    static std::array<Vec3, 4> GetCorners(const Ref<UIRect>& target, eSpace relativeTo);
    static Vec2 GetMidLeft(const Ref<UIRect>& target, eSpace relativeTo);
    static Vec2 GetMidRight(const Ref<UIRect>& target, eSpace relativeTo);
    static Vec2 GetMidBottom(const Ref<UIRect>& target, eSpace relativeTo);
    static Vec2 GetMidTop(const Ref<UIRect>& target, eSpace relativeTo);
    static Vec2 GetWorldSize(const Ref<UIRect>& target);
    static Bounds GetWorldBounds(const Ref<UIRect>& target);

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
    // At once, by the vertical scroll bar. The offset pushes the entry away from the middle of the content.
    static void InstaCenterOn(const Ref<ScrollView>& list, const Ref<Transform>& entry, float yOffset);

    // Follow a value smoothly. The velocity belongs to the moved value and is kept between the calls of a motion.
    static float SmoothTo(float current, float target, float& velocity, float smoothingTime);
    static void SmoothFillTo(const Ref<Sprite>& main, float target, float& velocity, float smoothingTime);
    static void SmoothFillMatch(const Ref<Sprite>& main, const Ref<Sprite>& behind, float& velocity,
                                float smoothingTime);

    static void ClampWithinCamXBounds(const Ref<UIRect>& thing, float padding);   // world units
    static void SetAlpha(const std::vector<Ref<Sprite>>& sprites, float alpha);
    // Those that are shown. The handle is that of the last one.
    static RoutineHandle FadeActive(const std::vector<Ref<Sprite>>& sprites, float from, float to,
                                    float time);
    static Routine RunLetterTweenCR(Ref<LetterTween> letterTween);   // backwards, then hides it
};
