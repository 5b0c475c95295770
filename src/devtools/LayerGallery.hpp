#pragma once
#include "engine/scene/Transform.hpp"

// The moving parts of UI/Kit/Layers: a blurred cut, trails that fly around, and a button that freezes the picture in
// front of them.
class LayerGallery : public Component {
public:
    void OnStarted() override;
    void Update() override;

private:
    void Freeze();
    Ref<Transform> Place(const char* name) const { return transform->Find(name); }
    float turned = 0;   // degrees, of the trails
};
