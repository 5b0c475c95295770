#pragma once
#include <compare>
#include <cstdint>

// A moment in UTC, in milliseconds since 1970. The default, the year 1, stands for "never set".
struct DateTime {
    static constexpr int64_t NEVER = -62135596800000;
    int64_t unixMs = NEVER;

    static constexpr DateTime FromUnixSeconds(int64_t seconds) { return {seconds * 1000}; }
    constexpr int64_t UnixSeconds() const { return unixMs / 1000; }
    constexpr bool IsSet() const { return unixMs != NEVER; }
    constexpr auto operator<=>(const DateTime&) const = default;
};
