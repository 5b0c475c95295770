#pragma once
#include "content/GameRes.hpp"
#include "definitions/Definitions.hpp"

// The definitions that the build has packed, gone again at the end of the test.
struct PackedDefinitions {
    PackedDefinitions() {
        GameRes::loadDefinitions = &LoadJSONDefs;
        GameRes::EditorLoadDefsFromDisk();
        GameRes::loadDefinitions = nullptr;
    }
    ~PackedDefinitions() { LoadJSONDefs({}); }
    PackedDefinitions(const PackedDefinitions&) = delete;
};
