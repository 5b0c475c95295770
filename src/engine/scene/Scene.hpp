#pragma once
#include "engine/scene/SceneObject.hpp"

// A set of root objects that are loaded and unloaded together.
class Scene {
public:
    explicit Scene(std::string name) : name(std::move(name)) {}
    ~Scene();

    std::string name;
    std::span<SceneObject* const> Roots() const { return roots; }

    static Scene& Active();   // new roots go here; there is always one
    static void SetActive(Scene& scene);
    static Scene& Add(std::string name);
    static std::span<const std::unique_ptr<Scene>> All();
    static void UnloadAll();   // everything at once; for the end of the program and for tests

    void MoveHere(SceneObject& root);

private:
    friend class SceneObject;
    friend class Transform;
    void Remove(SceneObject& root);
    std::vector<SceneObject*> roots;
};
