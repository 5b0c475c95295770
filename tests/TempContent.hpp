#pragma once
#include "engine/core/Assets.hpp"
#include "engine/core/Files.hpp"
#include "tests/TempFolder.hpp"

// The content lies in an empty folder until the test ends.
class TempContent : public TempFolder {
public:
    TempContent() { Use(Path()); }
    ~TempContent() { Use(before); }

private:
    static void Use(const std::string& folder) {
        Files::SetContentFolder(folder);
        Assets::ForgetAll();   // those of the other folder
    }

    const std::string before = std::filesystem::path(Files::ResourceFolder()).parent_path();
};
