/*
 * Shows a won reward in a bubble on the overlay, which follows a transform and removes itself.
 * SetContent chooses between a timed animation and the icon's card animation, and both end in
 * Destroy. The list of live bubbles lets TickAll move them and StaticCleanup end them, and being
 * in it is what allows Destroy to run.
 */
#include "screens/rewards/CmpRewarded.hpp"
#include "account/records/RewardRecords.hpp"
#include "core/AnimatorExtensions.hpp"
#include "core/KivUtils.hpp"
#include "core/RendererExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Widget.hpp"
#include "screens/rewards/CmpRewardIcon.hpp"
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/UIBase.hpp"

KV_RECORD(CmpRewarded, KivCmp, animatorContainer_Animator, animatorContainer_Widget)

constexpr int ICON_DEPTH = 100;
constexpr float CARD_SCALE = 3;

static std::vector<Ref<CmpRewarded>> cmps;

Ref<CmpRewarded> CmpRewarded::Spawn(const Ref<Transform>& parent) {
    const auto bubble = ObjFromPrefab<CmpRewarded>(KivUI::uiOverlay->transform);
    bubble->cmpIcon = CmpRewardIcon::Spawn(bubble->animatorContainer_Widget->transform, ICON_DEPTH);
    bubble->followT = parent;
    // Placed at once, so that it stands right before the first TickAll.
    bubble->transform->SetPosition(parent->Position());
    cmps.push_back(bubble);
    return bubble;
}

RoutineHandle CmpRewarded::SetContent(const Ptr<RewardInst>& reward, float timeMult, bool doCardAnimation) {
    // StaticCleanup may have destroyed the bubble before this runs, hence the test.
    const auto destroy = [self = Ref(this)] {
        if (self) self->Destroy();
    };
    const Ref<Animator>& animator = animatorContainer_Animator;
    // For a card the animator stays off, and position, scale and alpha are set by hand below.
    animator->SetEnabled(!doCardAnimation);
    cmpIcon->SetContent(reward, {.useCardProgressBar = doCardAnimation});
    if (doCardAnimation) {
        ResetPosition(animator->transform);
        SetScale(animator->transform, CARD_SCALE);
        animatorContainer_Widget->SetAlpha(1);
        return cmpIcon->DoCardAnimation(destroy);
    }
    animator->Play("Show");
    animator->speed = timeMult;
    // State and speed are set first, because the time left is read from the animator.
    ending = RoutineHost::DelayedFunction(destroy, TimeUntilCurrentStateEnds(animator));
    return {};
}

void CmpRewarded::Destroy() {
    // A second call finds nothing to erase and returns, so icon and timer are ended once.
    if (std::erase(cmps, Ref(this)) == 0) return;
    GAME::StopCR(ending);
    std::exchange(cmpIcon, {})->Destroy();
    KivCmp::Destroy();
}

void CmpRewarded::TickAll() {
    // A bubble whose target is gone stays where it was last.
    for (const auto& bubble : cmps)
        if (bubble && bubble->followT) bubble->transform->SetPosition(bubble->followT->Position());
}

void CmpRewarded::StaticCleanup() {
    // Goes through a copy, because Destroy erases from the list.
    for (const auto& bubble : std::vector(cmps))
        if (bubble) bubble->Destroy();
    cmps.clear();
}
