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

    // At once. The loader does it at the end of a frame.
    static void Destroy(Scene& scene);
    static void UnloadAll();

private:
    friend class SceneObject;
    friend class Transform;
    void Remove(SceneObject& root);
    std::vector<SceneObject*> roots;
};
