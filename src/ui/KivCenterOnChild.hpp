#pragma once
#include "engine/ui/ScrollView.hpp"

class Grid;
class KivButton;

// Lets a list settle on one of this object's children, never past the ends of its content. It can also select the
// child nearest the middle, by running that child's button, while the player drags.
class KivCenterOnChild : public Component, public ICenterOnChild {
public:
    float springStrength = 8;
    float nextPageThreshold = 0;   // a longer drag turns to the next child; 0: always the closest
    // Past the ends.
    float topSettleOffset = 0, botSettleOffset = 0, leftSettleOffset = 0, rightSettleOffset = 0;
    bool isHorizontalSV = false;
    bool UseSelectClosestToCenter = false;
    bool CenterOnClosestWhenDragFinished = false;
    bool CenterOnPanelTop = false;
    float CenterOnPanelTopPadding = 0;
    std::function<void()> onFinished;
    using OnCenterCallback = std::function<void(const Ref<SceneObject>& centered)>;
    OnCenterCallback onCenter;

    Ref<SceneObject> centeredObject() const { return mCenteredObject; }
    void CenterOn(const Ref<Transform>& target, float topPadding = 0);
    void CenterOn(Vec3 point, float topPadding = 0);
    void InstaCenterOn(const Ref<Transform>& target);

    void RecenterOnClosestToCenter() override;
    void SelectClosestToCenter() override;
    void Recenter() override;
    float GetNextPageThreshold() override { return nextPageThreshold; }
    bool ShouldSelectClosestToCenter() override { return UseSelectClosestToCenter; }

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    bool FindScrollView();
    bool IsInList();
    void SettleAfter(std::function<void()>& onDragFinished);   // besides what is called there already
    Vec3 PanelPoint(bool top) const;   // the middle of the panel, or of its upper edge
    Ref<Transform> Choose(Vec3 center) const;
    Vec3 Clamp(Vec3 point) const;                       // to where the content's ends meet the panel's
    Vec3 OffsetTo(Vec3 goal, Vec3 panelCenter) const;   // in the panel's space, on the axes that move
    void CenterOnPoint(const Ref<SceneObject>& target, Vec3 point, float topPadding);

    Ref<ScrollView> mScrollView;
    Ref<SceneObject> mCenteredObject;
    Ref<Grid> grid;
    Ref<KivButton> lastSelectedButton;
};

// Centres its object in the list when it is clicked.
class KivCenterOnClick : public Component {
public:
    void OnClicked() override;
};
