#pragma once
#include "engine/scene/SceneObject.hpp"

// A set of root objects that are loaded and unloaded together: see SceneLoader.
class Scene {
public:
    explicit Scene(std::string name) : name(std::move(name)) {}
    ~Scene();

    const std::string name;
    std::span<SceneObject* const> Roots() const { return roots; }
    void MoveHere(SceneObject& root);
    void Adopt(std::span<SceneObject* const> made);   // new objects; they appear all at once

    static Scene& Active();   // new roots go here; there is always one
    static void SetActive(Scene& scene);
    static Scene& Add(std::string name);
    static Scene* Find(std::string_view name);
    static std::span<const std::unique_ptr<Scene>> All();
    static Ref<SceneObject> FindObject(std::string_view name);   // an active one, in any scene

    static void KeepAlive(SceneObject& root);   // it stays until the program ends, whatever is loaded
    bool IsKept() const { return isKept; }

    // At once. The loader does it at the end of a frame.
    static void Destroy(Scene& scene);
    static void DestroyAll();   // but what is kept alive
    static void UnloadAll();    // really everything: for the end of the program and for tests

private:
    friend class SceneObject;
    friend class Transform;
    void Remove(SceneObject& root);
    std::vector<SceneObject*> roots;
    bool isKept = false;
};
