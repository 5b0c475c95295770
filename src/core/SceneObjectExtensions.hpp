#pragma once
#include "engine/scene/SceneObject.hpp"

class Animator;
class Collider2D;
class SpriteRenderer;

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
template <class T> void SetAllActiveTo(const std::vector<Ref<T>>& components, bool value) {
    for (size_t i = 0; i < components.size(); ++i) SetActiveTo(components[i], value);
}
template <class T> Ref<T> GetEnabled(Ref<T> component) { return component->SetEnabled(true), component; }
template <class T> Ref<T> GetDisabled(Ref<T> component) { return component->SetEnabled(false), component; }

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

// The object itself, or that of a component: what the operations below begin at.
struct ObjectOrComponent : Ref<SceneObject> {
    ObjectOrComponent(const Ref<SceneObject>& object) : Ref(object) {}
    template <std::derived_from<Component> T> ObjectOrComponent(const Ref<T>& component)
        : Ref(component ? component->object : nullptr) {}
};

bool HasComponent(ObjectOrComponent source, const TypeInfo& type);
bool HasComponent(ObjectOrComponent source, std::string_view componentName);
Ref<Component> AddComponent(ObjectOrComponent target, const TypeInfo& type);
Ref<Component> GetOrAddComponent(ObjectOrComponent target, const TypeInfo& type);
template <class T> Ref<T> GetComponentInChild(ObjectOrComponent root, std::string_view childPath) {
    const Ref<Transform> child = root->transform->Find(childPath);
    return child ? child->GetComponent<T>() : nullptr;
}
std::vector<Ref<Component>> GetAllComponents(const Ref<SceneObject>& object);   // the transform first
std::vector<Ref<Object>> GetAllComponentsIncludingSelf(const Ref<SceneObject>& object);
std::vector<std::string> GetComponentsNames(const Ref<SceneObject>& object);
Ref<Animator> GetAnimator(ObjectOrComponent source);
Ref<Collider2D> GetCollider(ObjectOrComponent source);
Ref<SpriteRenderer> GetRenderer(ObjectOrComponent source);
std::vector<Ref<SpriteRenderer>> GetRenderers(ObjectOrComponent source);   // of active objects below it, too

// New objects. Whichever becomes a child has its local pose reset.
Ref<SceneObject> CreateGo(std::string_view name, const Ref<Transform>& parent = {});
template <class T>
Ref<T> CreateGoWithMb(std::string_view name, Ref<SceneObject>& createdGo, const Ref<Transform>& parent = {}) {
    createdGo = CreateGo(name, parent);
    return createdGo->AddComponent<T>();
}
template <class T> Ref<T> CreateGoWithMb(std::string_view name, const Ref<Transform>& parent = {}) {
    return CreateGo(name, parent)->AddComponent<T>();
}
Ref<SceneObject> AddRelative(const Ref<SceneObject>& from, std::string_view name,
                             const std::function<void(const Ref<Transform>&)>& setParent);
Ref<SceneObject> AddChild(const Ref<SceneObject>& parent, std::string_view name);
Ref<SceneObject> AddParent(const Ref<SceneObject>& child, std::string_view name);   // a root
Ref<SceneObject> GetOrAddChild(const Ref<SceneObject>& parent, std::string_view name, bool recursive = false);
Ref<SceneObject> GetOrAddParent(const Ref<SceneObject>& child, std::string_view name);
template <class T>
Ref<T> InstantiateNew(const Ref<T>& source, Vec3 position = Vec3(0), Quat rotation = {1, 0, 0, 0}) {
    if constexpr (std::same_as<T, SceneObject>)
        return source->Copy(position, rotation);
    else
        return source->object->Copy(position, rotation)->template GetComponent<T>();
}

// None when there is none. Depth-first: one deep inside an earlier child wins over a later child.
Ref<SceneObject> GetChild(const Ref<SceneObject>& inside, std::string_view wanted, bool recursive = false);
Ref<Transform> GetChild(const Ref<Transform>& inside, std::string_view wanted, bool recursive = false);
Ref<SceneObject> GetFirstChild(const Ref<SceneObject>& parent);
// The nearest of that name.
Ref<SceneObject> GetParent(const Ref<SceneObject>& child, std::string_view wanted);
// Among active ones, itself first.
Ref<SceneObject> GetChildWithTag(const Ref<SceneObject>& object, std::string_view tag);
std::string GetParentName(const Ref<SceneObject>& source);

// Paths are names joined with "/". What is not found throws std::runtime_error, unless that is switched off.
Ref<SceneObject> GetChildAtPath(const Ref<SceneObject>& inside, std::string_view childPath,
                                bool throwIfNotFound = true);
Ref<SceneObject> GetParentAtPath(const Ref<SceneObject>& from, std::string_view parentPath,
                                 bool throwIfNotFound = true);
Ref<SceneObject> GetOrAddChildAtPath(const Ref<SceneObject>& inside, std::string_view childPath);
Ref<SceneObject> GetOrAddParentAtPath(const Ref<SceneObject>& from, std::string_view parentPath);

using RelativeStep = std::function<Ref<SceneObject>(std::string_view segment, const Ref<SceneObject>& from)>;
using RelativeOperation = std::function<Ref<SceneObject>(
    std::string_view segment, const Ref<SceneObject>& previous, const Ref<SceneObject>& found)>;
Ref<SceneObject> GetRelativeAtPath(const Ref<SceneObject>& from, std::string_view relative,
                                   std::string_view path, bool throwIfNotFound, const RelativeStep& get);
Ref<SceneObject> GetOrAddRelativeAtPath(const Ref<SceneObject>& from, std::string_view path,
                                        const RelativeStep& get, const RelativeStep& add);
// A walk that ends where it began answers none.
Ref<SceneObject> OperateOnRelativeAtPath(const Ref<SceneObject>& inside, std::string_view path,
                                         const RelativeOperation& operate, const RelativeStep& get);

// Always with inactive ones.
std::vector<Ref<SceneObject>> GetChildren(const Ref<SceneObject>& parent, bool = true);
std::vector<Ref<SceneObject>> GetParents(const Ref<SceneObject>& object);   // the nearest first
inline std::vector<Ref<SceneObject>> EnumerateParentObjects(const Ref<SceneObject>& object) {
    return GetParents(object);
}
std::string GetLongName(const Ref<SceneObject>& object);   // Root.Panel.Button
inline std::string GetParentsString(ObjectOrComponent source) { return GetLongName(source); }

// At the end of the frame, but a scene object leaves its parent at once. Nothing happens to none.
void Destroy(const Ref<Object>& object);
void DestroyAllChildren(ObjectOrComponent parent);   // they stay listed until the end of the frame
void DestroyAllChildrenImmediate(ObjectOrComponent parent);
// Destroy for the active objects below it, and for its components but the transform; the last one first.
void ClearChildren(const Ref<SceneObject>& object,
                   const std::function<bool(const Ref<SceneObject>&)>& predicate = nullptr);
void ClearComponents(const Ref<SceneObject>& object,
                     const std::function<bool(const Ref<Component>&)>& predicate = nullptr);
template <class T>
void ClearComponents(const Ref<Component>& root) {   // below it too, inactive ones included
    for (const Ref<T>& component : root->object->GetComponentsInChildren<T>(true)) component->Destroy();
}
