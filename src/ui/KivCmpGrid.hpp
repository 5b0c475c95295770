#pragma once
#include "engine/core/Curve.hpp"
#include "engine/scene/Component.hpp"

// Lays its active children in a row or column, each as much room as its widgets take. In units around this object.
class KivCmpGrid : public Component {
public:
    Vec2 padding{0};            // added to every child's size
    bool vertical = false;      // a column, the first child lowest
    bool shiftEntire = false;   // wholly to the left of this object, or below it; otherwise centred on it
    bool reverse = false;       // from the last child to the first
    bool useOverrideSize = false;
    Vec2 overrideSize{0};   // of every child
    int maxColCount = 0;    // children in one row; 0: all
    Vec2 colliderOffset{0};

    // The widget and box collider on this object take the size of the whole.
    void Execute();
    void Reposition() { Execute(); }
};

// Places of a list's cells, and which of them can be seen: KivCmpStack lends its rows to those.
class KivCmpInfiniteGrid : public Component {
public:
    int divisions = 0;
    Vec2 individualSize{0}, padding{0};
    Bounds visibleBounds;   // its size is that of the window
    bool vertical = false;
    bool shiftEntire = false;   // one cell after the other; without it they lie half over each other

    std::vector<Bounds> finalDivisions;   // in this object's space
    std::vector<uint8_t> isVisible;

    void Config(int divisions, Vec2 visibleBoundsWorldCenter);
    void UpdateDivisions();   // after the content may have moved

    void OnCreated() override;

private:
    Vec2 visibleBoundsWorldCenter{0};
};

// Cuts the widget on this object into equal columns.
class KivCmpDivider : public Component {
public:
    Vec2 padding{0};
    std::vector<Bounds> boundsDivisions;   // in the widget's space

    void Init(int divisions);
};

// Places on both sides of a selected cell, as in a carousel: cells far from it go round to the other side.
class KivCmpCycleGrid : public Component {
public:
    int divisions = 0;
    Vec2 individualSize{0}, padding{0};
    Bounds visibleBounds;         // in the world, around this object
    bool vertical = false;        // each cell also lies lower than the last
    float zShiftFromCenter = 0;   // for each cell between it and the selected one
    int selectedIndex = 0;
    int wrapAroundCount = 0;   // how many cells may go round
    float transitionTime = 0.5f;
    Curve transitionCurve;

    std::vector<Bounds> finalDivisions;   // in the world
    std::vector<uint8_t> isVisible;

    void UpdateDivisions();   // waits while a transition moves them
    Routine TransitionCR(int newIndex, std::function<void()> onFinished = nullptr);

    void OnDisabled() override { inTransition = false; }

private:
    bool inTransition = false;
};
