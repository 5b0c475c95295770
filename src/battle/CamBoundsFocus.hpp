#pragma once
#include "engine/scene/Component.hpp"
#include <array>

class Arena;
class Camera;

// Knows what the camera of the home scene sees, and glides it until a box is in the middle of the picture.
class CamBoundsFocus : public Component {
public:
    Ref<Camera> cam;
    Bounds camBounds;      // what it sees at zPickDist
    float zPickDist = 0;   // z in the world
    float focusTime = 2;   // seconds, about, until a box is reached
    bool active = true;
    bool centeringToBounds = false;

    void Enable(bool value) { active = value; }   // a way that has begun goes on later

    // A second box takes the place of the first, whose callback is never called.
    void CenterOnBounds(const Bounds& bounds, std::function<void()> onFinished = nullptr);

    const Bounds& Aim() const { return centerToBounds; }   // of the last CenterOnBounds
    bool Contains(Vec3 point) const;
    // From the lower left one clockwise: those of the far plane, then those of the near one.
    const std::array<Vec3, 8>& GetCorners() const { return corners; }
    const std::array<Plane, 6>& GetPlanes() const { return planes; }   // left, right, bottom, top, near, far

    void LateUpdate() override;

private:
    void Look();
    void Glide();

    std::array<Vec3, 8> corners{};
    std::array<Plane, 6> planes{};
    Bounds centerToBounds;
    Vec3 velocity{0};
    std::function<void()> onFinishedCentering;
};

// What the hub needs of its scene.
class ManagementArenaRefs : public Component {
public:
    Ref<Camera> camera;   // shows where the main camera stands; it draws nothing itself
    Ref<CamBoundsFocus> focus;
    Ref<Transform> container;   // of the arena
    Ref<Arena> arena;           // made when the player's tier is known
};
