#pragma once
#include "engine/core/Ptr.hpp"
#include <string>

// What is loaded by path and shared by all who use it: textures, sounds, templates, data files. Hold it as
// Ptr<T>: a field of that type takes a path in templates and data files.
class Asset {
public:
    virtual ~Asset() = default;

    const std::string& Path() const { return path; }   // empty for one that was made at run time
    virtual void OnLoaded() {}                         // once, after its file was read

private:
    friend struct Assets;
    std::string path;
};
