/*
 * Writes each event to the log as one line, such as "Analytics: level_up level=3", and returns the
 * result named by the setting "analytics", or Ok when it names none.
 */
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/device/Analytics.hpp"

KV_ENUM(eAnalyticsResult, Ok, NotInitialized, AnalyticsDisabled, TooManyRequests, InvalidData)

eAnalyticsResult Analytics::CustomEvent(std::string_view name, const Parameters& parameters) {
    std::string line = "Analytics: " + std::string(name);
    for (const auto& [key, value] : parameters) line += " " + key + "=" + value.ToString();
    Log::Info(line);
    return ValueOf<eAnalyticsResult>(Settings::Get("analytics")).value_or(eAnalyticsResult::Ok);
}
