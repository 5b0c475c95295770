#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "battle/Arena.hpp"
#include "battle/CamBoundsFocus.hpp"
#include "battle/KivCamSettings.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Assets.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Light.hpp"
#include "engine/draw/SpriteRenderer.hpp"
#include "engine/scene/Template.hpp"
#include "hub/ScreenMain.hpp"
#include "ui/KivUI.hpp"

template <class T> static Ref<T> Make(const char* path, const Ref<Transform>& parent = {}) {
    return Assets::Load<Template>(path)->Instantiate(parent)->GetComponent<T>();
}

// After a battle the player may have come to another arena.
void ScreenMain::RecreateManagementArena() {
    if (!managementRefs) {
        managementRefs = Make<ManagementArenaRefs>("Arenas/ManagementArena");
        managementRefs->focus->cam = Morvane::instance->mainCamera;
    }
    Ref<Arena>& arena = managementRefs->arena;
    const auto def = DefManager::arenaDefs->GetArenaForTierNumber(PlayerManager::ArenaTier());
    if (!def || (arena && arena->arenaDef == def)) return;
    if (arena) arena->Cleanup();
    arena = Make<Arena>("Arenas/Arena", managementRefs->container);
    arena->SetContent(def);
    for (const Transform* look : arena->transform->Children()) {
        if (const auto battlefield = look->Find("FG")) SetActiveTo(battlefield, false);
        if (const auto country = look->Find("Home")) SetActiveTo(country, true);
    }
}

void ScreenMain::ShowManagementArenaAndUnits(bool show) {
    if (!show) return (void)SetActiveTo(managementRefs, false);
    RecreateManagementArena();
    const Ref<Arena>& arena = managementRefs->arena;
    if (!arena) return;
    SetActiveTo(managementRefs, true);
    arena->arenaDef->ApplyRenderSettings(arena->light.Get());
    KivCamSettings::Get(*managementRefs->camera).Apply(*Morvane::instance->mainCamera);
    FrameManagementArena();
}

// The camera comes to rest where a unit of the interface is a hundredth of the world's.
void ScreenMain::FrameManagementArena() {
    if (!managementRefs) return;
    const Vec2 seen = KivUI::cachedSize / SCREEN_UNITS_PER_WORLD_UNIT;
    managementRefs->focus->CenterOnBounds({Vec3(0), Vec3(seen / 2.0f, 0)});
}
