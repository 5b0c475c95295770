#pragma once
#include "engine/scene/Component.hpp"

// Calls the frame events of all effective components, in update order, older ones first.
class ComponentEvents {
public:
    static void Start();   // those that became effective and were never started
    static void PhysicsStep();
    static void Update();
    static void LateUpdate();
    static void WillRender(Camera& camera);
    static void Pause(bool paused);
    static void Focus(bool focused);

private:
    friend class Component;
    static void Add(Component& component);
    static void Remove(Component& component);
};
