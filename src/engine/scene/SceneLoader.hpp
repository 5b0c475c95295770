#pragma once
#include <memory>
#include <string>

class Scene;

// Loads scenes from "Scenes/NAME", which are written like a template with several outermost objects in a <scene>
// element, and unloads them.
struct SceneLoader {
    struct Loading {
        bool isDone = false;
        Scene* scene = nullptr;   // none when it could not be loaded
    };
    // Spread over the next frames; its objects appear all at once. Unless it is additional, it becomes the active
    // scene and the others are unloaded.
    static std::shared_ptr<const Loading> Load(std::string name, bool isAdditional);

    // At the end of the frame.
    static void Unload(Scene& scene);
    static void ReloadActive();   // destroys all scenes, and loads the active one again

    // Called by the frame loop.
    static void Continue();      // at the start of a frame
    static void FinishFrame();   // after everything else was destroyed
};
