#pragma once
#include "engine/scene/SceneObject.hpp"

class KivButton;

// Where things lie on the screen, in the world of the interface and in its units, and what a touch there hits.
struct KivUICoordinates {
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
    static Bounds FinalCamBounds();   // in units, around 0

    static bool DidClickUiElement();   // whether the interface takes the present touch
    static bool RaycastHit(const Ref<SceneObject>& object, Vec2 pixel);
    static Ref<KivButton> RaycastButton(Vec2 pixel);
};
