#pragma once
#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// A length of time, negative when it leads back.
struct TimeSpan {
    int64_t ms = 0;

    static constexpr TimeSpan FromSeconds(int64_t seconds) { return {seconds * 1000}; }
    constexpr int64_t WholeSeconds() const { return ms / 1000; }
    constexpr double TotalDays() const { return double(ms) / 86400000; }
    constexpr auto operator<=>(const TimeSpan&) const = default;
};

// A moment in UTC, in milliseconds since 1970. The default, the year 1, stands for "never set".
struct DateTime {
    static constexpr int64_t NEVER = -62135596800000;
    int64_t unixMs = NEVER;

    static constexpr DateTime FromUnixSeconds(int64_t seconds) { return {seconds * 1000}; }
    constexpr int64_t UnixSeconds() const { return unixMs / 1000; }
    constexpr bool IsSet() const { return unixMs != NEVER; }

    // "2026-01-31 18:30:00", or an empty text for a time that was never set. Other texts are none.
    static std::optional<DateTime> FromText(std::string_view text);
    std::string ToText() const;

    constexpr auto operator<=>(const DateTime&) const = default;
};
constexpr TimeSpan operator-(DateTime a, DateTime b) { return {a.unixMs - b.unixMs}; }
constexpr DateTime operator+(DateTime a, TimeSpan b) { return {a.unixMs + b.ms}; }
