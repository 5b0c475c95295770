#pragma once
#include "engine/scene/Transform.hpp"

// Ties one side of a rectangle to a share of another's extent, plus whole units. A target without a rectangle
// counts as a point.
struct UIAnchor {
    Ref<Transform> target;
    float relative = 0;   // 0 its low side, 1 its high side
    int absolute = 0;
};

enum class eAnchorUpdate { EveryFrame, OnEnable, OnStart };

// Base of widgets and panels: a rectangle with an alpha that also acts on all rectangles below it.
class UIRect : public Component {
public:
    virtual float Alpha() const = 0;
    virtual void SetAlpha(float value) = 0;
    float FinalAlpha() const;   // times that of the rectangles above
    Ref<UIRect> ParentRect() const;

    virtual Rect LocalBox() const = 0;
    using Corners = std::array<Vec3, 4>;   // bottom left, top left, top right, bottom right
    Corners LocalCorners() const;
    Corners WorldCorners() const;
    Bounds WorldBounds() const;

    // A side without a target follows the size.
    UIAnchor leftAnchor, rightAnchor, bottomAnchor, topAnchor;
    eAnchorUpdate anchorUpdate = eAnchorUpdate::EveryFrame;
    bool IsAnchored() const;
    void UpdateAnchors();             // now; those it depends on first
    void ResetAnchors();              // the next update places it again, whether or not a target has moved
    static void UpdateAllAnchors();   // called once a frame

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnStarted() override;
    void Receive(std::string_view message) override;

protected:
    // The box that the anchors ask for, in the space of the parent.
    virtual void TakeAnchoredBox(const Rect& box) = 0;
    static void AlphaChanged() { ++alphaVersion; }

private:
    uint32_t AnchorState() const;   // changes when a target or the parent moved

    static inline uint32_t alphaVersion = 1;   // any change makes every rectangle look again, at its next use
    mutable uint32_t alphaSeen = 0;
    mutable float finalAlpha = 1;
    mutable Ref<UIRect> parentRect;
    mutable uint32_t parentSeen = 0;
    uint32_t anchorsFrame = 0, anchorStateSeen = 0;
};
