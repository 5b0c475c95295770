#pragma once
#include "engine/core/Object.hpp"
#include "engine/core/Routine.hpp"
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

class Camera;
class SceneObject;
class Transform;

// A behaviour or property of a scene object, made by SceneObject::AddComponent or by a template.
//
// OnCreated   once, when it is first on an active object, even when it is itself disabled; parents first
//             Fields named after a child, like TitleLabel_KivLabel, are bound by then: see Binding.hpp.
// OnEnabled   after every OnCreated of the same activation, and whenever it becomes effective again
// OnStarted   once, before its first Update or LateUpdate
// OnDestroyed once, at the end of the frame
class Component : public Object {
public:
    // None once the scene object is destroyed, while a routine of this component may still run.
    Ref<SceneObject> object;
    Ref<Transform> transform;

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const { return effective; }

    // Ends for good when the object is deactivated.
    Routine StartRoutine(Routine routine);
    void StopRoutines();

    void Destroy();   // at the end of the frame; until then it works as before
    void DestroyNow();

    template <class T> Ref<T> GetComponent() const;
    template <class T> Ref<T> AddComponent() const;

    // What the engine calls. Override publicly: it looks at each class once to see which it must call.
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnDisabled() {}
    virtual void OnStarted() {}
    virtual void PhysicsStep() {}   // every 0.02 s of scaled time
    virtual void Update() {}
    virtual void LateUpdate() {}   // after all updates, routines and animations
    virtual void OnWillRender(Camera&) {}
    virtual void OnPaused(bool) {}
    virtual void OnFocused(bool) {}
    virtual void OnDestroyed() {}
    virtual void OnFieldsWritten() {}   // directly, past its own operations: by an animator or the inspector
    virtual void Receive(std::string_view /*message*/) {}   // see SceneObject::Broadcast

    // Input of the interface, sent to every enabled component of the object under the finger.
    virtual void OnPressed(bool /*down*/) {}
    virtual void OnClicked() {}
    virtual void OnLongPressed() {}
    virtual void OnDragStarted() {}
    virtual void OnDragged(Vec2 /*delta*/) {}
    virtual void OnDragEnded() {}
    virtual void OnDraggedOver(SceneObject&) {}
    virtual void OnDraggedOut(SceneObject&) {}
    virtual void OnDropped(SceneObject&) {}
    virtual void OnScrolled(float) {}

    // What a template got wrong beyond the types of its values, such as a sprite that no atlas has.
    virtual void FindFaults(std::vector<std::string>& /*faults*/) const {}

    // Order among the updates of a frame: lower first, then older first.
    virtual int UpdateOrder() const { return 0; }

    enum eEvent : uint32_t {
        HandlesUpdate = 1,
        HandlesLateUpdate = 2,
        HandlesPhysics = 4,
        HandlesWillRender = 8
    };
    template <class T> static constexpr uint32_t EventsHandledBy() {
        uint32_t events = 0;
        // An override that cannot be named from here (private, overloaded) counts as one.
        if constexpr (requires { &T::Update; }) {
            if (!std::is_same_v<decltype(&T::Update), void (Component::*)()>) events |= HandlesUpdate;
        } else {
            events |= HandlesUpdate;
        }
        if constexpr (requires { &T::LateUpdate; }) {
            if (!std::is_same_v<decltype(&T::LateUpdate), void (Component::*)()>) events |= HandlesLateUpdate;
        } else {
            events |= HandlesLateUpdate;
        }
        if constexpr (requires { &T::PhysicsStep; }) {
            if (!std::is_same_v<decltype(&T::PhysicsStep), void (Component::*)()>) events |= HandlesPhysics;
        } else {
            events |= HandlesPhysics;
        }
        if constexpr (requires { &T::OnWillRender; }) {
            if (!std::is_same_v<decltype(&T::OnWillRender), void (Component::*)(Camera&)>)
                events |= HandlesWillRender;
        } else {
            events |= HandlesWillRender;
        }
        return events;
    }

private:
    friend class SceneObject;
    friend class ComponentEvents;
    void Create();             // OnCreated, unless it was called before
    void RefreshEffective();   // calls OnEnabled or OnDisabled when its state changed
    void Leave();              // disabled and destroyed for good
    static void DestroyPending();

    bool enabled = true;   // own switch
    bool created = false, effective = false, started = false;
    bool hasRoutines = false, leaving = false;
};

void LogGuarded(const char* during);   // the exception that is being handled

// Runs code of a component, screen or callback. An error is logged and ends that call alone.
template <class F> void Guarded(const char* during, F&& call) {
    try {
        call();
    } catch (...) {
        LogGuarded(during);
    }
}
