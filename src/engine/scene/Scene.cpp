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

static SceneObject* FindActive(SceneObject& object, std::string_view name) {
    if (!object.IsActive()) return nullptr;
    if (object.name == name) return &object;
    for (const Transform* child : object.transform->Children())
        if (SceneObject* found = FindActive(*child->object, name)) return found;
    return nullptr;
}

Ref<SceneObject> Scene::FindObject(std::string_view name) {
    for (const auto& scene : scenes)
        for (SceneObject* root : scene->roots)
            if (SceneObject* found = FindActive(*root, name)) return found;
    return nullptr;
}

void Scene::KeepAlive(SceneObject& root) {
    const auto kept = std::find_if(scenes.begin(), scenes.end(), [](auto& s) { return s->isKept; });
    Scene& scene = kept == scenes.end() ? Add("Kept") : **kept;
    scene.isKept = true;
    scene.MoveHere(root);
}

void Scene::Destroy(Scene& scene) {
    const auto place = std::find_if(scenes.begin(), scenes.end(), [&](auto& s) { return s.get() == &scene; });
    if (place == scenes.end()) return;
    if (activeScene == &scene) activeScene = nullptr;
    const auto ending = std::move(*place);   // off the list first: its objects' last words may look there
    scenes.erase(place);
}

void Scene::DestroyAll() {
    SceneObject::DestroyPending();
    for (size_t i = 0; i < scenes.size();) {   // last words may make new objects, and those a new scene
        if (scenes[i]->isKept)
            ++i;
        else
            Destroy(*scenes[i]);
    }
}

void Scene::UnloadAll() {
    for (const auto& scene : scenes) scene->isKept = false;
    DestroyAll();
    Object::FreeKilled();
}
