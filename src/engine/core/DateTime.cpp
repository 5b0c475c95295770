/*
 * Turns moments into a fixed UTC text of 19 characters and back. Reading checks the shape first,
 * then cuts out the numbers, and last asks the calendar whether such a day exists. Writing goes
 * through whole seconds, so milliseconds do not survive a round trip.
 */
#include "engine/core/DateTime.hpp"
#include <chrono>

using namespace std::chrono;

std::optional<DateTime> DateTime::FromText(std::string_view text) {
    if (text.empty()) return DateTime();
    constexpr std::string_view PATTERN = "0000-00-00 00:00:00";
    if (text.size() != PATTERN.size()) return std::nullopt;
    for (size_t i = 0; i < text.size(); ++i) {
        // A 0 in the pattern stands for any digit; the other characters must match exactly, so the
        // number cutter below needs no checks.
        if (PATTERN[i] == '0' ? text[i] < '0' || text[i] > '9' : text[i] != PATTERN[i]) return std::nullopt;
    }
    const auto number = [&](size_t from, size_t digits) {
        int value = 0;
        for (const char digit : text.substr(from, digits)) value = value * 10 + (digit - '0');
        return value;
    };
    const year_month_day day(year(number(0, 4)), month(unsigned(number(5, 2))),
                             std::chrono::day(unsigned(number(8, 2))));
    const int h = number(11, 2), m = number(14, 2), s = number(17, 2);
    // The calendar refuses days such as 2026-02-30.
    if (!day.ok() || h > 23 || m > 59 || s > 59) return std::nullopt;
    return FromUnixSeconds(int64_t(sys_days(day).time_since_epoch().count()) * 86400 + h * 3600 + m * 60 + s);
}

std::string DateTime::ToText() const {
    if (!IsSet()) return {};
    // Rounding down rather than towards zero keeps times before 1970 right: -1 ms becomes
    // 1969-12-31 23:59:59.
    const sys_seconds time = floor<seconds>(sys_time<milliseconds>(milliseconds(unixMs)));
    const sys_days days = floor<std::chrono::days>(time);
    const year_month_day day(days);
    const hh_mm_ss clock(time - days);
    char text[40];
    std::snprintf(text, sizeof(text), "%04d-%02u-%02u %02d:%02d:%02d", int(day.year()), unsigned(day.month()),
                  unsigned(day.day()), int(clock.hours().count()), int(clock.minutes().count()),
                  int(clock.seconds().count()));
    return text;
}
