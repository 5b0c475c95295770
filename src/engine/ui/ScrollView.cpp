/*
 * Scrolls content by moving the panel's transform one way and its clip offset the other, so the
 * window stays put on screen while the widgets slide through it. DragScrollView passes presses,
 * drags and wheel turns from the entries to the view; a press has to come before a drag counts.
 * Drags move the content at once and build up momentum, the wheel fills pendingScroll, and
 * LateUpdate spends both once the finger is up. Content that has left its edge is brought back by
 * a shift or a spring. Scroll bars are written from the position and can also set it.
 */
#include "engine/ui/ScrollView.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/CenterOnChild.hpp"
#include "engine/ui/DragDropItem.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Springs.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/Widget.hpp"

KV_ENUM(eScrollMovement, Horizontal, Vertical, Unrestricted, Custom)
KV_ENUM(eDragEffect, None, Momentum, MomentumAndSpring, MomentumCurve)
KV_ENUM(eShowScrollBars, Always, OnlyIfNeeded, WhenDragging)
KV_RECORD(ScrollView, Component, movement, customMovement, dragEffect, restrictWithinPanel, constrainOnDrag,
          smoothDragStart, elasticDrag, momentumAmount, momentumCurve, momentumCurveMax, dampenStrength,
          contentPivot, horizontalScrollBar, verticalScrollBar, showScrollBars, fullResetAndAchorSnapOnEnable,
          IgnoreScroll, constrainOffsetMin, constrainOffsetMax)
KV_RECORD(DragScrollView, Component, scrollView)

constexpr float EDGE_SPRING = 8;       // strength with which content returns to its edge
constexpr float WHEEL_STRENGTH = 20;   // how fast a turn of the wheel is used up
constexpr float WHEEL_MOMENTUM = 0.05f;
constexpr float STILL = 0.0001f;   // momentum and pending scroll below this count as none
constexpr float SWIPE = 50;        // units; a hand that taps moves less
constexpr float AT_REST = 2;       // units that a list still moves without being seen to

Bounds WidgetBounds(const Transform& space, const SceneObject& from, bool includeInactive) {
    // The limits start inside out, so the first corner replaces both. If no widget counts, min
    // stays above max and an empty Bounds is returned.
    Vec3 min(INFINITY), max(-INFINITY);
    for (const auto& widget : from.GetComponentsInChildren<Widget>(includeInactive)) {
        if (!includeInactive && !widget->IsEnabled()) continue;
        for (const Vec3 corner : widget->WorldCorners()) {
            const Vec3 p = space.ToLocal(corner);
            min = glm::min(min, p);
            max = glm::max(max, p);
        }
    }
    return min.x <= max.x ? Bounds::FromMinMax(min, max) : Bounds();
}

Ref<Panel> ScrollView::OwnPanel() const { return GetComponent<Panel>(); }

Ref<SpringPanel> ScrollView::SpringAnimation() {
    // Looked up again as long as none is found, since the spring may be added later.
    if (!spring) spring = GetComponent<SpringPanel>();
    return spring;
}

bool ScrollView::CanMoveHorizontally() const {
    return movement == eScrollMovement::Horizontal || movement == eScrollMovement::Unrestricted ||
           (movement == eScrollMovement::Custom && customMovement.x != 0);
}

bool ScrollView::CanMoveVertically() const {
    return movement == eScrollMovement::Vertical || movement == eScrollMovement::Unrestricted ||
           (movement == eScrollMovement::Custom && customMovement.y != 0);
}

Bounds ScrollView::ContentBounds() {
    // Measured in the view's own space, which moves along with the content, so scrolling alone
    // does not make the remembered bounds wrong. Changed entries do.
    if (!boundsKnown) {
        boundsKnown = true;
        bounds = GetCustomBounds ? GetCustomBounds() : WidgetBounds(*transform, *object);
    }
    return bounds;
}

// The window less its soft edge, where content has to stay.
static Rect InnerWindow(const Panel& panel) {
    const Rect w = panel.Window();
    const Vec2 soft = panel.clipping == eClipping::Soft ? panel.clipSoftness : Vec2(0);
    return {w.x + soft.x, w.y + soft.y, w.width - 2 * soft.x, w.height - 2 * soft.y};
}

// Returns the smallest shift that puts the content right: low would align the lower edges, high
// the upper ones. Larger content must cover the window, smaller content must lie inside it. For a
// window from 0 to 100, content from 30 to 180 gives low -30 and high -80, so it shifts by -30;
// content from 60 to 110 gives -60 and -10, so it shifts by -10.
Vec2 ScrollView::ConstrainOffset(Vec2 min, Vec2 max) const {
    const Rect window = InnerWindow(*OwnPanel());
    const Vec2 low = Vec2(window.x, window.y) - min, high = Vec2(window.Right(), window.Top()) - max;
    Vec2 shift{0};
    for (int axis = 0; axis < 2; ++axis) {
        const bool larger = low[axis] > high[axis];
        if (larger)
            shift[axis] = low[axis] < 0 ? low[axis] : high[axis] > 0 ? high[axis] : 0;
        else
            shift[axis] = low[axis] > 0 ? low[axis] : high[axis] < 0 ? high[axis] : 0;
    }
    return shift;
}

bool ScrollView::RestrictWithinBounds(bool instant, bool horizontal, bool vertical) {
    if (!OwnPanel()) return false;
    const Bounds b = ContentBounds();
    Vec3 shift{ConstrainOffset(Vec2(b.Min()) + constrainOffsetMin, Vec2(b.Max()) + constrainOffsetMax), 0};
    if (!horizontal) shift.x = 0;
    if (!vertical) shift.y = 0;
    // This is a squared length: shifts up to about 0.32 units are left alone and reported as
    // nothing to do.
    if (glm::dot(shift, shift) <= 0.1f) return false;
    if (!instant && dragEffect == eDragEffect::MomentumAndSpring) {
        // The spring ends on whole units in x and y, so the content does not come to rest between
        // them.
        const Vec3 goal = transform->LocalPosition() + shift;
        spring = SpringPanel::Begin(*object, {std::nearbyint(goal.x), std::nearbyint(goal.y), goal.z},
                                    EDGE_SPRING);
        return true;
    }
    MoveRelative(shift);
    // Momentum ends just on the axes that were corrected; a glide along the other axis goes on.
    for (int axis = 0; axis < 3; ++axis)
        if (std::abs(shift[axis]) > 0.01f) momentum[axis] = 0;
    pendingScroll = 0;
    return true;
}

// The callbacks can veto vertical movement: CanMoveUp is asked for negative y, CanMoveDown for
// positive y. One that is not set forbids nothing.
void ScrollView::CheckMoveKill(Vec3& move) const {
    if (CanMoveUp && move.y < 0 && !CanMoveUp())
        move.y = 0;
    else if (CanMoveDown && move.y > 0 && !CanMoveDown())
        move.y = 0;
}

void ScrollView::MoveRelative(Vec3 move) {
    CheckMoveKill(move);
    if (glm::dot(move, move) <= 0) return;
    transform->SetLocalPosition(transform->LocalPosition() + move);
    // The opposite step keeps the window in place: content that moves by 30 lowers the offset by
    // 30. Changing one without the other would carry the window away with the content.
    if (const auto panel = OwnPanel()) panel->SetClipOffset(panel->ClipOffset() - Vec2(move));
    UpdateScrollBars();
}

void ScrollView::MoveAbsolute(Vec3 worldMove) {
    const auto parent = transform->Parent();
    // Local positions are counted in the parent's space, so a world movement is turned into that
    // space first.
    MoveRelative(parent ? parent->ToLocalDirection(worldMove) : worldMove);
}

void ScrollView::DisableSpring() {
    if (const auto running = SpringAnimation()) running->SetEnabled(false);
}

void ScrollView::ResetPosition() {
    if (!OwnPanel()) return;
    DisableSpring();
    momentum = Vec3(0);
    pendingScroll = 0;
    UpdateBounds();
    // SetDragAmount counts y from the top but the pivot counts it from the bottom, hence 1 - y: a
    // pivot of 1 brings the upper edges together. The second call finds the content in place and
    // writes the scroll bars.
    SetDragAmount(contentPivot.x, 1 - contentPivot.y, false);
    SetDragAmount(contentPivot.x, 1 - contentPivot.y, true);
}

void ScrollView::ScrollToEnd() {
    if (!IsActiveAndEnabled()) return;
    UpdateBounds();
    SetDragAmount(1, contentPivot.y, false);
    SetDragAmount(1, contentPivot.y, true);
}

void ScrollView::FullResetAndSnapAnchors() {
    // Anchors come first, because ResetPosition places the content by the window that they
    // determine.
    if (const auto panel = OwnPanel()) {
        panel->ResetAnchors();
        panel->UpdateAnchors();
    }
    ResetPosition();
}

void ScrollView::SetSpringDrag() {
    constrainOnDrag = false;
    dragEffect = eDragEffect::MomentumAndSpring;
    constrainOffsetMin = constrainOffsetMax = Vec2(0);
}

// Places the content by fractions of the hidden part. With a window from 0 to 100 and content from
// 0 to 300, x = 0.5 lies halfway between shifts of 0 and -200, so the content moves by -100. A
// running spring is stopped, or it would pull the content away again.
void ScrollView::SetDragAmount(float x, float y, bool updateScrollBars) {
    const auto panel = OwnPanel();
    if (!panel) return;
    DisableSpring();
    const Bounds b = ContentBounds();
    if (b.extents.x <= 0 && b.extents.y <= 0) return;
    const Rect window = InnerWindow(*panel);
    // 0 brings the left or the upper edges together, 1 the right or the lower ones.
    const Vec3 shift{Lerp(window.x - b.Min().x, window.Right() - b.Max().x, x),
                     Lerp(window.Top() - b.Max().y, window.y - b.Min().y, y), 0};
    Vec3 move{CanMoveHorizontally() ? shift.x : 0, CanMoveVertically() ? shift.y : 0, 0};
    CheckMoveKill(move);
    transform->SetLocalPosition(transform->LocalPosition() + move);
    panel->SetClipOffset(panel->ClipOffset() - Vec2(move));
    if (updateScrollBars) UpdateScrollBars();
}

void ScrollView::UpdateScrollBars() {
    const auto panel = OwnPanel();
    if (!panel || (!horizontalScrollBar && !verticalScrollBar)) return;
    const Bounds b = ContentBounds();
    const Rect window = InnerWindow(*panel);
    // Setting a bar can call its onChange, which leads to OnScrollBar. The flag stops that from
    // moving the content while the bars are being written.
    ignoreBars = true;
    const auto set = [&](const Ref<ScrollBar>& bar, float content, float seen, float before) {
        if (!bar) return;
        // Content of 400 in a window of 100, with 150 hidden before it, has 300 hidden in all: the
        // bar gets size 0.25 and value 0.5. Content that fits gives value 0, without a division by
        // zero.
        const float hidden = content - seen;
        bar->SetBarSize(content > 0 ? seen / content : 1);
        bar->SetValue(hidden > 0 ? before / hidden : 0);
        if (showScrollBars != eShowScrollBars::Always)
            if (const auto rect = bar->GetComponent<UIRect>()) rect->SetAlpha(hidden > 1 ? 1 : 0);
    };
    set(horizontalScrollBar, b.Size().x, window.width, window.x - b.Min().x);
    set(verticalScrollBar, b.Size().y, window.height, b.Max().y - window.Top());
    ignoreBars = false;
}

void ScrollView::UpdatePosition() {
    UpdateBounds();
    if (horizontalScrollBar || verticalScrollBar)
        OnScrollBar();
    else
        SetDragAmount(contentPivot.x, 1 - contentPivot.y, true);
}

void ScrollView::OnScrollBar() {
    if (ignoreBars) return;
    // An axis without a bar goes to 0, its left or upper edge. The bars are not written back,
    // since the position comes from them.
    SetDragAmount(horizontalScrollBar ? horizontalScrollBar->Value() : 0,
                  verticalScrollBar ? verticalScrollBar->Value() : 0, false);
}

void ScrollView::OnEnabled() {
    UpdateScrollBars();
    if (fullResetAndAchorSnapOnEnable) FullResetAndSnapAnchors();
}

void ScrollView::OnStarted() {
    // This replaces any onChange that the bars had before.
    for (const auto& bar : {horizontalScrollBar, verticalScrollBar})
        if (bar) bar->onChange = [self = Ref(this)] { self->OnScrollBar(); };
    UpdateBounds();   // the entries may have come since it was enabled
    UpdateScrollBars();
}

// With restriction on, content that fits into the window stays.
bool ScrollView::ShouldMove(int axis) {
    if (!restrictWithinPanel) return true;
    // Needs a panel; Drag has checked for one before it gets here through AlongAxes.
    const Rect window = InnerWindow(*OwnPanel());
    return ContentBounds().Size()[axis] > (axis == 0 ? window.width : window.height);
}

Vec3 ScrollView::AlongAxes(Vec3 way) {
    return {CanMoveHorizontally() && ShouldMove(0) ? way.x : 0,
            CanMoveVertically() && ShouldMove(1) ? way.y : 0, 0};
}

float ScrollView::WayLeft() {
    const auto parent = transform->Parent();
    // The whole glide still to come: the steps of LateUpdate shrink by a constant factor and add
    // up to momentum * 60 / dampenStrength. A momentum of 0.3 with a strength of 9 leaves 2 units,
    // which Press still counts as at rest.
    const Vec3 flight = momentum * (60 / dampenStrength);
    const auto running = SpringAnimation();
    return std::max(
        glm::length(parent ? parent->ToLocalDirection(flight) : flight),
        running && running->IsEnabled() ? glm::distance(running->target, transform->LocalPosition()) : 0);
}

void ScrollView::Press(bool down) {
    if (!IsActiveAndEnabled() || !OwnPanel()) return;
    pressed = down;
    if (down) {
        // Who stops it has not chosen what happens to come under the finger.
        isFlung = isFlung && WayLeft() > AT_REST;
        if (isFlung) UICamera::UseTouch();
        // WayLeft reads the momentum and the spring, so both may be cleared only after it was
        // asked.
        momentum = Vec3(0);
        pendingScroll = 0;
        DisableSpring();
        UpdateBounds();
        dragStarted = false;
        lastTouch = UICamera::WorldAt(UICamera::Touch().position);
        return;
    }
    const bool wasDragged = std::exchange(dragStarted, false);
    isFlung = isFlung || wasDragged;
    // Centring decides where the content comes to rest, so the edges are not enforced on this
    // path.
    if (kivCenterOnChild || GetComponent<CenterOnChild>()) {
        if (wasDragged && onDragFinished) onDragFinished();
        if (kivCenterOnChild)
            kivCenterOnChild->RecenterOnClosestToCenter();
        else
            GetComponent<CenterOnChild>()->Recenter();
        return;
    }
    // A plain tap on a resting list does not pull the content back. Without a drag effect the
    // correction is immediate.
    if (isFlung && restrictWithinPanel)
        RestrictWithinBounds(dragEffect == eDragEffect::None, CanMoveHorizontally(), CanMoveVertically());
    if (wasDragged && onDragFinished) onDragFinished();
    // With no glide to follow, the stop is reported here; the end of a glide is reported by
    // LateUpdate.
    if (glm::length(momentum) <= STILL && onStoppedMoving) onStoppedMoving();
}

void ScrollView::Drag() {
    if (!IsActiveAndEnabled() || !pressed || !OwnPanel()) return;
    const Vec3 touch = UICamera::WorldAt(UICamera::Touch().position);
    if (!dragStarted) {
        // Movement along a locked axis does not count, so a sideways swipe over a vertical list
        // starts no drag.
        const float way = glm::length(AlongAxes(Vec3(UICamera::Touch().total, 0)));
        const float threshold = UICamera::current->dragThreshold;
        if (way <= threshold) return;
        dragStarted = true;
        UICamera::UseTouch();
        // Takes the threshold out of the first step, so the content does not jump. With a
        // threshold of 10 and a way of 40, lastTouch advances by a quarter and the content follows
        // for the other three quarters.
        if (smoothDragStart) lastTouch = Lerp(lastTouch, touch, threshold / way);
        if (onDragStarted) onDragStarted();
    }
    const Vec3 offset = AlongAxes(touch - std::exchange(lastTouch, touch));
    if (dragEffect == eDragEffect::None) {
        momentum = Vec3(0);
    } else if (dragEffect == eDragEffect::MomentumCurve) {
        for (int axis = 0; axis < 2; ++axis)
            momentum[axis] = momentumCurve.At(Clamp01(std::abs(offset[axis]) / momentumCurveMax)) *
                             (offset[axis] < 0 ? -1.0f : 1.0f);
    } else {
        // Each step adds to what is there: an offset of 10 with momentumAmount 50 adds 10 * 0.5 *
        // 0.67 = 3.35. The curve above replaces the momentum instead.
        momentum = Lerp(momentum, momentum + offset * (0.01f * momentumAmount), 0.67f);
    }

    const bool springs = dragEffect == eDragEffect::MomentumAndSpring;
    UpdateBounds();
    const Bounds b = ContentBounds();
    // More than one unit past the edge the content follows the finger at half speed, and momentum
    // is halved at each step.
    if (elasticDrag && springs && glm::length(ConstrainOffset(b.Min(), b.Max())) > 1) {
        MoveAbsolute(offset * 0.5f);
        momentum *= 0.5f;
    } else {
        MoveAbsolute(offset);
    }
    if (constrainOnDrag && restrictWithinPanel && !springs && OwnPanel()->HasWindow())
        RestrictWithinBounds(true, CanMoveHorizontally(), CanMoveVertically());
    if (kivCenterOnChild && kivCenterOnChild->ShouldSelectClosestToCenter())
        kivCenterOnChild->SelectClosestToCenter();
}

void ScrollView::Scroll(float delta) {
    if (IgnoreScroll || !IsActiveAndEnabled()) return;
    DisableSpring();
    isFlung = false;
    // A turn the other way drops what is pending: 3 followed by -1 leaves -1, not 2, so the list
    // reverses at once.
    if ((pendingScroll < 0) != (delta < 0)) pendingScroll = 0;
    pendingScroll += delta;
    UpdateBounds();
}

void ScrollView::LateUpdate() {
    const float dt = Clock::unscaledDt;
    // The share of momentum left after this frame. The exponential makes the decay depend on time
    // passed, not on the number of frames.
    const float left = std::exp(-dampenStrength * dt);
    // Drag moves the content while the finger is down. Momentum still fades, so holding still
    // before letting go weakens the fling.
    if (pressed) {
        momentum *= left;
        return;
    }
    if (glm::length(momentum) <= STILL && std::abs(pendingScroll) <= STILL) {
        momentum = Vec3(0);
        pendingScroll = 0;
        // Momentum is zero by now, so only a spring that has not arrived keeps the list flung.
        isFlung = isFlung && WayLeft() > 0;
        // The exchange makes one glide report its end once, not in every idle frame.
        if (std::exchange(shouldMove, false) && onStoppedMoving) onStoppedMoving();
        return;
    }
    shouldMove = true;
    if (CanMoveHorizontally() && !CanMoveVertically())
        momentum.x += pendingScroll * WHEEL_MOMENTUM;   // down the wheel is on in the list, too
    else
        momentum.y -= pendingScroll * WHEEL_MOMENTUM;
    pendingScroll *= std::exp(-WHEEL_STRENGTH * dt);
    // Stopping the movement alone would keep the blocked momentum, and the list would go on
    // counting as moving.
    CheckMoveKill(momentum);
    // Adds up the fading momentum over the frame, so two short frames cover the same way as one
    // long one. With a strength of 9 and a frame of 1/60 s, left is 0.86 and a momentum of 1 moves
    // the content by 0.93 units.
    MoveAbsolute(momentum * (60 * (1 - left) / dampenStrength));   // momentum is counted in steps of 1/60 s
    momentum *= left;

    if (restrictWithinPanel && OwnPanel() && OwnPanel()->HasWindow()) {
        UpdateBounds();
        const auto center = GetComponent<CenterOnChild>();
        if (center && center->IsActiveAndEnabled()) {
            const float threshold =
                kivCenterOnChild ? kivCenterOnChild->GetNextPageThreshold() : center->nextPageThreshold;
            // With a page threshold the glide is cut off here; without one, the centring component
            // is asked to recentre during the glide.
            if (threshold != 0) {
                momentum = Vec3(0);
                pendingScroll = 0;
            } else if (kivCenterOnChild) {
                kivCenterOnChild->Recenter();
            } else {
                center->Recenter();
            }
        } else {
            RestrictWithinBounds(false, CanMoveHorizontally(), CanMoveVertically());
        }
    }
    if (kivCenterOnChild && kivCenterOnChild->ShouldSelectClosestToCenter())
        kivCenterOnChild->SelectClosestToCenter();
    if (onMomentumMove) onMomentumMove();
}

// Not remembered: a pooled entry comes back in another list.
ScrollView* DragScrollView::Find() {
    return scrollView || !object ? scrollView.Get() : object->GetComponentInParent<ScrollView>().Get();
}

void DragScrollView::OnPressed(bool down) {
    if (ScrollView* view = Find()) view->Press(down);
    holding = down;
}

void DragScrollView::OnDragged(Vec2) {
    const auto item = GetComponent<DragDropItem>();
    // An item that takes the drag for itself must not scroll the list as well.
    if (item && item->TakesDrag()) return;
    if (glm::length(UICamera::Touch().total) > SWIPE)
        UICamera::UseTouch();   // also when the list cannot follow
    if (ScrollView* view = Find()) view->Drag();
}

void DragScrollView::OnScrolled(float delta) {
    if (ScrollView* view = Find()) view->Scroll(delta);
}

void DragScrollView::OnDisabled() {
    // An entry can be disabled under the finger. Without this release the view would stay pressed,
    // and LateUpdate would no longer move it. The exchange keeps entries that are not held from
    // releasing a press that belongs to another.
    if (ScrollView* view = std::exchange(holding, false) ? Find() : nullptr) view->Press(false);
}
