#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"
#include <functional>
#include <string>
#include <vector>

class KivButton;
class Transform;
enum class OverlayElementType : int;

enum class TipPosition { Top, Bot, Left, Right };

// One stop of a tour. Offsets are units of the interface.
struct PopupTipStage {
    std::string titleToken;
    std::vector<std::string> descTokens;   // its pages
    std::string alternateIconSprite;       // empty: the arena master
    bool dontUseCutout = false, useFinger = false;
    bool highlightThenDialog = false;
    float highlightThenDialogDelay = 0;
    Vec2 boundsSizeOffset{0}, boundsPosOffset{0}, fingerPosOffset{0}, dialogPosOffset{0};
    TipPosition tipStartPosition = TipPosition::Top, fingerStartPosition = TipPosition::Top;
    float fingerRotation = 0;
    OverlayElementType overlayBits{};
    bool useHugeOvershoot = false;

    // What it points at, in the interface's world: set by whoever opens the tour.
    Bounds worldBounds;
    std::vector<Bounds> multiWorldBounds;   // visited in turn
    int curMultiWorldBoundsIndex = 0;
    Vec2 fingerWorldPos{0};
    Ref<KivButton> buttonWantingToClick;

    // Or the part of the screen that has this name there. Its widgets are found again when the screen changes its size:
    // all in one box, or each in turn.
    std::string target;
    bool visitsEach = false;
    std::vector<Ref<Transform>> targets;
    void MeasureTargets();
};

struct PopupTipContent {
    std::vector<PopupTipStage> stages;
    std::function<void()> onFinished;

    // Nothing happens for a stage that the tour lacks.
    void SetStageContent(int index, const Bounds& worldBounds, Vec2 fingerWorldPos = Vec2(0),
                         const Ref<KivButton>& buttonWantingToClick = {},
                         std::vector<Bounds> multiWorldBounds = {});
};
