#include "core/AnimatorExtensions.hpp"
#include "engine/anim/Animator.hpp"

float GetAnimationTime(const Ref<Animator>& animator, std::string_view clip) {
    return animator->ClipLength(clip);
}

float TimeUntilCurrentStateEnds(const Ref<Animator>& animator) {
    const double loops = animator->NormalizedTime();
    if (loops == 0) return animator->Length();
    return animator->Length() * float(std::ceil(loops) - loops);   // 0 for a state that has ended
}

void Reset(const Ref<Animator>& animator) {
    animator->Play();
    animator->speed = 0;
}
