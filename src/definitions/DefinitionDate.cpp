/*
 * Turns date texts into DateTime; the overloads that take parts build the full text first, so one
 * parser decides for them all.
 */
#include "definitions/DefinitionDate.hpp"
#include "core/Formatted.hpp"
#include "engine/core/Clock.hpp"
#include <stdexcept>

DateTime ReadDate(std::string_view text) {
    if (const auto date = DateTime::FromText(text)) return *date;
    throw std::runtime_error(Formatted("\"{0}\" is no date like 2026-01-31 18:30:00", text));
}

DateTime ReadDate(std::string_view day, int hour, int minutes) {
    // Hour 9 and minute 5 become "09:05:00", since D2 pads with a zero.
    return ReadDate(Formatted("{0} {1:D2}:{2:D2}:00", day, hour, minutes));
}

DateTime ReadDate(std::string_view day, std::string_view time) {
    return ReadDate(Formatted("{0} {1}", day, time));
}

// Empty is no date here, though ReadDate takes it.
bool IsDate(std::string_view text) { return !text.empty() && DateTime::FromText(text); }
bool IsDay(std::string_view text) { return IsDate(std::string(text) + " 00:00:00"); }

DateTime UtcNow() { return {Clock::UnixMs()}; }
