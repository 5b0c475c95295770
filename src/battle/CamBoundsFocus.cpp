/*
 * Works out each frame what the camera sees, and moves the camera towards a requested box.
 * LateUpdate first lets Look refresh the corners, the planes and camBounds from the camera's
 * present place; Glide then steers by that fresh camBounds. CenterOnBounds only stores the wish,
 * and the glide ends by calling its callback once.
 */
#include "battle/CamBoundsFocus.hpp"
#include "battle/Arena.hpp"
#include "core/CallbackExtensions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(CamBoundsFocus, Component, cam, zPickDist, focusTime, active)
KV_RECORD(ManagementArenaRefs, Component, camera, focus, container)

constexpr float ARRIVED = 0.01f;

void CamBoundsFocus::CenterOnBounds(const Bounds& bounds, std::function<void()> onFinished) {
    centerToBounds = bounds;
    // The velocity is left alone, so a new box bends a glide under way instead of stopping it.
    onFinishedCentering = std::move(onFinished);
    centeringToBounds = true;
}

bool CamBoundsFocus::Contains(Vec3 point) const {
    // The planes face inwards: a point is inside if it lies behind none of them, and one exactly
    // on a plane counts as inside.
    return std::ranges::all_of(planes, [&](const Plane& plane) { return plane.DistanceTo(point) >= 0; });
}

void CamBoundsFocus::LateUpdate() {
    // While this is off, the corners and planes keep their last values.
    if (!active || !cam) return;
    Look();
    if (centeringToBounds) Glide();
}

void CamBoundsFocus::Look() {
    const Vec3 place = cam->transform->Position(), forward = cam->Forward();
    // Half the height and half the width of the picture at depth 1; corner scales them by the
    // depth along the view.
    const float up = std::tan(cam->fieldOfView * 0.5f * DEG_TO_RAD), right = up * cam->Aspect();
    const auto corner = [&](int index, float depth) {
        const float x = index < 2 ? -right : right, y = index == 0 || index == 3 ? -up : up;
        return place + cam->transform->Rotation() * (Vec3(x, y, 1) * depth);
    };
    std::array<Vec3, 4> picked;
    for (int i = 0; i < 4; ++i) {
        corners[size_t(i)] = corner(i, cam->farPlane);
        corners[size_t(i) + 4] = corner(i, cam->nearPlane);
        picked[size_t(i)] = corner(i, zPickDist - place.z + cam->nearPlane);
    }
    const auto& [lowLeft, highLeft, highRight, lowRight] = picked;
    camBounds.center = {(highLeft.x + highRight.x) / 2, (lowLeft.y + highLeft.y) / 2, zPickDist};
    camBounds.extents = Vec3(highRight.x - highLeft.x, highLeft.y - lowLeft.y, 0) * 0.5f;

    const auto& [farLowLeft, farHighLeft, farHighRight, farLowRight, nearLowLeft, nearHighLeft, nearHighRight,
                 nearLowRight] = corners;
    const auto through = [](Vec3 normal, Vec3 point) { return Plane{normal, -glm::dot(normal, point)}; };
    planes = {Plane::FromPoints(nearLowLeft, farHighLeft, farLowLeft),
              Plane::FromPoints(nearHighRight, farLowRight, farHighRight),
              Plane::FromPoints(nearLowRight, farLowLeft, farLowRight),
              Plane::FromPoints(nearHighLeft, farHighRight, farHighLeft),
              through(forward, place + forward * cam->nearPlane),
              through(-forward, place + forward * cam->farPlane)};
}

void CamBoundsFocus::Glide() {
    const Vec3 now = cam->transform->Position();
    const Bounds& box = centerToBounds;
    // The camera keeps its height above the picture's centre. In z it backs off by twice the
    // missing width: for a box 12 wide in a picture 10 wide, with the box's lowest z at 0, that is
    // 4. The target is worked out anew each frame, since the picture grows as the camera retreats.
    const Vec3 target{box.center.x, box.center.y + now.y - camBounds.center.y,
                      box.Min().z + now.z - 2 * (box.Size().x - camBounds.Size().x)};
    const Vec3 next = SmoothDamp(now, target, velocity, focusTime, Clock::dt);
    cam->transform->SetPosition(next);
    if (glm::distance(next, target) > ARRIVED) return;
    centeringToBounds = false;
    // The flag is cleared and the callback taken out before it runs, so it may itself call
    // CenterOnBounds without its new wish being wiped.
    SafeInvoke(std::exchange(onFinishedCentering, nullptr));
}
