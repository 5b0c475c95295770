#pragma once
#include "engine/core/Math.hpp"
#include "engine/scene/Component.hpp"

class SpriteRenderer;
class Widget;

// Keeps a picture or text in motion. Speeds are radians per real second of a sine, amounts its height.
class UILiveEffect : public Component {
public:
    bool rotate = false;
    float rotationSpeed = 1, rotationAmout = 45;   // degrees to either side
    bool rotateConstant = false;                   // stands above the swing
    float rotSpeedConstant = 1;                    // degrees per second

    bool floatUpDown = false, onlyFloatUp = false, floatLeftRight = false;
    float floatSpeed = 1, floatAmount = 0;   // units

    bool bulge = false;
    Vec2 bulgeSpeed{0}, bulgeAmount{0};

    bool useAlphaPulse = false;
    float alphaMin = 0, alphaMax = 0, alphaPulseSpeed = 0;

    bool useColorPulse = false;   // from the first colour halfway to the second
    Color color1 = Color::CLEAR, color2 = Color::CLEAR;
    float colorPulseSpeed = 0;   // rounds a second

    bool useHighlight = false;   // widgets only
    float highlightMin = 0, highlightMax = 0, highlightSpeed = 0;

    void OnEnabled() override;
    void OnDisabled() override;   // the pose as it was, a pulsing colour as the first one
    void Update() override;

private:
    Color GetColor() const;
    void SetColor(Color color);

    float accumTime = 0;   // real seconds since it was enabled
    Vec2 position{0}, scale{1};
    Quat rotation{1, 0, 0, 0};
    Ref<SpriteRenderer> sprite;
    Ref<Widget> widget;
};
