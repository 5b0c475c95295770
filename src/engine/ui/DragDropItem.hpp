#pragma once
#include "engine/scene/Component.hpp"

enum class eDragDirection { Any, Horizontal, Vertical };

// An object that can be dragged onto others. A list below it scrolls only with drags that it does not take.
class DragDropItem : public Component {
public:
    eDragDirection direction = eDragDirection::Any;   // of the drags that it takes
    Ref<DragDropItem> customDrag;                     // moves in its place, with this object as its context
    Ref<SceneObject> dragContext;

    bool TakesDrag() const { return takesDrag; }
    bool IsDragging() const { return dragging; }
    void SetCollider(bool on);   // whether it can be touched

    void OnDragStarted() override;
    void OnDragged(Vec2 delta) override;
    void OnDragEnded() override;
    void OnDisabled() override { Drop({}); }   // the release will not reach it any more

protected:
    virtual void OnDragDropStart();
    virtual void OnDragDropMove(Vec2 delta);                           // in units of the interface
    virtual void OnDragDropRelease(const Ref<SceneObject>& surface);   // what lies under the finger

private:
    void Drop(const Ref<SceneObject>& surface);
    DragDropItem& Moved() { return customDrag ? *customDrag : *this; }
    bool takesDrag = false, dragging = false;
};
