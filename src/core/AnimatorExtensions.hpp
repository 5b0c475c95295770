#pragma once
#include "engine/core/Object.hpp"
#include <string_view>

class Animator;
struct AnimatorParameter;

void Bools(const Ref<Animator>& animator, std::string_view name, bool value);
void Floats(const Ref<Animator>& animator, std::string_view name, float value);
void Ints(const Ref<Animator>& animator, std::string_view name, int value);
bool Bools(const Ref<Animator>& animator, std::string_view name);
float Floats(const Ref<Animator>& animator, std::string_view name);
int Ints(const Ref<Animator>& animator, std::string_view name);
const AnimatorParameter* GetParameter(const Ref<Animator>& animator, std::string_view name);   // or none
const AnimatorParameter* GetParameter(const Ref<Animator>& animator, int nameHash);

bool IsInState(const Ref<Animator>& animator, std::string_view stateName);
bool IsInState(const Ref<Animator>& animator, int stateHash);
float GetProgress(const Ref<Animator>& animator);   // through the present loop
int GetNumTimesPlayed(const Ref<Animator>& animator);
int GetNumTimesPlayed(const Ref<Animator>& animator, std::string_view stateName);   // 0 in another state
float GetLength(const Ref<Animator>& animator);   // seconds of the present state
float Length(const Ref<Animator>& animator);
float TimeSinceStateStarted(const Ref<Animator>& animator);   // of the present loop
float TimeUntilCurrentStateEnds(const Ref<Animator>& animator);
float GetAnimationTime(const Ref<Animator>& animator, std::string_view clip);   // 0 for an unknown clip

// It stands still at the start of its first state until its speed is set.
void Reset(const Ref<Animator>& animator);
