#include "app/WorkScene.hpp"
#include "app/Morvane.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/UIInnerScreen.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(WorkScript, Component)
KV_RECORD(WorkScript_PreloadScreens, WorkScript, Main)

void WorkScript_PreloadScreens::HandOver(Morvane& application) {
    Main->object->SetActive(true);   // which binds its children
    KivUI::OnUISpawned(Main, TypeOf<ScreenMain>(), {});
    for (const auto& page : object->GetComponentsInChildren<UIInnerScreen>(true)) {
        page->object->SetActive(true);
        Main->OnInnerScreenLoaded(page);
    }
    Main->ReturnToPool();
    application.isMainScreenReady = true;
}

void Morvane::PreloadUI() { StartRoutine(LoadWorkSceneCR("WorkScene_PreloadScreens")); }

Routine Morvane::LoadWorkSceneCR(std::string sceneName) {
    const auto loading = SceneLoader::Load(std::move(sceneName), true);
    while (!loading->isDone) co_yield NextFrame{};
    if (loading->scene)
        OnSceneLoaded(*loading->scene, *loading->scene->Roots()[0]->GetComponent<WorkScript>());
}

void Morvane::OnSceneLoaded(Scene& scene, WorkScript& script) {
    script.HandOver(*this);
    SceneLoader::Unload(scene);   // with the script, and whatever it has kept
}
