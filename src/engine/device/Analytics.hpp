#pragma once
#include "engine/core/Value.hpp"
#include <map>

enum class eAnalyticsResult { Ok, NotInitialized, AnalyticsDisabled, TooManyRequests, InvalidData };

// Counts what players do. The stand-in logs the event and answers the result that the setting "analytics" names.
struct Analytics {
    using Parameters = std::map<std::string, Value>;
    static eAnalyticsResult CustomEvent(std::string_view name, const Parameters& parameters = {});
};
