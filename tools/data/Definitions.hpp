#pragma once
#include "Problems.hpp"
#include <memory>
#include <unordered_map>

struct TypeInfo;

// One file of assets/definitions, read into the class of its name.
struct DefinitionFile {
    std::string path;
    const TypeInfo* type;
    std::shared_ptr<void> content;

    // As the game and other servers read it: all keys, and enumerations as numbers.
    std::string Write() const;
};

std::vector<DefinitionFile> ReadDefinitions(const std::string& folder, Problems& problems);

// Loads the files as the game does and lets their records check themselves.
void CheckRules(const std::vector<DefinitionFile>& files, Problems& problems);
