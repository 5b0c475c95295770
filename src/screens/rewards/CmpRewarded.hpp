#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivCmp.hpp"

class Animator;
class CmpRewardIcon;
struct RewardInst;

// A reward that has no counter to fly to: it swells where it was won, rises and goes.
class CmpRewarded : public KivCmp {
public:
    static Ref<CmpRewarded> Spawn(const Ref<Transform>& parent);   // which it follows
    // With the card animation a card stays until its copies are counted, and that can be waited for.
    RoutineHandle SetContent(const Ptr<RewardInst>& reward, float timeMult, bool doCardAnimation);
    void Destroy() override;

    static void TickAll();   // once a frame
    static void StaticCleanup();

private:
    Ref<Animator> animatorContainer_Animator;
    Ref<Widget> animatorContainer_Widget;
    Ref<Transform> followT;
    Ref<CmpRewardIcon> cmpIcon;
    RoutineHandle ending;
};
