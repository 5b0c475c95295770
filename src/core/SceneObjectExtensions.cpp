#include "core/SceneObjectExtensions.hpp"

bool SetActiveTo(const Ref<SceneObject>& object, bool value) {
    if (object->IsActive() == value) return false;
    object->SetActive(value);
    return true;
}

bool SetActiveTo(const Ref<Component>& component, bool value) {
    return SetActiveTo(component->object, value);
}
void Show(const Ref<SceneObject>& object) { SetActiveTo(object, true); }
void Show(const Ref<Component>& component) { SetActiveTo(component, true); }
void Hide(const Ref<SceneObject>& object) { SetActiveTo(object, false); }
void Hide(const Ref<Component>& component) { SetActiveTo(component, false); }

bool IsActive(const Ref<Component>& component) { return component && component->object->IsActive(); }

void SetChildrenActive(const Ref<Transform>& parent, bool value) {
    for (int i = 0, count = parent->ChildCount(); i < count; ++i)
        if (const auto child = parent->Child(i)) SetActiveTo(child, value);
}

void SetEnabledTo(const Ref<Component>& component, bool value) {
    if (component) component->SetEnabled(value);
}

void SetLayerRecursive(const Ref<SceneObject>& object, int layer) {
    object->layer = layer;
    for (Transform* child : object->transform->Children()) SetLayerRecursive(child->object, layer);
}

void SetLayerRecursive(const Ref<SceneObject>& object, std::string_view layerName) {
    SetLayerRecursive(object, LayerNamed(layerName));
}
