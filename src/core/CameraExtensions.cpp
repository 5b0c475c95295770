/*
 * Derives the visible part of the world from the lower left screen corner and the orthographic
 * size, which is half the visible height. The upper edges, the center and the flat bounds are
 * built on these, while the pointer and the pixel scale go through the camera's own conversions.
 */
#include "core/CameraExtensions.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Screen.hpp"

float ToWorldMinX(const Ref<Camera>& camera) { return camera->ScreenToWorld(Vec3(0)).x; }
float ToWorldMinY(const Ref<Camera>& camera) { return camera->ScreenToWorld(Vec3(0)).y; }
// With a size of 5 and an aspect of 1.6 the view is 10 high and 16 wide.
float WorldWidth(const Ref<Camera>& camera) { return 2 * camera->orthographicSize * camera->Aspect(); }
float WorldHeight(const Ref<Camera>& camera) { return 2 * camera->orthographicSize; }
float ToWorldMaxX(const Ref<Camera>& camera) { return ToWorldMinX(camera) + WorldWidth(camera); }
float ToWorldMaxY(const Ref<Camera>& camera) { return ToWorldMinY(camera) + WorldHeight(camera); }
Vec2 TopMiddle(const Ref<Camera>& camera) { return {WorldCenter(camera).x, ToWorldMaxY(camera)}; }

Vec2 WorldCenter(const Ref<Camera>& camera) {
    return {ToWorldMinX(camera) + WorldWidth(camera) / 2, ToWorldMinY(camera) + camera->orthographicSize};
}

Bounds GetWorldBounds(const Ref<Camera>& camera) {
    return {Vec3(WorldCenter(camera), 0), {WorldWidth(camera) / 2, camera->orthographicSize, 0}};
}

Bounds GetCameraBounds(const Ref<Camera>& camera, float) {
    return Bounds::FromMinMax(camera->ScreenToWorld(Vec3(0)),
                              camera->ScreenToWorld({Screen::Width(), Screen::Height(), 0}));
}

Vec3 GetWorldMouse(const Ref<Camera>& camera) { return camera->ScreenToWorld({Input::Pointer(), 0}); }
float GetScreenUnitsPerWorldUnit(const Ref<Camera>& camera) {
    // Taking the difference of two points one unit apart cancels the camera's position.
    return camera->WorldToScreen({1, 0, 0}).x - camera->WorldToScreen(Vec3(0)).x;
}

void SetAspect(const Ref<Camera>& camera) {
    // Below 1 the screen is narrower than 16:9 and gives up height, otherwise width: 4:3 gives
    // 0.75, so the viewport becomes (0, 0.125, 1, 0.75).
    const float share = Screen::Aspect() / (16.0f / 9);
    const Vec2 size = share < 1 ? Vec2(1, share) : Vec2(1 / share, 1);
    camera->viewport = {(1 - size.x) / 2, (1 - size.y) / 2, size.x, size.y};
}
