/*
 * Turns a remaining time into text, from clock digits up to whole days. The two functions that can
 * answer in days share DAY_THRESHOLD and DaysLeft and use ToHMSTimeLeftString for shorter spans;
 * DurationText stands apart and keeps fractions of a second.
 */
#include "core/TimeSpanExtensions.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/StringExtensions.hpp"

constexpr double DAY_THRESHOLD = 2;   // days

// Hours do not wrap into days: 93903 seconds give 26:05:03. Exactly zero still gives 0:00.
std::string ToHMSTimeLeftString(TimeSpan span) {
    if (span.ms < 0) return "00";
    const int64_t left = span.WholeSeconds(), hours = left / 3600, minutes = left / 60 % 60,
                  seconds = left % 60;
    return hours > 0 ? Formatted("{0}:{1:D2}:{2:D2}", hours, minutes, seconds)
                     : Formatted("{0}:{1:D2}", minutes, seconds);
}

// The cast cuts the fraction, so 2.9 gives 2 unless the caller has rounded up, as
// ToDayLeftTimeString does.
static std::string DaysLeft(double days) {
    return TextWith("datetime_days_left_plural", "{DAYS}", std::to_string(int(days)));
}

std::string ToDayLeftTimeString(TimeSpan span) {
    return span.TotalDays() < DAY_THRESHOLD ? ToHMSTimeLeftString(span)
                                            : DaysLeft(std::ceil(span.TotalDays()));
}

std::string ToTimeLeftString(TimeSpan span) {
    const int64_t hours = span.WholeSeconds() / 3600;
    if (hours < 24) return ToHMSTimeLeftString(span);
    if (span.TotalDays() >= DAY_THRESHOLD) return DaysLeft(span.TotalDays());
    const std::string day = KivLoc::LocalizedFormattedSpan(span);
    // At 24 whole hours the rest would be zero and is left out; 38 hours pass 14 on.
    return hours == 24
               ? day
               : day + " " + KivLoc::LocalizedFormattedSpan(TimeSpan::FromSeconds((hours - 24) * 3600));
}

std::string ToHMSTimeLeftStringLocalized(TimeSpan span, std::string_view token) {
    return span.ms > 0 ? TextWith(token, "{TIME}", ToHMSTimeLeftString(span)) : "";
}

std::string DurationText(double seconds) {
    // Rounding before the split lets 0.99999999 carry into a full second.
    const int64_t ticks = std::llround(seconds * 1e7), whole = ticks / 10'000'000;
    return Formatted("{0:D2}:{1:D2}:{2:D2}.{3:D7}", whole / 3600, whole / 60 % 60, whole % 60,
                     ticks % 10'000'000);
}
