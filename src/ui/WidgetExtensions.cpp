/*
 * Helpers for widgets and scrolling lists: reparenting, measuring rects, resizing a list's touch
 * area, scrolling to an entry, following values and fading. They keep no state of their own; what
 * must last between calls, such as a velocity, belongs to the caller. Filling a list is a
 * sequence: BeforePopulate, the exchange of entries, then AfterPopulate, which lays out, measures
 * and rewinds. Motions that take time run as routines on RoutineHost and test their target again,
 * since it can go while they run.
 */
#include "ui/WidgetExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/LetterTween.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/ScrollView.hpp"
#include "engine/ui/Slider.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUISettings.hpp"

// Every widget found below self is told of the change, not just the one on self. With the parent
// unchanged nothing happens, not even the notice.
void WidgetExtensions::SetParentUI(const Ref<Transform>& self, const Ref<Transform>& parent) {
    if (self->Parent() == parent) return;
    self->SetParent(parent);
    for (const auto& widget : self->object->GetComponentsInChildren<Widget>(true)) widget->ParentChanged();
}

void WidgetExtensions::ClearText(const Ref<Label>& label) {
    if (label) label->SetText("");
}

std::array<Vec3, 4> WidgetExtensions::GetCorners(const Ref<UIRect>& target, eSpace relativeTo) {
    return relativeTo == eSpace::World ? target->WorldCorners() : target->LocalCorners();
}

// Of the side that begins at that corner, clockwise.
static Vec2 MiddleOfSide(const std::array<Vec3, 4>& corners, size_t first) {
    // The modulo closes the ring: the side that begins at corner 3, bottom right, ends at corner
    // 0, bottom left.
    return (corners[first] + corners[(first + 1) % corners.size()]) / 2.0f;
}

Vec2 WidgetExtensions::GetMidLeft(const Ref<UIRect>& target, eSpace relativeTo) {
    return MiddleOfSide(GetCorners(target, relativeTo), 0);
}
Vec2 WidgetExtensions::GetMidTop(const Ref<UIRect>& target, eSpace relativeTo) {
    return MiddleOfSide(GetCorners(target, relativeTo), 1);
}
Vec2 WidgetExtensions::GetMidRight(const Ref<UIRect>& target, eSpace relativeTo) {
    return MiddleOfSide(GetCorners(target, relativeTo), 2);
}
Vec2 WidgetExtensions::GetMidBottom(const Ref<UIRect>& target, eSpace relativeTo) {
    return MiddleOfSide(GetCorners(target, relativeTo), 3);
}

// Measures along the world axes, the width on the top side and the height on the left one, so it
// holds for upright rects; a tilt makes both smaller.
Vec2 WidgetExtensions::GetWorldSize(const Ref<UIRect>& target) {
    const auto corners = target->WorldCorners();
    return {corners[2].x - corners[1].x, corners[1].y - corners[0].y};
}

Bounds WidgetExtensions::GetWorldBounds(const Ref<UIRect>& target) {
    return {target->WorldBounds().center, {GetWorldSize(target) / 2.0f, 0}};
}

// Scrolls back to the start and shrinks the touch area to nothing, so that the old content's size
// does not linger while the entries change. AfterPopulate gives both their new size.
void WidgetExtensions::BeforePopulate(const Ref<ScrollView>& list, const Ref<Widget>& widget,
                                      const Ref<BoxCollider2D>& box) {
    list->RestrictWithinBounds(true);
    list->ResetPosition();
    if (widget) widget->SetSize(0, 0);
    box->size = Vec2(0);
}

void WidgetExtensions::AfterPopulate(const Ref<ScrollView>& list, const Ref<Grid>& grid,
                                     const Ref<Widget>& widget, const Ref<BoxCollider2D>& box) {
    // The grid is switched off and laid out by hand, so that the entries are in place before the
    // bounds are measured below. The box can only be fitted after UpdateBounds, and the position
    // is reset last, against the new size.
    grid->SetEnabled(false);
    grid->Reposition();
    list->UpdateBounds();
    list->RestrictWithinBounds(true);
    SnapColliderToFinalBounds(list, widget, box);
    list->ResetPosition();
    list->UpdatePosition();
}

// The content bounds lie in the list's own space and their centre becomes the box's local
// position, so the box has to sit in that same space. The widget takes whole units: a width of
// 250.7 becomes 250, while the box keeps the fraction.
void WidgetExtensions::SnapColliderToFinalBounds(const Ref<ScrollView>& list, const Ref<Widget>& widget,
                                                 const Ref<BoxCollider2D>& box) {
    const Bounds content = list->ContentBounds();
    box->transform->SetLocalPosition(content.center);
    box->size = Vec2(content.Size());
    widget->SetSize(int(content.Size().x), int(content.Size().y));
}

RoutineHandle WidgetExtensions::CenterOn(const Ref<ScrollView>& list, const Ref<Transform>& entry,
                                         float seconds, std::optional<Curve> curve,
                                         std::function<void()> onFinished) {
    const Bounds content = list->ContentBounds();
    const auto panel = list->OwnPanel();
    const Rect window = panel->Window();
    const int axis = list->CanMoveHorizontally() ? 0 : 1;
    const float half = (axis == 0 ? window.width : window.height) / 2;
    const float softness = panel->clipping == eClipping::Soft ? panel->clipSoftness[axis] : 0;
    // The range that the window's middle can travel. Content from 0 to 1000 in a window 400 high
    // gives 200 to 800; a soft edge of 10 widens that to 190 to 810.
    const float low = content.Min()[axis] + half - softness, high = content.Max()[axis] - half + softness;
    // The amount that a list is dragged by grows to the right and downwards.
    const auto share = [&](float place) {
        // In the example above an entry at 650 gives 0.75, and as a vertical amount 0.25. Content
        // that fits into the window has no range to travel, and the test keeps the division from
        // zero or negative lengths.
        const float s = high > low ? Clamp01((place - low) / (high - low)) : 0;
        return axis == 0 ? s : 1 - s;
    };
    // The entry's world position is brought into the list's space, where the content bounds lie.
    const float from = share(axis == 0 ? window.Center().x : window.Center().y),
                to = share(list->transform->ToLocal(entry->Position())[axis]);
    const auto drag = [list, axis](float amount) {
        // The list may be destroyed while the counter still runs.
        if (!list) return;
        if (axis == 0)
            list->SetDragAmount(amount, 0.5f, true);
        else
            list->SetDragAmount(0.5f, amount, true);
    };
    return RoutineHost::StartCR(KivCR::FloatCounter(
        drag, from, to, seconds, curve ? *curve : KivUI::curves().fastToSlow, 0, std::move(onFinished)));
}

void WidgetExtensions::InstaCenterOn(const Ref<ScrollView>& list, const Ref<Transform>& entry,
                                     float yOffset) {
    // Brought into world space, to be compared with the entry's world position.
    const Bounds content = TransformBounds(list->transform->Matrix(), list->ContentBounds());
    if (!list->verticalScrollBar || content.Size().y <= 0) return;
    float y = entry->Position().y;
    // An entry above the middle is pushed up, one at or below it down. With content from -5 to 5,
    // an entry at 2 and an offset of 0.5, y is 2.5 and the bar is set to 0.25, where 0 is the top.
    y += content.center.y < y ? yOffset : -yOffset;
    list->verticalScrollBar->SetValue(1 - Clamp01((y - content.Min().y) / content.Size().y));
}

static float OrZero(float value) { return std::isnan(value) ? 0 : value; }

// NaN counts as 0 on both sides, since callers feed the result back in and a single NaN would
// otherwise stay for good. Without a smoothing time the value jumps to the target and the velocity
// is left as it was.
float WidgetExtensions::SmoothTo(float current, float target, float& velocity, float smoothingTime) {
    target = OrZero(target);
    if (smoothingTime <= 0) return target;
    current = OrZero(current);
    return current == target ? current : SmoothDamp(current, target, velocity, smoothingTime, Clock::dt);
}

void WidgetExtensions::SmoothFillTo(const Ref<Sprite>& main, float target, float& velocity,
                                    float smoothingTime) {
    // NaN is removed before the clamp, as comparisons with it are false and it could slip through.
    main->SetFillAmount(Clamp01(OrZero(SmoothTo(main->FillAmount(), target, velocity, smoothingTime))));
}

// Follows the fill that main shows now, not the one it is heading for, so behind trails it. Move
// main first in a frame to follow its newest value.
void WidgetExtensions::SmoothFillMatch(const Ref<Sprite>& main, const Ref<Sprite>& behind, float& velocity,
                                       float smoothingTime) {
    behind->SetFillAmount(SmoothTo(behind->FillAmount(), main->FillAmount(), velocity, smoothingTime));
}

void WidgetExtensions::ClampWithinCamXBounds(const Ref<UIRect>& thing, float padding) {
    // The new place is counted from half the width, so the transform must sit in the middle of the
    // rect. With the left edge at -4, a half width of 1 and a padding of 0.25, x becomes -2.75.
    // The padding applies only once the edge is crossed, and the left side wins if both are.
    const Bounds box = thing->WorldBounds();
    const float left = KivUICoordinates::MinX(), right = KivUICoordinates::MaxX();
    if (box.Min().x < left)
        SetX(thing->transform, left + box.extents.x + padding);
    else if (box.Max().x > right)
        SetX(thing->transform, right - box.extents.x - padding);
}

void WidgetExtensions::SetAlpha(const std::vector<Ref<Sprite>>& sprites, float alpha) {
    for (const auto& sprite : sprites) sprite->SetAlpha(alpha);
}

// Each shown sprite gets its own routine. They start together and last equally long, so the last
// handle serves to wait for all, but it stands for one sprite only. With none shown it is empty.
RoutineHandle WidgetExtensions::FadeActive(const std::vector<Ref<Sprite>>& sprites, float from, float to,
                                           float time) {
    RoutineHandle last;
    for (const auto& sprite : sprites)
        if (sprite->object->IsActiveInHierarchy())
            last = RoutineHost::StartCR(KivCR::FadeCR(sprite, from, to, time));
    return last;
}

// Waits for the tween to be disabled or its object hidden, and takes the Ref by value because the
// routine outlives the call. The tween may be destroyed during the wait, hence the tests.
Routine WidgetExtensions::RunLetterTweenCR(Ref<LetterTween> letterTween) {
    letterTween->PlayReverse();
    letterTween->ResetToBeginning();
    while (letterTween && letterTween->IsActiveAndEnabled()) co_yield NextFrame{};
    if (letterTween) letterTween->object->SetActive(false);
}
