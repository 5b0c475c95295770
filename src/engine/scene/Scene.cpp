#include "engine/scene/Scene.hpp"

static std::vector<std::unique_ptr<Scene>> scenes;
static Scene* activeScene = nullptr;

Scene::~Scene() {
    while (!roots.empty()) roots.back()->DestroyNow();
}

Scene& Scene::Active() {
    if (!activeScene) activeScene = &Add("Main");
    return *activeScene;
}

void Scene::SetActive(Scene& scene) { activeScene = &scene; }

Scene& Scene::Add(std::string name) { return *scenes.emplace_back(std::make_unique<Scene>(std::move(name))); }

std::span<const std::unique_ptr<Scene>> Scene::All() { return scenes; }

void Scene::UnloadAll() {
    SceneObject::DestroyPending();
    activeScene = nullptr;
    for (auto& scene : std::exchange(scenes, {})) scene.reset();
    Object::FreeKilled();
}

void Scene::MoveHere(SceneObject& root) {
    if (root.scene) root.scene->Remove(root);
    root.scene = this;
    roots.push_back(&root);
}

void Scene::Remove(SceneObject& root) {
    std::erase(roots, &root);
    root.scene = nullptr;
}
