#pragma once
#include "engine/scene/SceneObject.hpp"

// A root, its camera and one panel, as the game has them. Everything goes with Scene::UnloadAll.
struct Interface {
    Interface();
    ~Interface();
    Ref<SceneObject> camera, panel;

    // A child of `parent` with a collider, of that size around that place.
    Ref<SceneObject> Add(const char* name, const Ref<SceneObject>& parent, Rect box);
};

void Touch(Vec2 units, bool down);   // moves the finger, then lets one frame pass
