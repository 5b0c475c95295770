#pragma once
#include "engine/core/Files.hpp"
#include "tests/TempFolder.hpp"

// The content lies in an empty folder until the test ends.
class TempContent : public TempFolder {
public:
    TempContent() { Files::SetContentFolder(Path()); }
    ~TempContent() { Files::SetContentFolder(before); }

private:
    const std::string before = std::filesystem::path(Files::ResourceFolder()).parent_path();
};
