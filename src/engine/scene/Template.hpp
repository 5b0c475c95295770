#pragma once
#include "engine/core/Asset.hpp"
#include "engine/scene/SceneObject.hpp"

// A tree of scene objects to make copies of: a screen, a component, an effect. TemplateReader.hpp shows how
// its file is written; Assets::Load<Template>("UI/PopupOptions") reads it once.
class Template : public Asset {
public:
    explicit Template(SceneObject& root) : root(root) {}
    ~Template();

    // The original, which is never active: look at it, and copy it as often as you like.
    const SceneObject& Root() const { return root; }
    const std::string& Name() const { return root.name; }
    int faults = 0;   // of its file; they are in the log

    // See SceneObject::Copy.
    Ref<SceneObject> Instantiate(const Ref<Transform>& parent = {}) const { return root.Copy(parent); }
    Ref<SceneObject> Instantiate(Vec3 position, const Quat& rotation,
                                 const Ref<Transform>& parent = {}) const {
        return root.Copy(position, rotation, parent);
    }

private:
    SceneObject& root;
};
