#pragma once
#include "engine/device/Input.hpp"
#include "engine/scene/Component.hpp"

// The one touch, or the mouse. Positions in units of the interface from the middle of the screen.
struct UITouch {
    Vec2 position{0}, delta{0}, total{0};   // total: since the press
    Ref<SceneObject> pressed;               // what the finger went down on
    Ref<SceneObject> over;                  // what lies under it now
    bool down = false, dragging = false;
    bool used = false;   // for something else than a click
};

// Where the interface hears of presses. A game may put its own input in between.
struct UIButtons {
    bool (*isDown)(int button) = &Input::IsButtonDown;
    bool (*isUp)(int button) = &Input::IsButtonUp;
    bool (*isHeld)(int button) = &Input::IsButtonHeld;
    Vec2 (*pointer)() = &Input::Pointer;
    float (*axis)(std::string_view name) = &Input::Axis;
};

// Turns touches into events for the 2D colliders on its layers. It stands on the object of the interface's camera.
// A release on what was pressed is a click, wherever the finger has been, unless the touch was used for something else.
class UICamera : public Component {
public:
    static inline Ref<UICamera> current;
    static inline UIButtons buttons;

    uint32_t eventMask = 1 << 1;   // layers
    float dragThreshold = 15;      // units
    float tooltipDelay = 0.35f;    // seconds until a long press; 0: never

    static const UITouch& Touch() { return touch; }
    static bool IsTouching() { return touch.down; }
    static void UseTouch() { touch.used = true; }   // by a list that moves, a thing that is dragged
    static Vec3 WorldAt(Vec2 units);                // on the plane of the interface
    static Vec2 UnitsAt(Vec3 world);

    // The object that a touch there reaches: the topmost enabled collider, passing over those that cannot be seen.
    static Ref<SceneObject> ObjectAt(Vec3 world, uint32_t layerMask);

    void OnCreated() override;   // gives the object a camera that sees the interface, unless it has one
    void OnEnabled() override { current = this; }
    void Update() override;
    void OnFocused(bool focused) override;
    int UpdateOrder() const override { return -50; }

private:
    void Press();
    void Move(Vec2 position);
    void Release();

    static inline UITouch touch;
    float heldFor = 0;
};
