#pragma once
#include "engine/scene/Component.hpp"
#include <array>

class Camera;
class Label;
class SkeletonAnimation;
class SpriteRenderer;

// Three characters on one field, seen in the four ways a battle can be: from either side, and with the field turned
// around. Points mark their bones, and a tap selects whose flat box it meets.
class SkeletonGallery : public Component {
public:
    Ref<Label> selectedLabel;

    void OnStarted() override;
    void Update() override;
    void LateUpdate() override;

private:
    struct Marker {
        Ref<SkeletonAnimation> skeleton;
        int bone;
        Ref<SpriteRenderer> point;
        Ref<Camera> camera;
    };
    void BuildView(int index);
    void AddCharacter(const char* name, Vec3 place, float scale, bool looksLeft, bool fromBehind,
                      const Ref<Camera>& camera, const Ref<Transform>& field);
    void Select(const Ref<SceneObject>& character);

    std::array<Ref<Camera>, 4> cameras;
    std::vector<Marker> markers;
    Ref<SkeletonAnimation> selected;
};
