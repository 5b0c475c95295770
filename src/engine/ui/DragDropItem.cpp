/*
 * Turns the touch events of a drag into start, move and release calls on the moved item, which is
 * customDrag if there is one. OnDragStarted decides by direction whether the drag is taken;
 * otherwise its moves and its end are ignored.
 */
#include "engine/ui/DragDropItem.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Button.hpp"
#include "engine/ui/UICamera.hpp"

KV_ENUM(eDragDirection, Any, Horizontal, Vertical)
KV_RECORD(DragDropItem, Component, direction, customDrag)

void DragDropItem::SetCollider(bool on) {
    if (const auto button = GetComponent<Button>()) button->SetEnabled(on);
    if (const auto solid = GetComponent<Collider>())
        solid->SetEnabled(on);
    else if (const auto area = GetComponent<Collider2D>())
        area->SetEnabled(on);
}

void DragDropItem::OnDragStarted() {
    const Vec2 way = glm::abs(UICamera::Touch().total);
    // Horizontal takes 30 across and 10 up, Vertical does not; a tie goes to Vertical.
    takesDrag =
        direction == eDragDirection::Any || (direction == eDragDirection::Horizontal) == (way.x > way.y);
    if (!takesDrag) return;
    UICamera::UseTouch();
    DragDropItem& moved = Moved();
    if (&moved != this) moved.dragContext = object;
    moved.dragging = true;
    moved.OnDragDropStart();
}

void DragDropItem::OnDragged(Vec2 delta) {
    if (takesDrag) Moved().OnDragDropMove(delta);
}

void DragDropItem::OnDragEnded() {
    // Looked up before OnDragDropRelease turns the collider on again, or the moved item could be
    // found itself.
    Drop(UICamera::ObjectAt(UICamera::WorldAt(UICamera::Touch().position), 1u << object->layer));
}

void DragDropItem::Drop(const Ref<SceneObject>& surface) {
    // Clearing the flag here lets a drag drop only once, also when disabling comes before the end
    // of the touch.
    if (!std::exchange(takesDrag, false)) return;
    DragDropItem& moved = Moved();
    moved.dragging = false;
    moved.OnDragDropRelease(surface);
}

void DragDropItem::OnDragDropStart() { SetCollider(false); }

void DragDropItem::OnDragDropMove(Vec2 delta) {
    transform->SetPosition(transform->Position() + UICamera::WorldAt(delta) - UICamera::WorldAt(Vec2(0)));
}

void DragDropItem::OnDragDropRelease(const Ref<SceneObject>&) { SetCollider(true); }
