#pragma once
#include "core/KivRandom.hpp"
#include "engine/core/DateTime.hpp"
#include <string>

std::string ToCommaString(int64_t amount);     // 1,234,567
std::string PlusMinusString(int64_t amount);   // +1,234 and -1,234; 0 is +0

inline DateTime UnixTimeSecondsToDateTime(int64_t seconds) { return DateTime::FromUnixSeconds(seconds); }
inline float RandFlip(float value) { return KivRandom::Bool() ? value : -value; }
