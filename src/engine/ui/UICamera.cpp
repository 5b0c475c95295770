#include "engine/ui/UICamera.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/UIRoot.hpp"
#include "engine/ui/Widget.hpp"

KV_RECORD(UICamera, Component, eventMask, dragThreshold, tooltipDelay)

// A collider below this is passed over: what lies below takes the touch.
constexpr float UNSEEN_ALPHA = 0.001f;
constexpr Vec2 NOWHERE{1e6f};

// To all enabled components of the object, not to its parents. Any of them may destroy it.
template <class F> static void Send(const Ref<SceneObject>& object, const char* event, F&& call) {
    if (!object) return;
    std::vector<Ref<Component>> listeners;
    for (Component* c : object->Components()) listeners.push_back(c);
    for (const auto& c : listeners)
        if (c && c->IsActiveAndEnabled()) Guarded(event, [&] { call(*c); });
}

void UICamera::OnCreated() {
    if (GetComponent<Camera>()) return;
    const auto camera = AddComponent<Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = 1;   // the root makes the screen 2 units high
    camera->nearPlane = -10;
    camera->farPlane = 10;
    camera->clear = eClear::Depth;   // it lies above what other cameras have drawn
    camera->cullingMask = eventMask;
}

Vec3 UICamera::WorldAt(Vec2 units) {
    const UIRoot* root = UIRoot::current.Get();
    return root ? root->transform->ToWorld({units, 0}) : Vec3(units, 0);
}

Vec2 UICamera::UnitsAt(Vec3 world) {
    const UIRoot* root = UIRoot::current.Get();
    return root ? root->transform->ToLocal(world) : world;
}

static Vec2 PointerUnits() {
    const Vec2 screen{Screen::Width(), Screen::Height()};
    const Vec2 size = UIRoot::current ? UIRoot::current->ScreenSize() : screen;
    return (UICamera::buttons.pointer() / screen - 0.5f) * size;
}

// What decides which of two colliders under a finger is the upper one.
struct TouchOrder {
    const Collider2D* collider;
    const Panel* panel;
    int depth;

    explicit TouchOrder(const Collider2D& c)
        : collider(&c), panel(c.object->GetComponentInParent<Panel>().Get()), depth(DepthOf(c)) {}

    static int DepthOf(const Collider2D& c) {
        const auto widget = c.object->GetComponentInParent<Widget>();
        return widget ? widget->Depth() : 0;
    }
    bool IsAbove(const TouchOrder& o) const {
        if (panel != o.panel) return !o.panel || (panel && Panel::IsAbove(*panel, *o.panel));
        if (depth != o.depth) return depth > o.depth;
        return ComesAfter(*collider->transform, *o.collider->transform);
    }
};

// Neither a screen without the focus nor a list's entries beyond its window can be touched.
static bool IsCutOff(const Panel* panel, Vec3 world) {
    for (; panel; panel = panel->ParentPanel()) {
        if (!panel->takesTouches) return true;
        if (panel->clipping == eClipping::Soft && !panel->Window().Contains(panel->transform->ToLocal(world)))
            return true;
    }
    return false;
}

Ref<SceneObject> UICamera::ObjectAt(Vec3 world, uint32_t layerMask) {
    std::optional<TouchOrder> top;
    for (const Collider2D* c : Collider2D::Effective()) {
        if (!(layerMask >> c->object->layer & 1) || !c->Contains(world)) continue;
        const auto rect = c->object->GetComponentInParent<UIRect>();
        if (rect && rect->FinalAlpha() < UNSEEN_ALPHA) continue;
        const TouchOrder order(*c);
        if (IsCutOff(order.panel, world)) continue;
        if (!top || order.IsAbove(*top)) top = order;
    }
    return top ? top->collider->object : Ref<SceneObject>();
}

void UICamera::Update() {
    Move(PointerUnits());
    // A frame's time has passed before its events: a tap within a long frame stays a tap.
    const bool isHeld = touch.down && buttons.isHeld(0);
    if (!touch.down && buttons.isDown(0)) {
        Press();
    } else if (isHeld && !touch.used && !touch.dragging && tooltipDelay > 0) {
        heldFor += Clock::unscaledDt;
        if (heldFor >= tooltipDelay) {
            UseTouch();
            Send(touch.pressed, "OnLongPressed", [](Component& c) { c.OnLongPressed(); });
        }
    }
    if (touch.down && !buttons.isHeld(0)) {
        if (!buttons.isUp(0)) UseTouch();   // the game has taken the touch for itself
        Release();
    }
    if (const float turned = buttons.axis("Scroll"))
        Send(ObjectAt(WorldAt(touch.position), eventMask), "OnScrolled",
             [&](Component& c) { c.OnScrolled(turned); });
}

void UICamera::Press() {
    touch = {.position = touch.position, .down = true};
    touch.pressed = touch.over = ObjectAt(WorldAt(touch.position), eventMask);
    heldFor = 0;
    Send(touch.pressed, "OnPressed", [](Component& c) { c.OnPressed(true); });
}

void UICamera::Move(Vec2 position) {
    touch.delta = position - touch.position;
    touch.position = position;
    if (!touch.down || touch.delta == Vec2(0)) return;
    touch.total += touch.delta;
    if (!touch.dragging && glm::length(touch.total) > dragThreshold) {
        touch.dragging = true;
        Send(touch.pressed, "OnDragStarted", [](Component& c) { c.OnDragStarted(); });
        // The finger had left it before the way was long enough for a drag.
        if (touch.pressed && touch.over != touch.pressed)
            Send(touch.pressed, "OnDraggedOut", [](Component& c) { c.OnDraggedOut(*touch.pressed); });
    }
    const auto under = ObjectAt(WorldAt(position), eventMask);
    if (under != touch.over) {
        if (touch.dragging && touch.pressed) {
            Send(touch.over, "OnDraggedOut", [](Component& c) { c.OnDraggedOut(*touch.pressed); });
            Send(under, "OnDraggedOver", [](Component& c) { c.OnDraggedOver(*touch.pressed); });
        }
        touch.over = under;
    }
    if (touch.dragging) Send(touch.pressed, "OnDragged", [](Component& c) { c.OnDragged(touch.delta); });
}

void UICamera::Release() {
    const UITouch ended = touch;
    touch.down = touch.dragging = false;
    Send(ended.pressed, "OnPressed", [](Component& c) { c.OnPressed(false); });
    // Asked only now: a held button is smaller.
    const auto under = ObjectAt(WorldAt(touch.position), eventMask);
    if (!touch.used && ended.pressed && under == ended.pressed)
        Send(ended.pressed, "OnClicked", [](Component& c) { c.OnClicked(); });
    if (ended.dragging && ended.pressed) {
        Send(under, "OnDropped", [&](Component& c) { c.OnDropped(*ended.pressed); });
        Send(ended.pressed, "OnDragEnded", [](Component& c) { c.OnDragEnded(); });
    }
    touch.total = Vec2(0);   // lists turn their pages by it: only for as long as the touch lasts
}

// The release will never be heard of, and nothing lies where the finger has gone.
void UICamera::OnFocused(bool focused) {
    if (focused || !touch.down) return;
    touch.position = NOWHERE;
    Release();
}
