/*
 * Converts points and sizes between screen pixels, the world of the interface camera, the battle
 * world and interface units, and tests what lies under a pixel or whether rectangles overlap. It
 * keeps no state of its own but reads the cameras, root and settings held by KivUI. Pixels become
 * interface points through WorldAt, which needs a camera from CameraUI.
 */
#include "ui/KivUICoordinates.hpp"
#include "core/CameraExtensions.hpp"
#include "core/KivUtils.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/UIRect.hpp"
#include "engine/ui/UIRoot.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

static Vec3 WorldAt(Vec2 pixel) { return KivUICoordinates::CameraUI()->ScreenToWorld({pixel, 0}); }

// The camera made by KivUI::Init goes first. The result is empty when there is neither that one
// nor a current UICamera.
Ref<Camera> KivUICoordinates::CameraUI() {
    if (KivUI::camera || !UICamera::current) return KivUI::camera;
    return UICamera::current->GetComponent<Camera>();   // a scene that brings its own
}

// Zero stands for no root, so check before dividing by it.
Vec2 KivUICoordinates::RootScale() {
    const Ref<UIRoot>& root = KivUI::uiRoot ? KivUI::uiRoot : UIRoot::current;
    return root ? Vec2(root->transform->LocalScale()) : Vec2(0);
}

Vec2 KivUICoordinates::MousePosWorld() {
    const Vec2 screen{Screen::Width(), Screen::Height()};
    // A pointer outside the window counts as lying on its nearest edge.
    return WorldAt(glm::clamp(UICamera::buttons.pointer(), Vec2(0), screen));
}
Vec2 KivUICoordinates::MousePosLocal() { return KivUI::uiCameraT->ToLocal({MousePosWorld(), 0}); }

// Goes through the pixel that the battle camera shows the point at. The depth is dropped, so
// UIToWorld doesn't lead back to the same point.
Vec3 KivUICoordinates::WorldToUI(Vec3 battlePoint) {
    const Vec3 pixel = KivUI::cameraWorld->WorldToScreen(battlePoint);
    return {Vec2(WorldAt(pixel)), 0};
}
Vec3 KivUICoordinates::UIToWorld(Vec3 uiPoint) {
    return KivUI::cameraWorld->ScreenToWorld(KivUI::camera->WorldToScreen(uiPoint));
}

float KivUICoordinates::MinX() { return WorldAt(Vec2(0)).x; }
float KivUICoordinates::MinY() { return WorldAt(Vec2(0)).y; }
float KivUICoordinates::Height() { return 2 * CameraUI()->orthographicSize; }
float KivUICoordinates::Width() { return Height() * Screen::Aspect(); }

Bounds KivUICoordinates::CamBounds() { return CameraUI() ? GetWorldBounds(CameraUI()) : Bounds(); }

// Centred on zero wherever the camera stands, in interface units: a FinalSize of 1778 x 1000 gives
// extents of 889 x 500.
Bounds KivUICoordinates::FinalCamBounds() {
    return KivUI::camera ? Bounds{Vec3(0), {KivUI::FinalSize() / 2.0f, 0}} : Bounds();
}

// Takes -1 to 1 on each axis, from the left or bottom edge to the right or top one. With MinX -2
// and a width of 4, x = 0.5 gives -2 + 4 * 1.5 / 2 = 1. Values beyond that range land off the
// screen.
Vec2 KivUICoordinates::WorldPoint(float x, float y) {
    return {MinX() + Width() * (x + 1) / 2, MinY() + Height() * (y + 1) / 2};
}

// The same range as WorldPoint, but in interface units from the centre: (1, -1) is the bottom
// right corner.
Vec2 KivUICoordinates::LocalPoint(float x, float y) { return Vec2(FinalCamBounds().extents) * Vec2(x, y); }

// The world length of one unit of the settings' Width and Height, for each axis by itself.
Vec2 KivUICoordinates::GetPixelSize() {
    const KivUISettings& settings = *KivUI::CurrentSettings();
    return Vec2(CamBounds().Size()) / Vec2(settings.Width, settings.Height);
}

Vec2 KivUICoordinates::ToWorldCoords(Vec2 point) {
    const Vec2 screen{Screen::Width(), Screen::Height()};
    return point * glm::ceil(screen / (float(KivUI::CurrentSettings()->Height) / screen.y));
}

static Ref<SceneObject> HitAt(Vec2 pixel) { return UICamera::ObjectAt(WorldAt(pixel), KivUI::mask); }

bool KivUICoordinates::DidClickUiElement() { return bool(HitAt(UICamera::buttons.pointer())); }
// The hit must be this very object; a child lying over it doesn't count.
bool KivUICoordinates::RaycastHit(const Ref<SceneObject>& object, Vec2 pixel) {
    return object && HitAt(pixel) == object;
}
Ref<KivButton> KivUICoordinates::RaycastButton(Vec2 pixel) {
    const auto hit = HitAt(pixel);
    return hit ? hit->GetComponent<KivButton>() : Ref<KivButton>();
}

constexpr size_t BOTTOM_LEFT = 0, TOP_LEFT = 1, TOP_RIGHT = 2;   // among the corners of a rectangle

// Compares x only, both edges included; the height of the point plays no part.
bool KivUICoordinates::IsPointInside(const Ref<UIRect>& rect, Vec2 point) {
    const auto corners = rect->WorldCorners();
    return point.x >= corners[TOP_LEFT].x && point.x <= corners[TOP_RIGHT].x;
}

// Ranges that merely touch count as overlapping.
bool KivUICoordinates::TestOverlap_Y(const Ref<UIRect>& rect, float minY, float maxY) {
    const auto corners = rect->WorldCorners();
    return maxY >= corners[BOTTOM_LEFT].y && minY <= corners[TOP_LEFT].y;
}

// True as soon as the two touch; the inner one needn't lie within the outer. With x from 0 to 10
// and from 8 to 15, 0 <= 15 and 10 >= 8 hold, so they overlap on that axis. The inner one may be
// rotated, as all its corners are measured, but the outer one is read from two opposite corners
// and must be upright.
bool KivUICoordinates::TestOverlap_AABB(const Ref<UIRect>& outer, const Ref<UIRect>& inner) {
    Vec3 min, max;
    GetMinMax_XY(inner->WorldCorners(), min, max);
    const auto corners = outer->WorldCorners();
    const Vec3 low = corners[BOTTOM_LEFT], high = corners[TOP_RIGHT];
    return low.x <= max.x && high.x >= min.x && low.y <= max.y && high.y >= min.y;
}

void KivUICoordinates::GetMinMax_XY(std::span<const Vec3> points, Vec3& min, Vec3& max) {
    KivUtils::GetMinMax_XY(points, min, max);
}
