#pragma once
#include "core/NumberExtensions.hpp"
#include "engine/audio/Mixer.hpp"

// An exposed volume as a factor instead of decibels. One that the mixer lacks reads as 1.
inline void SetVolumeLinear(Mixer& mixer, const std::string& parameter, float volume) {
    mixer.SetFloat(parameter, LinearToDBVolume(volume));
}

inline float GetVolumeLinear(const Mixer& mixer, const std::string& parameter) {
    float decibels = 0;
    return mixer.GetFloat(parameter, decibels) ? DBToLinearVolume(decibels) : 1;
}
