#pragma once
#include "core/RoutineHost.hpp"
#include "engine/core/Curve.hpp"
#include "engine/core/Ptr.hpp"
#include <optional>

class Atlas;
class DragScrollView;
class RenderTarget;
class ScrollView;
class Sprite;
class Texture;
class Tween;
class TweenPosition;
class Widget;
enum class eClear;
enum class eUIPosition;

// Where a move leads: to a place on the axes that have one; without any place, by the offsets.
struct Displacement {
    std::optional<float> PositionX, PositionY, OffsetX, OffsetY;

    Vec3 TargetFrom(Vec3 current) const;

    static Displacement ToOffset(Vec2 way) { return {.OffsetX = way.x, .OffsetY = way.y}; }
    static Displacement ToOffset(float x, float y) { return ToOffset({x, y}); }
    static Displacement ToOffsetX(float x) { return {.OffsetX = x}; }
    static Displacement ToOffsetY(float y) { return {.OffsetY = y}; }
    static Displacement ToPosition(Vec2 place) { return {.PositionX = place.x, .PositionY = place.y}; }
    static Displacement ToPosition(float x, float y) { return ToPosition({x, y}); }
    static Displacement ToPositionX(float x) { return {.PositionX = x}; }
    static Displacement ToPositionY(float y) { return {.PositionY = y}; }
    static Displacement ToZero() { return ToPosition(0, 0); }
    static Displacement ToZeroX() { return ToPositionX(0); }
    static Displacement ToZeroY() { return ToPositionY(0); }
};

// Small operations on texts, widgets and pictures of the interface.
struct KivUITools {
    // For labels that read colour marks.
    static std::string Colorize(std::string_view text, std::string_view hexColor);
    static std::string Colorize(std::string_view text, Color color);

    static void SetMaxDimensions(const Ref<Widget>& widget, int more = 0);   // as large as the screen
    static void FlashAndPop(const Ref<Transform>& target, float popTime = 0.15f, float popAmount = 0.15f);
    static void SetTabSelected(bool selected, const Ref<Sprite>& tab);
    static void SetTabSelected(bool selected, const Ref<Sprite>& tab, const Ref<Transform>& icon,
                               const Ref<Tween>& tween);
    // It loops.
    static Ref<TweenPosition> AddTweenFromTo(const Ref<SceneObject>& object, Vec2 from, Vec2 to, Curve curve);
    // A new child that stays at that corner or edge of the target.
    static Ref<Widget> GetAnchoredWidget(eUIPosition position, const Ref<Transform>& target,
                                         bool updateAnchorsOnUpdate);

    // A touch of the item drags the list.
    static Ref<DragScrollView> MakeSVItem(const Ref<SceneObject>& item, const Ref<ScrollView>& list);
    static void OneShotCenterOn(const Ref<SceneObject>& parent, const Ref<Transform>& target,
                                std::function<void()> onFinished = nullptr);

    static void RenderCameraToTexture(const Ref<Camera>& camera, RenderTarget& texture, eClear clear);
    // None without pixels.
    static Ptr<Texture> ExtractTexFromAtlas(const Atlas& atlas, std::string_view spriteName);

    // In real time. Nothing is called for a target that is gone at the start.
    static Routine MoveItLocalCR(Ref<Transform> target, Displacement displacement, float duration,
                                 Curve curve = {}, std::function<void()> onFinished = nullptr);
    // Down, up and back, again and again; without a condition for as long as it is shown.
    static Routine HoverItWhileCR(Ref<Transform> it, float amount, float speed,
                                  std::function<bool()> condition = nullptr,
                                  std::function<void()> onDone = nullptr);
};
