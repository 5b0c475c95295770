#include "ui/KivUICoordinates.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/ui/UICamera.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"

static Vec3 WorldAt(Vec2 pixel) { return KivUI::camera->ScreenToWorld({pixel, 0}); }

Vec2 KivUICoordinates::MousePosWorld() {
    const Vec2 screen{Screen::Width(), Screen::Height()};
    return WorldAt(glm::clamp(Input::Pointer(), Vec2(0), screen));
}
Vec2 KivUICoordinates::MousePosLocal() { return KivUI::uiCameraT->ToLocal({MousePosWorld(), 0}); }

Vec3 KivUICoordinates::WorldToUI(Vec3 battlePoint) {
    const Vec3 pixel = KivUI::cameraWorld->WorldToScreen(battlePoint);
    return {Vec2(WorldAt(pixel)), 0};
}
Vec3 KivUICoordinates::UIToWorld(Vec3 uiPoint) {
    return KivUI::cameraWorld->ScreenToWorld(KivUI::camera->WorldToScreen(uiPoint));
}

float KivUICoordinates::MinX() { return WorldAt(Vec2(0)).x; }
float KivUICoordinates::MinY() { return WorldAt(Vec2(0)).y; }
float KivUICoordinates::Height() { return 2 * KivUI::camera->orthographicSize; }
float KivUICoordinates::Width() { return Height() * Screen::Aspect(); }
Bounds KivUICoordinates::FinalCamBounds() { return {Vec3(0), {KivUI::FinalSize() / 2.0f, 0}}; }

static Ref<SceneObject> HitAt(Vec2 pixel) { return UICamera::ObjectAt(WorldAt(pixel), KivUI::mask); }

bool KivUICoordinates::DidClickUiElement() { return bool(HitAt(Input::Pointer())); }
bool KivUICoordinates::RaycastHit(const Ref<SceneObject>& object, Vec2 pixel) {
    return object && HitAt(pixel) == object;
}
Ref<KivButton> KivUICoordinates::RaycastButton(Vec2 pixel) {
    const auto hit = HitAt(pixel);
    return hit ? hit->GetComponent<KivButton>() : Ref<KivButton>();
}
