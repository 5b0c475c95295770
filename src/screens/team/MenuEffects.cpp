/*
 * Scales, fades and whitens widgets and characters for other screens to use. The routines hold
 * their target by Ref and test it again after a wait or at each step, so the target may go while
 * an effect runs. The two character fades only feed changing values to SetSkelAlpha and VeilSkel.
 */
#include "screens/team/MenuEffects.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/draw/MeshRenderer.hpp"
#include "engine/draw/Properties.hpp"
#include "engine/ui/Tween.hpp"
#include "engine/ui/UIRect.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

void Replay(Tween& tween) {
    tween.PlayForward();
    tween.ResetToBeginning();
}

// Grows from 15% to 105% in 0.1 seconds, calls atPeak, then settles at 100% in 0.2.
Routine GrowInCR(Ref<Transform> target, std::function<void()> atPeak) {
    constexpr Vec3 START{0.15f}, PEAK{1.05f};
    co_yield KivCR::Scale(target, START, PEAK, 0.1f);
    SafeInvoke(atPeak);
    if (target) co_yield KivCR::Scale(target, PEAK, Vec3(1), 0.2f, KivUI::curves().fastToSlow);
}

// A target to be shown is activated before its fade, or the fade would not be seen; one to be
// hidden is deactivated only after it. The last SetAlpha does all the work when seconds is 0.
Routine ShowOrFadeCR(Ref<UIRect> target, bool show, float seconds) {
    const float alpha = show ? 1 : 0;
    if (show) SetActiveTo(target, true);
    if (seconds > 0) co_yield KivCR::FadeCR(target, 1 - alpha, alpha, seconds);
    if (!target) co_return;
    target->SetAlpha(alpha);
    SetActiveTo(target, show);
}

void SetSkelAlpha(const Ref<SkeletonAnimation>& character, float alpha) {
    if (character && character->IsValid()) character->GetSkeleton().color.a = alpha;
}

void VeilSkel(const Ref<SkeletonAnimation>& character, float amount) {
    static const int overlayColor = PropertyId("_OverlayColor");
    if (!character || !character->IsValid()) return;
    // The white is scaled by the character's own alpha, so that it fades along with it: an amount
    // of 0.5 at alpha 0.5 gives 0.25.
    character->GetComponent<MeshRenderer>()->overrides.Set(
        overlayColor, Color{1, 1, 1, amount * character->GetSkeleton().color.a});
}

Routine FadeSkelBetweenCR(Ref<SkeletonAnimation> character, float from, float to, float seconds) {
    return KivCR::Fade([character](float alpha) { SetSkelAlpha(character, alpha); }, from, to, seconds);
}

Routine FadeHighlightCR(Ref<SkeletonAnimation> character, float from, float to, float seconds) {
    return KivCR::Fade([character](float amount) { VeilSkel(character, amount); }, from, to, seconds);
}
