#pragma once
#include "definitions/DefManager.hpp"
#include "definitions/Definitions.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/DateTime.hpp"

// Definition files by name, gone again at the end of the test.
struct LoadedDefinitions {
    LoadedDefinitions(std::initializer_list<KivDefinition::Texts::value_type> texts) { LoadJSONDefs(texts); }
    explicit LoadedDefinitions(const KivDefinition::Texts& texts) { LoadJSONDefs(texts); }
    ~LoadedDefinitions() { LoadJSONDefs({}); }
    LoadedDefinitions(const LoadedDefinitions&) = delete;
};

// Until the next frame.
inline void SetDeviceTime(std::string_view text) {
    Clock::UseFixedStep(DateTime::FromText(text).value().unixMs - int64_t(Clock::realtime * 1000));
}
