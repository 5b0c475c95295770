#pragma once
#include "engine/core/Curve.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/core/Routine.hpp"
#include "screens/store/StoreTile.hpp"

class CountdownLabel;
struct FreeItemData;

// One item in the row of those that are free in time. Only the first of the row is not locked.
class CmpFreeItem : public StoreTile {
public:
    Ptr<RewardInst> item;
    bool locked = false;

    static Ref<CmpFreeItem> Spawn(const Ref<Transform>& parent, std::function<void(CmpFreeItem&)> onClick);
    void SetContent(Ptr<RewardInst> shown, bool isLocked);
    void SetToLockedColor();
    void SetToUnLockedColor();
    void ShowInfo();
    Ref<Transform> Icon() const;

    // Its foot has one tag at a time. Each jumps in once, so these two can be called in every frame.
    void ShowAsFirst(const FreeItemData& row);   // the time that is left, or else that it is free
    void ShowAsNext();
    void ScaleOutTags();

    Routine GetEffect();   // ticks it off
    Routine MoveToCR(Vec2 pos, float time);

private:
    enum class eTag { None, Next, Time, Free };

    void Clicked() override { onClick(*this); }
    void PopInTag(const Ref<Transform>& container, float delay = 0);
    void ScaleOutTag(const Ref<Transform>& container, const Curve& curve);

    Ref<Transform> NextContainer_Transform, TimeContainer_Transform, Rays_Transform;
    Ref<CountdownLabel> TimeLabel_CountdownLabel;
    std::function<void(CmpFreeItem&)> onClick;
    std::vector<RoutineHandle> tagCRs;
    eTag tag = eTag::None;
};
