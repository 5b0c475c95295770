#pragma once
#include "core/KivRandom.hpp"
#include "engine/core/DateTime.hpp"
#include <string>

// Texts for players go by the game's language, those for files and logs by Formatted alone.
std::string Localized(std::string_view number);   // 1,234.5% becomes 1.234,5 % in German
std::string ToCommaString(int64_t amount);        // 1,234,567
std::string PlusMinusString(int64_t amount);      // +1,234 and -1,234; 0 is +0

inline DateTime UnixTimeSecondsToDateTime(int64_t seconds) { return DateTime::FromUnixSeconds(seconds); }
inline float RandFlip(float value) { return KivRandom::Bool() ? value : -value; }

int WrapInt(int value, int min, int max);   // both ends included
inline bool InRange(int i, int min, int max) { return i >= min && i < max; }
bool IsAnimatorName(int hash, std::string_view name);
std::string_view ToRomanNumerals(int amount);   // nothing below 1, X+ above 10
std::string ToMegabytes(int64_t bytes);         // whole units: 1536 gives 1 KB
std::string ToMegabytes(uint64_t bytes);

// Halves go to the even neighbour, but those of RoundToInterval towards 0.
float RoundToNearestPixel(float value, float pixelsPerUnit);
float ClampAngle(float value, float angleClamp);   // the nearest multiple
float RoundToInterval(float value, float interval);
int64_t ToInt64(float value);   // beyond the range: logged, and the nearest end

Vec2 AngleToDirection(float degrees);   // as on a compass: 0 is +y, 90 is +x
float WrapAngle(float degrees);         // into [0, 360)
inline float Inverse01(float value) { return Clamp01(1 - value); }
float DBToLinearVolume(float decibels);
float LinearToDBVolume(float volume);   // -80 at the least
constexpr Vec2 V2(float value) { return Vec2(value); }
constexpr Vec3 V3(float value) { return Vec3(value); }
std::string ToStringFriendly(float value);   // 1.50
