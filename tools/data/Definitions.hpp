#pragma once
#include "Problems.hpp"
#include <map>

struct TypeInfo;

// The files of assets/definitions, read by the game's own classes.
class Definitions {
public:
    Definitions(const std::string& folder, Problems& problems);

    // As the game and other servers read them: all keys, and enumerations as numbers.
    std::map<std::string, std::string> Write() const;

    struct File {
        const TypeInfo* type;
        std::shared_ptr<void> content;
    };
    std::vector<File> files;

private:
    void CheckRounds(Problems& problems) const;
};
