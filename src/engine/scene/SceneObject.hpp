#pragma once
#include "engine/core/Type.hpp"
#include "engine/scene/Component.hpp"
#include "engine/scene/Transform.hpp"
#include <string>

class Scene;

// Layers decide what cameras show and what touches reach.
enum class eLayer : int { Unknown = -1, Default = 0, UI = 1, GroundPlane = 2, SpellPlane = 3, Edges = 4 };
int LayerNamed(std::string_view name);   // -1 for an unknown name

// A named node of the scene with its components. It owns them and its children.
class SceneObject : public Object {
public:
    // Without a parent it becomes a root of the active scene.
    static Ref<SceneObject> Make(std::string_view name, const Ref<Transform>& parent = {});
    SceneObject() = default;   // for Make alone

    // A copy of it and everything below, called name + "(Clone)": named fields and the links inside the tree,
    // no callbacks and nothing that runs. It keeps its place within the parent, or takes one in the world.
    Ref<SceneObject> Copy(const Ref<Transform>& parent = {}) const;
    Ref<SceneObject> Copy(Vec3 position, const Quat& rotation, const Ref<Transform>& parent = {}) const;

    std::string name;
    std::string tag;   // a free word to find it by
    int layer = 0;
    Ref<Transform> transform;

    bool IsActive() const { return active; }   // own switch
    bool IsActiveInHierarchy() const { return activeInHierarchy; }
    void SetActive(bool value);

    // Look-ups answer none when there is nothing; a base class finds derived components.
    template <class T> Ref<T> GetComponent() const { return static_cast<T*>(Find(TypeOf<T>())); }
    template <class T> Ref<T> GetComponentInChildren(bool includeInactive = false) const {   // itself first
        return static_cast<T*>(FindBelow(TypeOf<T>(), includeInactive));
    }
    template <class T> Ref<T> GetComponentInParent() const {   // itself first
        return static_cast<T*>(FindAbove(TypeOf<T>()));
    }
    template <class T> std::vector<Ref<T>> GetComponentsInChildren(bool includeInactive = false) const {
        std::vector<Ref<T>> found;
        ForEachBelow(includeInactive, [&](Component& c) {
            if (c.Type().IsA(TypeOf<T>())) found.push_back(static_cast<T*>(&c));
        });
        return found;
    }
    template <class T> Ref<T> AddComponent() { return static_cast<T*>(&AddComponent(TypeOf<T>())); }
    Component& AddComponent(const TypeInfo& type);
    Component* Find(const TypeInfo& type) const;
    std::span<Component* const> Components() const { return components; }   // the transform first

    // Depth-first, itself first; the call may change the hierarchy.
    void ForEachBelow(bool includeInactive, const std::function<void(Component&)>& call) const;
    void Broadcast(std::string_view message);   // to every component on it and below, inactive ones included

    // Owned from now on, and destroyed with this object.
    void Attach(Object& object) { attached.push_back(&object); }

    void Destroy();   // at the end of the frame; until then it works as before
    void DestroyNow();
    static void DestroyPending();

    Scene* OwnScene() const;

private:
    friend class Component;
    friend class Scene;
    friend class Transform;
    friend class ObjectCopier;
    friend class Template;
    friend class TemplateReader;
    static SceneObject& MakeInactive(std::string_view name);   // without parent and scene
    SceneObject& CopyInto(const Ref<Transform>& parent) const;
    void RefreshActive() { RefreshActive(std::array{this}); }
    // After their switch or parent changed: creates, enables, disables.
    static void RefreshActive(std::span<SceneObject* const> objects);
    void CollectChanged(bool parentActive, std::vector<Ref<Component>>& changed);
    void Leave();
    void KillTree();
    Component* FindBelow(const TypeInfo& type, bool includeInactive) const;
    Component* FindAbove(const TypeInfo& type) const;

    std::vector<Component*> components;
    std::vector<Object*> attached;
    Scene* scene = nullptr;   // of a root
    bool active = true, activeInHierarchy = false;
};

template <class T> Ref<T> Component::GetComponent() const { return object->GetComponent<T>(); }
template <class T> Ref<T> Component::AddComponent() const { return object->AddComponent<T>(); }
