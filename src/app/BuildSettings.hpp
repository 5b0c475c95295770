#pragma once
#include <string>

// Of this build. The API's version is in account/records/ApiRecords.hpp.
struct BuildSettings {
    static constexpr const char* VERSION = "1.0.4";
    static constexpr const char* KAVRO_VERSION = "KAVROv1.0.4";   // of the match protocol
    static constexpr int BUILD_NUMBER = 533;

    static std::string VersionString() {
        return std::string("v") + VERSION + " b" + std::to_string(BUILD_NUMBER);
    }
};
