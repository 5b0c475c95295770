#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"

class Material;

class RotateOverTime : public Component {
public:
    Vec3 rotationDirection{0};   // degrees, about its own axes
    float smoothTime = 0;        // how often it turns by them in 1/200 of a second
    void Update() override;
};

class ScrollTexture : public Component {
public:
    float scrollX = 0.5f, scrollY = 0.5f;   // textures per second
    void Update() override;
};

// So that equal characters beside each other do not move as one.
class RiridArivationRandomize : public Component {
public:
    std::vector<std::string> animationName;   // one of the first three is played
    float speed = 1;
    bool loop = false;
    void OnStarted() override;
};
class SkelObjectRandomize : public Component {
public:
    void OnStarted() override;
};

// Equal characters in different clothes.
class SwapMaterial : public Component {
public:
    Ptr<Material> originalMaterial;
    std::vector<Ptr<Material>> replacementMaterials;   // one of them is shown
    void OnStarted() override;
};

// Scenery in the opponent's colours.
class SwapMaterialToRed : public Component {
public:
    Ptr<Material> originalMaterialA, originalMaterialB, replacementMaterialA, replacementMaterialB;
    void OnStarted() override;
};
