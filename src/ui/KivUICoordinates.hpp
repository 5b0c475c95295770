#pragma once
#include "engine/scene/SceneObject.hpp"

class Camera;
class KivButton;
class UIRect;

// Where things lie on the screen, in the world of the interface and in its units, and what a touch there hits.
struct KivUICoordinates {
    static Ref<Camera> CameraUI();
    static Vec2 RootScale();   // world units of one unit of the interface; 0 without a root
    static float RootScaledX(float units) { return RootScale().x * units; }
    static float RootScaledY(float units) { return RootScale().y * units; }
    static Vec2 MousePosWorld();
    static Vec2 MousePosLocal();
    static Vec3 WorldToUI(Vec3 battlePoint);   // from the world's camera to the interface's, and back
    static Vec3 UIToWorld(Vec3 uiPoint);

    // The visible rectangle in the interface's world.
    static float MinX();
    static float MinY();
    static float Width();
    static float Height();
    static float MaxX() { return MinX() + Width(); }
    static float MaxY() { return MinY() + Height(); }
    static Bounds CamBounds();
    static Vec2 TopLeftWorld() { return WorldPoint(-1, 1); }
    static Vec2 TopRightWorld() { return WorldPoint(1, 1); }
    static Vec2 BotRightWorld() { return WorldPoint(1, -1); }
    static Vec2 BotLeftWorld() { return WorldPoint(-1, -1); }
    static Vec2 MidLeftWorld() { return WorldPoint(-1, 0); }
    static Vec2 MidRightWorld() { return WorldPoint(1, 0); }
    static Vec2 MidTopWorld() { return WorldPoint(0, 1); }
    static Vec2 MidBotWorld() { return WorldPoint(0, -1); }

    // The same in units, around 0.
    static Bounds FinalCamBounds();
    static Vec2 LocalTopLeft() { return LocalPoint(-1, 1); }
    static Vec2 LocalTopRight() { return LocalPoint(1, 1); }
    static Vec2 LocalBotRight() { return LocalPoint(1, -1); }
    static Vec2 LocalBotLeft() { return LocalPoint(-1, -1); }
    static Vec2 LocalMidLeft() { return LocalPoint(-1, 0); }
    static Vec2 LocalMidRight() { return LocalPoint(1, 0); }
    static Vec2 LocalMidTop() { return LocalPoint(0, 1); }
    static Vec2 LocalMidBot() { return LocalPoint(0, -1); }

    static Vec2 GetPixelSize();   // in the world, of a screen of the settings' size
    static Vec2 ToWorldCoords(Vec2 point);
    static bool IsIphoneX() { return false; }   // whether a notch cuts into the screen

    static bool DidClickUiElement();   // whether the interface takes the present touch
    static bool RaycastHit(const Ref<SceneObject>& object, Vec2 pixel);
    static Ref<KivButton> RaycastButton(Vec2 pixel);
    // The index of the first component that is hit, or -1.
    template <class T> static int RaycastAny(const std::vector<Ref<T>>& items, Vec2 pixel) {
        for (size_t i = 0; i < items.size(); ++i)
            if (items[i] && RaycastHit(items[i]->transform->object, pixel)) return int(i);
        return -1;
    }

    // In the world, edges included.
    static bool IsPointInside(const Ref<UIRect>& rect, Vec2 point);   // between its sides, at any height
    static bool TestOverlap_Y(const Ref<UIRect>& rect, float y) { return TestOverlap_Y(rect, y, y); }
    static bool TestOverlap_Y(const Ref<UIRect>& rect, float minY, float maxY);
    static bool TestOverlap_AABB(const Ref<UIRect>& outer, const Ref<UIRect>& inner);
    static void GetMinMax_XY(std::span<const Vec3> points, Vec3& min, Vec3& max);

private:
    // x and y: -1 at the lower edge, 1 at the upper one.
    static Vec2 WorldPoint(float x, float y);
    static Vec2 LocalPoint(float x, float y);
};
