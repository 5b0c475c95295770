/*
 * Keeps the three-dimensional arena behind the Home page and aims the main camera at it.
 * CreateManagementArena must come first, since it fills managementRefs and managementCamFocus, on
 * which showing and focusing rely. Showing matches the arena to the player's tier, hands the
 * camera over and ends in FrameManagementArena, the resting view that FocusOn replaces for a
 * while.
 */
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
#include "screens/rewards/SceneProp.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

constexpr float GLIDE_SECONDS = 0.5f, HURRY_SECONDS = 0.14f, PROP_FADE_SECONDS = 0.3f;

template <class T> static Ref<T> Make(const char* path, const Ref<Transform>& parent = {}) {
    return Assets::Load<Template>(path)->Instantiate(parent)->GetComponent<T>();
}

void ScreenMain::CreateManagementArena() {
    managementRefs = Make<ManagementArenaRefs>("Arenas/ManagementArena");
    managementCamFocus = managementRefs->focus;
    managementCamFocus->cam = Morvane::instance->mainCamera;
    managementCamSettings = KivCamSettings::Get(*managementRefs->camera);
    RecreateManagementArena();
}

// After a battle the player may have come to another arena.
void ScreenMain::RecreateManagementArena() {
    Ref<Arena>& arena = managementRefs->arena;
    const auto def = DefManager::arenaDefs->GetArenaForTierNumber(PlayerManager::ArenaTier());
    // Without a definition, or with the one already shown, the present arena stays.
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
    const bool wasHidden = SetActiveTo(managementRefs, true);
    arena->arenaDef->ApplyRenderSettings(arena->light.Get());
    Transform& eye = *Morvane::instance->mainCamera->transform;
    // Read before the change of camera, which may move the eye. An arena that was already up gets
    // this place back.
    const Vec3 before = eye.Position();
    Morvane::MakeManagementCameraMainCamera();
    if (!wasHidden) eye.SetPosition(before);   // it glides back from where it was
    FrameManagementArena();
}

// The camera comes to rest where a unit of the interface is a hundredth of the world's.
void ScreenMain::FrameManagementArena() {
    if (!managementRefs) return;
    // At 100 interface units to one of the world's, a screen of 1280 by 720 sees 12.8 by 7.2. The
    // bounds take half of that, 6.4 by 3.6.
    const Vec2 seen = KivUI::cachedSize / SCREEN_UNITS_PER_WORLD_UNIT;
    totalDisplayBounds = {Vec3(0), Vec3(seen / 2.0f, 0)};
    managementCamFocus->focusTime = GLIDE_SECONDS;
    managementCamFocus->CenterOnBounds(totalDisplayBounds);
}

void ScreenMain::FocusOn(Vec2 center, Vec2 size, std::function<void()> onArrived) {
    // Showing frames the whole arena with the slow glide, so it has to come before the hurried
    // time and the new bounds are set.
    if (!IsActive(managementRefs)) ShowManagementArenaAndUnits(true);
    const KivUISettings& standard = *KivUI::CurrentSettings();
    // Keeps the scale the same on other screens: for a size of 8 by 4, a screen a quarter wider
    // than the standard sees 10 by 4.
    const Vec2 seen = size * KivUI::cachedSize / Vec2(standard.Width, standard.Height);
    managementCamFocus->Enable(true);
    managementCamFocus->focusTime = HURRY_SECONDS;
    managementCamFocus->CenterOnBounds({Vec3(center, 0), Vec3(seen / 2.0f, 0)}, std::move(onArrived));
}

void ScreenMain::CreateDisplayUnits() {
    currentDisplayUnits.clear();
    for (int index = 0; index < PlayerManager::DECK_SLOTS; ++index) {
        const auto& prop = currentDisplayUnits.emplace_back(SceneProp::Spawn("FighterProp"));
        prop->index = index;
        prop->AddSelectionLight();
        SetActiveTo(prop, false);
    }
}

void ScreenMain::SetScenePropsStatus(bool active) {
    for (const auto& prop : currentDisplayUnits) prop->Show(active, PROP_FADE_SECONDS);
}
