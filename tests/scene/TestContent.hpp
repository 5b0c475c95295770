#pragma once
#include "engine/core/Assets.hpp"
#include "engine/core/Files.hpp"
#include "engine/scene/Scene.hpp"
#include "tests/TempFolder.hpp"

// Packaged resources made for one test; what it loaded goes with them.
class TestContent {
public:
    TestContent() { Files::SetContentFolder(folder.Path()); }
    ~TestContent() {
        Scene::UnloadAll();
        Assets::UnloadUnused();
        Files::SetContentFolder(before);
    }
    void Write(const std::string& path, std::string_view text) {
        Files::Write(folder / ("resources/" + path), text);
    }

private:
    TempFolder folder;
    const std::string before = std::filesystem::path(Files::ResourceFolder()).parent_path();
};
