#pragma once
#include "engine/core/DateTime.hpp"

// Dates of definition files, all of them UTC. One that cannot be read ends the loading: std::runtime_error.
DateTime ReadDate(std::string_view text);                             // 2026-01-31 18:30:00; empty: never set
DateTime ReadDate(std::string_view day, int hour, int minutes = 0);   // 2026-01-31
DateTime ReadDate(std::string_view day, std::string_view time);       // 2026-01-31 and 18:30:00
bool IsDate(std::string_view text);                                   // 2026-01-31 18:30:00
bool IsDay(std::string_view text);                                    // 2026-01-31

// Of this device; a game knows the server's as KivApiServer::CurrentDateTime. Rules that the server uses too take the
// time as an argument.
DateTime UtcNow();
