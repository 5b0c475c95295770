/*
 * Keeps named texts in one map, where a later Set replaces the earlier text; the Get with a
 * fallback treats an empty text like a missing one.
 */
#include "engine/core/Settings.hpp"

static std::map<std::string, std::string, std::less<>> values;

void Settings::Set(std::string name, std::string value) { values[std::move(name)] = std::move(value); }

void Settings::Clear() { values.clear(); }

const std::string& Settings::Get(std::string_view name) {
    // Static, so that the returned reference outlives the call.
    static const std::string none;
    const auto found = values.find(name);
    return found == values.end() ? none : found->second;
}

std::string Settings::Get(std::string_view name, std::string_view otherwise) {
    const std::string& value = Get(name);
    return std::string(value.empty() ? otherwise : value);
}
