#pragma once
#include "engine/scene/Component.hpp"

class ScrollView;

// Lets the scroll view above settle on one of this object's children.
class CenterOnChild : public Component {
public:
    float springStrength = 8;
    float nextPageThreshold = 0;   // a longer drag turns to the next child; 0: always the closest
    std::function<void()> onFinished;
    std::function<void(const Ref<SceneObject>&)> onCenter;

    Ref<SceneObject> CenteredObject() const { return centered; }
    void Recenter();   // on the child that the list would come to rest at
    void CenterOn(const Ref<Transform>& target);
    void InstaCenterOn(const Ref<Transform>& target);

private:
    ScrollView* View();
    Vec3 WayTo(const ScrollView& view, const Transform& target) const;
    Ref<ScrollView> view;
    Ref<SceneObject> centered;
};

// Marks a list that goes round: paging past its end leads to the other one.
class WrapContent : public Component {};
