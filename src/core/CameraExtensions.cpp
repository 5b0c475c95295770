#include "core/CameraExtensions.hpp"
#include "engine/draw/Camera.hpp"

float ToWorldMinX(const Ref<Camera>& camera) { return camera->ScreenToWorld(Vec3(0)).x; }
float ToWorldMinY(const Ref<Camera>& camera) { return camera->ScreenToWorld(Vec3(0)).y; }
float WorldWidth(const Ref<Camera>& camera) { return 2 * camera->orthographicSize * camera->Aspect(); }

Vec2 WorldCenter(const Ref<Camera>& camera) {
    return {ToWorldMinX(camera) + WorldWidth(camera) / 2, ToWorldMinY(camera) + camera->orthographicSize};
}

Bounds GetWorldBounds(const Ref<Camera>& camera) {
    return {Vec3(WorldCenter(camera), 0), {WorldWidth(camera) / 2, camera->orthographicSize, 0}};
}
