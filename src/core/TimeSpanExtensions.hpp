#pragma once
#include "engine/core/DateTime.hpp"
#include <string>

std::string ToHMSTimeLeftString(TimeSpan span);   // 26:05:03, 5:07, 0:45; 00 once the time is over
std::string ToDayLeftTimeString(TimeSpan span);   // the days, rounded up, while there are two or more
