/*
 * Turns numbers into texts for players and does small sums on ranges, pixels, angles and volumes.
 * Localized expects a text with commas between groups and a point before decimals, as Formatted
 * writes it, and swaps these signs for those of the current language. ToMegabytes does without
 * that step.
 */
#include "core/NumberExtensions.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/KivLogger.hpp"
#include "core/ListExtensions.hpp"
#include "engine/anim/Animator.hpp"

// Some signs hold a blank that no line ends at.
struct NumberSigns {
    std::string_view group = ",", point = ".", percent = "%";
    int groupedFrom = 4;   // digits
};

static NumberSigns SignsOf(eKivLocLanguage language) {
    using enum eKivLocLanguage;
    switch (language) {
    case French:
    case Russian: return {"\u00A0", ",", "\u00A0%"};
    case German: return {".", ",", "\u00A0%"};
    case Spanish: return {".", ",", "\u00A0%", 5};
    case Italian: return {".", ",", "%", 5};
    case Portuguese: return {".", ","};
    default: return {};
    }
}

std::string Localized(std::string_view number) {
    const NumberSigns signs = SignsOf(KivLoc::currentLanguage);
    const auto whole = number.substr(0, number.find('.'));
    // Digits alone count, not signs or commas: in Spanish 1,234 has four, less than 5, and becomes
    // 1234, while 12,345 becomes 12.345.
    const bool isGrouped =
        std::ranges::count_if(whole, [](char c) { return c >= '0' && c <= '9'; }) >= signs.groupedFrom;
    std::string text;
    for (const char c : number) {
        if (c == '.')
            text += signs.point;
        else if (c == '%')
            text += signs.percent;
        else if (c != ',')
            text += c;
        else if (isGrouped)
            text += signs.group;
    }
    return text;
}

std::string ToCommaString(int64_t amount) { return Localized(Formatted("{0:n0}", amount)); }
std::string PlusMinusString(int64_t amount) { return (amount >= 0 ? "+" : "") + ToCommaString(amount); }

int WrapInt(int value, int min, int max) {
    if (max < min) throw std::invalid_argument("Nothing to wrap into");
    // In 64 bits, since the range from INT_MIN to INT_MAX holds more values than an int can count.
    const int64_t span = int64_t(max) - min + 1;
    // % keeps the sign of its left side, so span is added once more: -1 in 0 to 4 gives -1, then
    // 4.
    return int(min + ((int64_t(value) - min) % span + span) % span);
}

bool IsAnimatorName(int hash, std::string_view name) { return hash == Animator::StringToHash(name); }

std::string_view ToRomanNumerals(int amount) {
    static constexpr std::array romanNumerals{"",   "I",   "II",   "III", "IV", "V",
                                              "VI", "VII", "VIII", "IX",  "X",  "X+"};
    return GetValueClampedAt(romanNumerals, amount);
}

std::string ToMegabytes(int64_t bytes) {
    return bytes < 0 ? Formatted("{0} B", bytes) : ToMegabytes(uint64_t(bytes));
}

std::string ToMegabytes(uint64_t bytes) {
    constexpr std::array UNITS{"B", "KB", "MB", "GB", "TB"};
    size_t unit = 0;
    for (; bytes >= 1024 && unit + 1 < UNITS.size(); ++unit) bytes /= 1024;
    return Formatted("{0:0.#} {1}", bytes, UNITS[unit]);
}

float RoundToNearestPixel(float value, float pixelsPerUnit) {
    return std::nearbyint(value * pixelsPerUnit) / pixelsPerUnit;
}
float ClampAngle(float value, float angleClamp) { return std::nearbyint(value / angleClamp) * angleClamp; }

float RoundToInterval(float value, float interval) {
    const float rest = std::fmod(value, interval);
    return value - rest + ClampAngle(rest, interval);
}

int64_t ToInt64(float value) {
    // -2^63 fits an int64_t but 2^63 does not, hence >= and <. NaN fails both tests, is logged and
    // ends as INT64_MIN.
    if (value >= -0x1p63f && value < 0x1p63f) return std::llrint(value);
    KivLogger::LogError("{0} is outside the range of the Int64 type.", value);
    return value >= 0 ? INT64_MAX : INT64_MIN;
}

Vec2 AngleToDirection(float degrees) {
    return {std::sin(degrees * DEG_TO_RAD), std::cos(degrees * DEG_TO_RAD)};
}

float WrapAngle(float degrees) {
    const float rest = std::fmod(degrees, 360.0f);
    // A tiny negative rest plus 360 rounds to 360 itself as a float; the second fmod makes that 0.
    return rest < 0 ? std::fmod(rest + 360, 360.0f) : rest;
}

float DBToLinearVolume(float decibels) { return std::pow(10.0f, decibels / 20); }
// The floor keeps log10 away from 0, where it would be minus infinity.
float LinearToDBVolume(float volume) { return 20 * std::log10(std::max(volume, 0.0001f)); }
std::string ToStringFriendly(float value) { return Localized(Formatted("{0:0.00}", value)); }
