#pragma once
#include "engine/core/Type.hpp"
#include "engine/scene/SceneObject.hpp"

class KivCmp;
class Template;

// Scene objects, screens and interface components are handed back here instead of being destroyed, and taken out
// again by name, the one that has waited longest first. The pools only refer to them: what the scene destroys is
// passed over.
class KivObjectPooling {
public:
    // Forgets everything without touching it: the next scene destroys it.
    static void StaticCleanup();

    // From the pool of that name, or a new instance; active, in the world at that place.
    static Ref<SceneObject> Spawn(const Ptr<Template>& prefab, std::string_view name, Vec3 position,
                                  const Quat& rotation, const Ref<Transform>& parent = {});
    static bool TrySpawnPooled(std::string_view name, Ref<SceneObject>& object);
    static Ref<SceneObject> Instantiate(const Ptr<Template>& prefab, Vec3 position, const Quat& rotation,
                                        const Ref<Transform>& parent = {});

    // Components: the pool has the name of the template's object. None without a template.
    template <class T> static Ref<T> Spawn(const Ptr<Template>& prefab, Vec3 position = Vec3(0),
                                           const Quat& rotation = {1, 0, 0, 0}) {
        return static_cast<T*>(Spawn(TypeOf<T>(), prefab, position, rotation).Get());
    }
    static Ref<Component> Spawn(const TypeInfo& type, const Ptr<Template>& prefab, Vec3 position,
                                const Quat& rotation);
    template <class T> static Ref<T> Instantiate(const Ptr<Template>& prefab, Vec3 position,
                                                 const Quat& rotation, bool asSpawned) {
        return static_cast<T*>(Instantiate(TypeOf<T>(), prefab, position, rotation, asSpawned).Get());
    }
    static Ref<Component> Instantiate(const TypeInfo& type, const Ptr<Template>& prefab, Vec3 position,
                                      const Quat& rotation, bool asSpawned);
    template <class T> static std::vector<Ref<T>> SpawnFill(const Ptr<Template>& prefab, Vec3 position,
                                                            const Quat& rotation, int count, bool asSpawned) {
        std::vector<Ref<T>> made;
        for (int i = 0; i < count; ++i) made.push_back(Instantiate<T>(prefab, position, rotation, asSpawned));
        return made;
    }

    // Interface components, which are no components of the engine. A pooled one of another class gives none.
    template <class T> static Ref<T> Spawn(std::string_view name, const Ptr<Template>& prefab) {
        return static_cast<T*>(SpawnCmp(TypeOf<T>(), name, prefab).Get());
    }

    static void Despawn(const Ref<SceneObject>& object, std::string_view name);
    static void Despawn(const Ref<SceneObject>& object);
    static void Despawn(const Ref<Component>& component, std::string_view name);
    static void Despawn(const Ref<Component>& component);
    static void Despawn(const Ref<KivCmp>& component, std::string_view name);
    static RoutineHandle DespawnDelay(const Ref<Component>& component, float seconds);
    static void DestroyAll(const std::function<bool(Component&)>& match);   // of the pooled components

    static Ref<KivCmp> SpawnCmp(const TypeInfo& type, std::string_view name, const Ptr<Template>& prefab);
};
