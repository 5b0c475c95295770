#pragma once
#include "engine/core/DateTime.hpp"
#include <string>

std::string ToTimeLeftString(TimeSpan span);      // until something ends: 3 days, 1d 14h, 5:05:03, 0:45
std::string ToHMSTimeLeftString(TimeSpan span);   // 26:05:03, 5:07, 0:45; 00 once the time is over
std::string ToDayLeftTimeString(TimeSpan span);   // until something begins: two days and more are rounded up
// The text of the token with the second of them for its {TIME}; empty once no time is left.
std::string ToHMSTimeLeftStringLocalized(TimeSpan span, std::string_view token);
std::string DurationText(double seconds);   // of measurements: 00:00:01.2500000
