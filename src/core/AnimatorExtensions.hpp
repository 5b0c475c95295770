#pragma once
#include "engine/core/Object.hpp"
#include <string_view>

class Animator;

float GetAnimationTime(const Ref<Animator>& animator,
                       std::string_view clip);                    // seconds; 0 for an unknown clip
float TimeUntilCurrentStateEnds(const Ref<Animator>& animator);   // of the present loop
void Reset(
    const Ref<Animator>& animator);   // stands still at the start of its first state until its speed is set
