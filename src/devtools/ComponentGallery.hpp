#pragma once
#include "engine/scene/Component.hpp"

// Shows the generic components side by side, for UI/Kit/Components.
class ComponentGallery : public Component {
public:
    void OnStarted() override;

private:
    Ref<Transform> Place(const char* name) const;
    template <class T> Ref<T> Part(const char* name) const;
    void ShowPooled();
    void ShowParts();
    void ShowEffects();
    void ShowPictures();
    void ShowTooltips();
};
