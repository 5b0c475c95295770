/*
 * Holds the list of scenes and moves root objects between them. A root stands in the list of its
 * scene and points back to it, and both sides are changed together. Destroying a scene destroys
 * its roots, which may run code that comes back here.
 */
#include "engine/scene/Scene.hpp"

static std::vector<std::unique_ptr<Scene>> scenes;
static Scene* activeScene = nullptr;

Scene::~Scene() {
    while (!roots.empty()) roots.back()->DestroyNow();
}

void Scene::MoveHere(SceneObject& root) {
    if (root.transform->parent) root.transform->SetParent({});
    if (root.scene) root.scene->Remove(root);
    root.scene = this;
    roots.push_back(&root);
}

void Scene::Adopt(std::span<SceneObject* const> made) {
    for (SceneObject* root : made) MoveHere(*root);
    // All roots are in the scene before the first one wakes, so they can find each other.
    SceneObject::RefreshActive(made);
}

void Scene::Remove(SceneObject& root) {
    std::erase(roots, &root);
    root.scene = nullptr;
}

Scene& Scene::Active() {
    if (!activeScene) activeScene = &Add("Main");
    return *activeScene;
}

void Scene::SetActive(Scene& scene) { activeScene = &scene; }

Scene& Scene::Add(std::string name) { return *scenes.emplace_back(std::make_unique<Scene>(std::move(name))); }

Scene* Scene::Find(std::string_view name) {
    for (const auto& scene : scenes)
        if (scene->name == name) return scene.get();
    return nullptr;
}

std::span<const std::unique_ptr<Scene>> Scene::All() { return scenes; }

void Scene::Destroy(Scene& scene) {
    const auto place = std::find_if(scenes.begin(), scenes.end(), [&](auto& s) { return s.get() == &scene; });
    if (place == scenes.end()) return;
    // The next call of Active then adds a new "Main", even if other scenes are left.
    if (activeScene == &scene) activeScene = nullptr;
    const auto ending = std::move(*place);   // off the list first: its objects' last words may look there
    scenes.erase(place);
}

void Scene::UnloadAll() {
    // Objects already waiting for their end go first, while their scenes still exist.
    SceneObject::DestroyPending();
    while (!scenes.empty())
        Destroy(*scenes.front());   // last words may make new objects, and those a new scene
    Object::FreeKilled();
}
