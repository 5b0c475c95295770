/*
 * Loads small scenes, lets the script on their first object hand prepared objects to the game, and
 * unloads them. LoadWorkSceneCR waits for the scene, and OnSceneLoaded calls HandOver and then
 * unloads at once. Scripts that fill pools only start a routine on the application, which goes on
 * after their scene is gone, so it must own all it uses.
 */
#include "app/WorkScene.hpp"
#include "app/Morvane.hpp"
#include "content/KivRes.hpp"
#include "core/KivLogger.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneLoader.hpp"
#include "engine/scene/Template.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/UIInnerScreen.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivCmp.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(WorkScript, Component)
KV_RECORD(WorkScript_PreloadScreens, WorkScript, Main)
KV_RECORD(PreloadItem, void, prefab, count)
KV_RECORD(WorkScript_FillsPools, WorkScript, Items)
KV_RECORD(WorkScript_PreloadUnits, WorkScript_FillsPools)
KV_RECORD(WorkScript_PreloadFX, WorkScript_FillsPools)
KV_RECORD(WorkScript_PreloadCMP, WorkScript_FillsPools)

void WorkScript_PreloadScreens::HandOver(Morvane&) {
    Main->object->SetActive(true);   // which binds its children
    KivUI::OnUISpawned(Main, TypeOf<ScreenMain>(), {});
    for (const auto& page : object->GetComponentsInChildren<UIInnerScreen>(true)) {
        page->object->SetActive(true);
        // Each page is activated before the main screen gets it.
        Main->OnInnerScreenLoaded(page);
    }
    // Comes last, so the pool receives the screen with its pages, and before the scene that held
    // it is unloaded.
    Main->ReturnToPool();
}

// The items are taken by value and the store is a plain function pointer: the script that supplied
// them is unloaded while this still runs, and a reference to its list would dangle.
static Routine FillPoolsCR(std::vector<PreloadItem> items, void (*storeOne)(const Template&)) {
    for (const PreloadItem& item : items) {
        const auto prefab = Assets::Load<Template>(item.prefab);
        if (!prefab) KivLogger::LogError("There is no template {0}: it is not preloaded", item.prefab);
        // All copies of one item are made in the same frame: a count of 5 means five at once, then
        // a pause. A missing template makes none but still takes its frame.
        for (int i = 0; prefab && i < item.count; ++i) storeOne(*prefab);
        co_yield NextFrame{};
    }
}

void WorkScript_FillsPools::HandOver(Morvane& application) {
    application.StartRoutine(FillPoolsCR(Items, StoreOne()));
}

// The lambda captures nothing, which lets it become a function pointer and keeps it independent of
// the script.
WorkScript_FillsPools::Store WorkScript_FillsPools::StoreOne() const {
    return [](const Template& prefab) {
        const auto copy = prefab.Instantiate();
        // The pool is chosen by the object's name, so the copy must carry the name of the
        // template's root.
        copy->name = prefab.Root().name;
        KivObjectPooling::Despawn(copy);
    };
}

WorkScript_FillsPools::Store WorkScript_PreloadCMP::StoreOne() const {
    return [](const Template& prefab) {
        // The root's name must be that of a registered class derived from KivCmp; neither the
        // lookup nor the cast is checked here.
        const TypeInfo& type = *TypeInfo::Find(prefab.Root().name);
        const Ref<KivCmp> component = static_cast<KivCmp*>(type.MakeObject());
        component->SpawnFrom(prefab);
        KivObjectPooling::Despawn(component, type.name);
    };
}

void Morvane::PreloadCMP() { LoadWorkScene("WorkScene_PreloadCMP"); }
void Morvane::PreloadUnits() { LoadWorkScene("WorkScene_PreloadUnits"); }

void Morvane::OnAssetBundleLoaded(KivBundle& bundle) {
    TutorialManager::UpdateScriptedBattleStep("Asset bundle '" + bundle.name + "' loaded");
    // The tutorial hears of each bundle, but effects are preloaded only when an fx bundle has
    // really loaded.
    if (bundle.type == eAssetBundleType::fx && bundle.IsLoaded()) LoadWorkScene("WorkScene_PreloadFX");
}

// Returns the handle, so a caller can wait until the hub has been handed over.
RoutineHandle Morvane::PreloadUI() { return LoadWorkScene("WorkScene_PreloadScreens"); }

RoutineHandle Morvane::LoadWorkScene(std::string sceneName) {
    return StartRoutine(LoadWorkSceneCR(std::move(sceneName)));
}

// The name is taken by value because the routine outlives the call that started it.
Routine Morvane::LoadWorkSceneCR(std::string sceneName) {
    const auto loading = SceneLoader::Load(std::move(sceneName), true);
    while (!loading->isDone) co_yield NextFrame{};
    // Without a scene the routine just ends. A scene that loads must have a WorkScript on its
    // first root.
    if (loading->scene)
        OnSceneLoaded(*loading->scene, *loading->scene->Roots()[0]->GetComponent<WorkScript>());
}

void Morvane::OnSceneLoaded(Scene& scene, WorkScript& script) {
    script.HandOver(*this);
    SceneLoader::Unload(scene);   // with the script, and whatever it has kept
}
