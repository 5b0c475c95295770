#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"

class DrawList;
class RenderTarget;
class Texture;

enum class eClear { Color, Depth, Nothing };

// Looks along its forward axis and draws what lies on its layers. Cameras draw one after the other, by depth.
class Camera : public Component {
public:
    bool isOrthographic = false;
    float orthographicSize = 5;   // half of the height it sees
    float fieldOfView = 60;       // degrees, from bottom to top
    float nearPlane = 0.3f, farPlane = 1000;
    Rect viewport{0, 0, 1, 1};    // its part of the picture
    uint32_t cullingMask = ~0u;   // layers
    float depth = 0;
    eClear clear = eClear::Color;
    Color background = Color::BLACK;
    Ptr<RenderTarget> target;   // the screen's picture when none

    float Aspect() const;   // width by height of its viewport
    Mat4 ViewProjection() const;
    Vec3 Right() const;
    Vec3 Up() const;
    Vec3 Forward() const;

    // Screen points are pixels from the bottom left of the picture, viewport points shares of the viewport;
    // z is the distance along the camera's view.
    Vec3 WorldToScreen(Vec3 world) const;
    Vec3 ScreenToWorld(Vec3 pixels) const;
    Vec3 WorldToViewport(Vec3 world) const;
    Vec3 ViewportToWorld(Vec3 share) const;
    Ray ScreenRay(Vec2 pixels) const;

    void RenderInto(RenderTarget& picture);
    static void RenderAll();   // the whole picture of a frame, called by the frame loop

    // The interface's panels stand in the same list as everything else.
    static inline void (*drawPanels)(DrawList& list, uint32_t layerMask) = nullptr;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Vec2 PictureSize() const;
    Mat4 View() const;
    void Prepare(DrawList& list);
    void Collect(DrawList& list) const;
    static void DrawAll();
    void ApplyFilters(RenderTarget& picture) const;
};

// Changes what was drawn so far, by its own camera and those before. It stands on the camera's object.
class CameraFilter : public Component {
public:
    // Otherwise the picture stays as it is, and nothing is copied.
    virtual bool IsNeeded() const { return true; }
    virtual void Filter(const Texture& picture, RenderTarget& target) = 0;
};
