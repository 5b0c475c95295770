#pragma once
#include "engine/core/Assets.hpp"
#include "engine/scene/Scene.hpp"
#include "tests/TempContent.hpp"

// Packaged resources made for one test; what it loaded goes with them.
class TestContent {
public:
    ~TestContent() {
        Scene::UnloadAll();
        Assets::UnloadUnused();
    }
    void Write(const std::string& path, std::string_view text) {
        Files::Write(folder / ("resources/" + path), text);
    }

private:
    TempContent folder;
};
