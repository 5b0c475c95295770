#pragma once
#include "engine/core/Curve.hpp"
#include "engine/scene/Component.hpp"

class Panel;
class ScrollBar;
class SpringPanel;

enum class eScrollMovement { Horizontal, Vertical, Unrestricted, Custom };
enum class eDragEffect { None, Momentum, MomentumAndSpring, MomentumCurve };
enum class eShowScrollBars { Always, OnlyIfNeeded, WhenDragging };

// What a list asks to settle on one of its entries.
class ICenterOnChild {
public:
    virtual ~ICenterOnChild() = default;
    virtual void RecenterOnClosestToCenter() = 0;
    virtual void SelectClosestToCenter() = 0;
    virtual void Recenter() = 0;
    virtual float GetNextPageThreshold() = 0;   // 0 switches paging off
    virtual bool ShouldSelectClosestToCenter() = 0;
};

// Scrolls what lies below its panel: the panel moves with the content, and its window moves back by as much.
class ScrollView : public Component {
public:
    eScrollMovement movement = eScrollMovement::Horizontal;
    Vec2 customMovement{1, 0};
    eDragEffect dragEffect = eDragEffect::MomentumAndSpring;
    bool restrictWithinPanel = true;
    bool constrainOnDrag = false;
    bool smoothDragStart = true;   // the way up to the drag threshold is left out
    bool elasticDrag = true;       // content that is pulled beyond its edge follows half as far
    float momentumAmount = 35;
    Curve momentumCurve;   // of the last step's share of momentumCurveMax, for that effect
    float momentumCurveMax = 400;
    float dampenStrength = 9;
    Vec2 contentPivot{0, 1};
    Ref<ScrollBar> horizontalScrollBar, verticalScrollBar;
    eShowScrollBars showScrollBars = eShowScrollBars::OnlyIfNeeded;
    bool fullResetAndAchorSnapOnEnable = false;
    bool IgnoreScroll = false;
    Vec2 constrainOffsetMin{0}, constrainOffsetMax{0};   // widen the content's box

    ICenterOnChild* kivCenterOnChild = nullptr;   // cleared by its owner
    std::function<Bounds()> GetCustomBounds;
    std::function<bool()> CanMoveUp, CanMoveDown;
    std::function<void()> onDragStarted, onDragFinished, onMomentumMove, onStoppedMoving;

    Ref<Panel> OwnPanel() const;
    Ref<SpringPanel> SpringAnimation();
    bool CanMoveHorizontally() const;
    bool CanMoveVertically() const;
    Vec3 CurrentMomentum() const { return momentum; }
    bool IsDragging() const { return pressed && dragStarted; }

    Bounds ContentBounds();   // in the panel's space; measured again after UpdateBounds
    void UpdateBounds() { boundsKnown = false; }
    bool RestrictWithinBounds(bool instant, bool horizontal = true, bool vertical = true);
    void ResetPosition();    // to the content's pivot
    void UpdatePosition();   // from the scroll bars
    void SetDragAmount(float x, float y, bool updateScrollBars);
    void ScrollToEnd();
    void FullResetAndSnapAnchors();
    void SetSpringDrag();
    void MoveRelative(Vec3 move);   // in the panel's parent's space
    void MoveAbsolute(Vec3 worldMove);
    void CheckMoveKill(Vec3& move) const;
    void UpdateScrollBars();   // after content or window have moved
    void DisableSpring();

    // From the parts of the list that are touched.
    void Press(bool down);
    void Drag();
    void Scroll(float delta);

    void OnEnabled() override;
    void OnDisabled() override { pressed = false; }
    void OnStarted() override;
    void LateUpdate() override;

private:
    Vec2 ConstrainOffset(Vec2 min, Vec2 max) const;   // the way back into the window
    bool ShouldMove(int axis);
    Vec3 AlongAxes(Vec3 way);   // what of it the list can follow
    float WayLeft();            // that it still moves by itself, in its own units
    void OnScrollBar();

    Ref<SpringPanel> spring;
    Bounds bounds;
    bool boundsKnown = false;
    Vec3 momentum{0};   // world units in 1/60 s
    float pendingScroll = 0;
    Vec3 lastTouch{0};
    bool pressed = false, dragStarted = false, shouldMove = false, ignoreBars = false;
    bool isFlung = false;   // it moves because a finger has moved it
};

// Passes touches on to the scroll view above. Everything that can be touched inside a list needs one.
class DragScrollView : public Component {
public:
    Ref<ScrollView> scrollView;   // found above when none

    void OnPressed(bool down) override;
    void OnDragged(Vec2 delta) override;
    void OnScrolled(float delta) override;
    void OnDisabled() override;

private:
    ScrollView* Find();
    bool holding = false;
};

// The box around all active widgets on and below an object, in the space of `space`.
Bounds WidgetBounds(const Transform& space, const SceneObject& from, bool includeInactive = false);
