#pragma once
#include "core/ShakeParams.hpp"
#include "engine/core/Ptr.hpp"
#include "ui/WidgetEffects.hpp"

class Template;

// A particle effect in the interface: a template, and what this use of it changes.
struct ParticleEffectArgs {
    Ptr<Template> prefab;
    Vec2 spawnOffset{0};
    Vec2 rotation{0};       // about x and y, degrees
    float lifeTime = 0;     // seconds until it sends out no more
    float sizeOffset = 0;   // added to the size of every particle
    float scale = 1;
    bool useAltSortLayer = false;   // for effects that are sorted as a group
    int sortingOrderOffset = 0;
    std::string altSortingLayer = "Default";
    bool useOverrideColor = false;
    Color overrideColor = Color::CLEAR;
    bool useOverrideGradient = false;   // stands above the colour
    ColorRange overrideGradient;
    bool useOverrideRateOverDist = false;
    float overrideRateOverDist = 0;
    bool useOverrideRateOverTime = false;
    float overrideRateOverTime = 0;
};

// A text that floats up and fades. Times in seconds, lengths in units of the interface.
struct TextEffectConfig {
    Vec2 positionOffset{0};
    Color outlineColor = Color::BLACK, color;
    float fadeInTime = 0, fadeOutTime = 0;
    float randomZRotation = 0;   // tilted by up to so many degrees to either side
    float lifeTime = 0;
    int depth = 100000;
    Curve scaleCurve;
    float minScale = 0.5f, maxScale = 1;
    float upAmount = 70;
    float moveTime = 0, moveStartDelay = 0;
    Curve moveCurve;
    ShakeParams shakeStart;
    UIHighlightArgs onShowHighlight;
    std::string sideIcon;   // on both sides of the text; empty: none
    Color sideIconColor1{0.7f, 0.7f, 0.7f, 1}, sideIconColor2;
};

// A number that pops up and rises. The amount picks the place between the least and the greatest look.
struct DamageNumberConfig {
    Vec2 positionOffset{0};
    float minDmgNumber = 0, maxDmgNumber = 0;   // never equal
    Color color1Min = Color::CLEAR, color1Max = Color::CLEAR, color2Min = Color::CLEAR,
          color2Max = Color::CLEAR;
    float fadeInTime = 0;
    float randomZRotation = 0;
    float lifeTimeMin = 0, lifeTimeMax = 0;
    bool fadeOutOnMove = false;
    Curve fadeOutCurve, scaleCurve;
    float scaleInTime = 0;
    float minScale = 0.5f, maxScale = 1;
    float upAmountMin = 20, upAmountMax = 120;
    float moveStartDelayMin = 0, moveStartDelayMax = 0;
    Curve moveCurve;
    std::string iconName;
    bool iconRight = false;
    float iconScale = 1;
    Vec2 iconOffset{0};
    ShakeParams shakeStart;
};
