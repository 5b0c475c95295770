#pragma once
#include "engine/scene/SceneObject.hpp"

// Operations on scene objects and on the objects of components. A destroyed one counts as none; where an
// operation needs one, none is an error of the call.

// The object's own switch, changed only when it differs; answers whether it changed.
bool SetActiveTo(const Ref<SceneObject>& object, bool value);
bool SetActiveTo(const Ref<Component>& component, bool value);
void Show(const Ref<SceneObject>& object);
void Show(const Ref<Component>& component);
void Hide(const Ref<SceneObject>& object);
void Hide(const Ref<Component>& component);
bool IsActive(const Ref<Component>& component);   // false for none
void SetChildrenActive(const Ref<Transform>& parent, bool value);

void SetEnabledTo(const Ref<Component>& component, bool value);   // nothing happens to none
template <class T> void SetAllEnabledTo(const std::vector<Ref<T>>& components, bool value) {
    for (size_t i = 0; i < components.size(); ++i) SetEnabledTo(components[i], value);
}

void SetLayerRecursive(const Ref<SceneObject>& object, int layer);   // inactive ones included
void SetLayerRecursive(const Ref<SceneObject>& object, std::string_view layerName);

template <class T> bool HasComponent(const Ref<SceneObject>& object) {
    return bool(object->GetComponent<T>());
}
template <class T> bool HasComponent(const Ref<Component>& other) { return HasComponent<T>(other->object); }

template <class T> Ref<T> GetComponentSafe(const Ref<SceneObject>& object) {   // none for none
    return object ? object->GetComponent<T>() : nullptr;
}

template <class T> Ref<T> GetOrAddComponent(const Ref<SceneObject>& object) {
    if (Ref<T> found = object->GetComponent<T>()) return found;
    return object->AddComponent<T>();
}
template <class T> Ref<T> GetOrAddComponent(const Ref<Component>& other) {
    return GetOrAddComponent<T>(other->object);
}
template <class T> Ref<T> AddComponent(const Ref<Component>& other) {
    return other->object->AddComponent<T>();
}
