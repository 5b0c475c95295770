/*
 * Shorthands that set, read and look up an animator's parameters and work out where its current
 * state stands. Parameter values are read back as numbers and converted to the wanted type here.
 * The timing functions derive from NormalizedTime, whose whole part counts finished loops and
 * whose fraction is the progress in the current one. The animator must not be null, as it is used
 * unchecked.
 */
#include "core/AnimatorExtensions.hpp"
#include "engine/anim/Animator.hpp"

// Compares the wanted value with what `key` gives for each parameter, so one search serves names
// and hashes. Without a match the result is null, which callers must check.
template <class T, class Key>
static const AnimatorParameter* FindParameter(const Ref<Animator>& animator, T wanted, Key key) {
    const auto found = std::ranges::find(animator->Parameters(), wanted, key);
    return found == animator->Parameters().end() ? nullptr : &*found;
}

void Bools(const Ref<Animator>& animator, std::string_view name, bool value) {
    animator->Set(name, value, eAnimatorParameter::Bool);
}
void Floats(const Ref<Animator>& animator, std::string_view name, float value) { animator->Set(name, value); }
void Ints(const Ref<Animator>& animator, std::string_view name, int value) {
    animator->Set(name, float(value), eAnimatorParameter::Int);
}
bool Bools(const Ref<Animator>& animator, std::string_view name) { return animator->Get(name) != 0; }
float Floats(const Ref<Animator>& animator, std::string_view name) { return animator->Get(name); }
// Rounded and not cut off, so a stored 2.9999 still reads as 3.
int Ints(const Ref<Animator>& animator, std::string_view name) { return RoundToInt(animator->Get(name)); }
const AnimatorParameter* GetParameter(const Ref<Animator>& animator, std::string_view name) {
    return FindParameter(animator, name, &AnimatorParameter::name);
}
const AnimatorParameter* GetParameter(const Ref<Animator>& animator, int nameHash) {
    return FindParameter(animator, nameHash, &AnimatorParameter::NameHash);
}

bool IsInState(const Ref<Animator>& animator, std::string_view stateName) {
    return animator->StateName() == stateName;
}
bool IsInState(const Ref<Animator>& animator, int stateHash) {
    // Hashes the current name anew on each call, so the given hash must come from StringToHash
    // too.
    return Animator::StringToHash(animator->StateName()) == stateHash;
}
// A normalized time of 2.25 gives a progress of 0.25 here and 2 plays below.
float GetProgress(const Ref<Animator>& animator) { return float(std::fmod(animator->NormalizedTime(), 1)); }
int GetNumTimesPlayed(const Ref<Animator>& animator) { return int(animator->NormalizedTime()); }
int GetNumTimesPlayed(const Ref<Animator>& animator, std::string_view stateName) {
    // Another state counts as 0 plays, just like the named one during its first loop.
    return IsInState(animator, stateName) ? GetNumTimesPlayed(animator) : 0;
}
float GetLength(const Ref<Animator>& animator) { return animator->Length(); }
float Length(const Ref<Animator>& animator) { return GetLength(animator); }
float TimeSinceStateStarted(const Ref<Animator>& animator) {
    // With a progress of 0.25 and a length of 2 this is 0.5, counted from the start of the current
    // loop and not of the state.
    return GetProgress(animator) * GetLength(animator);
}

float GetAnimationTime(const Ref<Animator>& animator, std::string_view clip) {
    return animator->ClipLength(clip);
}

float TimeUntilCurrentStateEnds(const Ref<Animator>& animator) {
    const double loops = animator->NormalizedTime();
    // At exactly 0 the formula below would give 0, though the whole state still lies ahead. For
    // 2.25 loops and a length of 2 it gives (3 - 2.25) * 2 = 1.5.
    if (loops == 0) return animator->Length();
    return animator->Length() * float(std::ceil(loops) - loops);   // 0 for a state that has ended
}

void Reset(const Ref<Animator>& animator) {
    animator->Play();
    // The speed stays 0 until a caller sets it again.
    animator->speed = 0;
}
