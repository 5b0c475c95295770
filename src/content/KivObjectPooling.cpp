#include "content/KivObjectPooling.hpp"
#include "content/KivLoc.hpp"
#include "content/KivRes.hpp"
#include "core/ListExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/scene/Template.hpp"
#include "ui/KivCmp.hpp"

template <class T> using Pools = std::map<std::string, std::vector<Ref<T>>, std::less<>>;
static Pools<SceneObject> sceneObjectPools;
static Pools<Component> componentPools;
static Pools<KivCmp> kivCmpPools;

static SceneObject* ObjectOf(const Ref<SceneObject>& o) { return o.Get(); }
static SceneObject* ObjectOf(const Ref<Component>& c) { return c ? c->object.Get() : nullptr; }
static SceneObject* ObjectOf(const Ref<KivCmp>& c) { return c ? c->sceneObject.Get() : nullptr; }

// The one that has waited longest and still exists.
template <class T> static Ref<T> Take(Pools<T>& pools, std::string_view name) {
    const auto pool = pools.find(name);
    while (pool != pools.end() && !pool->second.empty())
        if (Ref<T> oldest = Dequeue(pool->second); ObjectOf(oldest)) return oldest;
    return {};
}

// Screens tell the labels below them; what waits here may lie below none.
static void FollowLanguage(eKivLocLanguage) {
    const auto tell = [](const auto& pools) {
        for (const auto& [name, pool] : pools)
            for (const auto& item : pool)
                if (SceneObject* object = ObjectOf(item)) object->Broadcast("LanguageChanged");
    };
    tell(sceneObjectPools);
    tell(componentPools);
    tell(kivCmpPools);
}

template <class T> static void Store(Pools<T>& pools, const Ref<T>& item, std::string_view name) {
    SceneObject* object = ObjectOf(item);
    if (!object) return;
    static bool followsLanguage = false;
    if (!std::exchange(followsLanguage, true)) KivLoc::OnLocalizationChanged.Add(&FollowLanguage);
    SetActiveTo(Ref(object), false);
    auto& pool = pools[std::string(name)];
    if (!Contains(pool, item)) pool.push_back(item);
}

void KivObjectPooling::StaticCleanup() {
    sceneObjectPools.clear();
    componentPools.clear();
    kivCmpPools.clear();
}

Ref<SceneObject> KivObjectPooling::Instantiate(const Ptr<Template>& prefab, Vec3 position,
                                               const Quat& rotation, const Ref<Transform>& parent) {
    return prefab->Instantiate(position, rotation, parent);
}

Ref<SceneObject> KivObjectPooling::Spawn(const Ptr<Template>& prefab, std::string_view name, Vec3 position,
                                         const Quat& rotation, const Ref<Transform>& parent) {
    Ref<SceneObject> object = Take(sceneObjectPools, name);
    if (object) {
        object->transform->SetParent(parent, false);
        object->transform->SetPosition(position);
        object->transform->SetRotation(rotation);
    } else {
        object = Instantiate(prefab, position, rotation, parent);
    }
    if (object) SetActiveTo(object, true);
    return object;
}

bool KivObjectPooling::TrySpawnPooled(std::string_view name, Ref<SceneObject>& object) {
    object = Take(sceneObjectPools, name);
    if (object) SetActiveTo(object, true);
    return bool(object);
}

Ref<Component> KivObjectPooling::Instantiate(const TypeInfo& type, const Ptr<Template>& prefab, Vec3 position,
                                             const Quat& rotation, bool asSpawned) {
    if (!prefab) return {};
    const auto object = prefab->Instantiate(position, rotation);
    object->name = prefab->Name();   // so that it returns to the same pool
    const Ref<Component> component = object->Find(type);
    if (!asSpawned) Despawn(component);
    return component;
}

Ref<Component> KivObjectPooling::Spawn(const TypeInfo& type, const Ptr<Template>& prefab, Vec3 position,
                                       const Quat& rotation) {
    if (!prefab) return {};
    Ref<Component> component = Take(componentPools, prefab->Name());
    if (component) {
        component->transform->SetPosition(position);
        component->transform->SetRotation(rotation);
    } else {
        component = Instantiate(type, prefab, position, rotation, true);
    }
    if (component) SetActiveTo(component, true);
    return component && component->Type().IsA(type) ? component : Ref<Component>();
}

Ref<KivCmp> KivObjectPooling::SpawnCmp(const TypeInfo& type, std::string_view name,
                                       const Ptr<Template>& prefab) {
    Ref<KivCmp> component = Take(kivCmpPools, name);
    if (component) {
        if (!component->Type().IsA(type)) return {};
    } else {
        component = static_cast<KivCmp*>(type.MakeObject());
        prefab ? component->SpawnFrom(*prefab) : component->SpawnEmpty();
    }
    SetActiveTo(component->sceneObject, true);
    return component;
}

void KivObjectPooling::Despawn(const Ref<SceneObject>& object, std::string_view name) {
    Store(sceneObjectPools, object, name);
}
void KivObjectPooling::Despawn(const Ref<SceneObject>& object) {
    if (object) Despawn(object, object->name);
}
void KivObjectPooling::Despawn(const Ref<Component>& component, std::string_view name) {
    Store(componentPools, component, name);
}
void KivObjectPooling::Despawn(const Ref<Component>& component) {
    if (ObjectOf(component)) Despawn(component, component->object->name);
}
void KivObjectPooling::Despawn(const Ref<KivCmp>& component, std::string_view name) {
    Store(kivCmpPools, component, name);
}

static Routine DespawnDelayCR(Ref<Component> component, float seconds) {
    co_yield Seconds{seconds};
    if (IsActive(component)) KivObjectPooling::Despawn(component);
}

RoutineHandle KivObjectPooling::DespawnDelay(const Ref<Component>& component, float seconds) {
    return RoutineHost::StartCR(DespawnDelayCR(component, seconds));
}

void KivObjectPooling::DestroyAll(const std::function<bool(Component&)>& match) {
    for (auto& [name, pool] : componentPools) {
        for (size_t i = 0; i < pool.size();) {
            if (!ObjectOf(pool[i]) || !match(*pool[i])) {
                ++i;
                continue;
            }
            KivRes::DestroyIt(pool[i]->object);
            pool.erase(pool.begin() + long(i));
        }
    }
}
