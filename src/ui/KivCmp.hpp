#pragma once
#include "content/KivObjectPooling.hpp"
#include "engine/core/Log.hpp"
#include "engine/scene/SceneObject.hpp"

class Template;
class Widget;
enum class eKivLocLanguage : int;

// Base of the reusable parts of screens, whose names begin with Cmp. Not a component of the engine: it owns one scene
// object made from the template of its name, binds the children once, and goes back to the pool of its name.
//
//     Ref<CmpLink> CmpLink::Spawn(const Ref<Transform>& parent, std::string address) {
//         const auto link = ObjFromPrefab<CmpLink>(parent);    // bound; the first time also wired, see OnFirstSpawn
//         link->Address_KivLabel->SetText(address);
//         return link;
//     }
class KivCmp : public Object {
public:
    Ref<SceneObject> sceneObject;
    Ref<Transform> transform;

    virtual void Destroy();   // back to the pool; overrides call it after their own clean-up
    virtual void Show();
    virtual void Hide();
    virtual void LocalizationChanged(eKivLocLanguage newLanguage);
    virtual void SetDepthOffset(int offset);   // of all its widgets, from the depths in the template

    // For the pool.
    void SpawnEmpty();
    void SpawnFrom(const Template& prefab);

    template <class T> static Ref<T> ObjFromPrefab(const Ref<Transform>& parent) {
        return static_cast<T*>(ObjFromPrefab(TypeOf<T>(), parent).Get());
    }
    static Ptr<Template> GetPrefabOfName(std::string_view name);

    template <class T> static void CleanupKivCmpList(std::vector<Ref<T>>& list) {
        for (size_t i = 0; i < list.size(); ++i)
            if (list[i]) list[i]->Destroy();
        list.clear();
    }

protected:
    // Wires buttons and spawns parts: once per instance, after its children are bound.
    virtual void OnFirstSpawn() {}

private:
    static Ref<KivCmp> ObjFromPrefab(const TypeInfo& type, const Ref<Transform>& parent);
    bool instafound = false;
    std::vector<std::pair<Ref<Widget>, int>> _initialDepths;
};
