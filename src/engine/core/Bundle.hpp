#pragma once
#include "engine/core/Archive.hpp"
#include "engine/core/Assets.hpp"

// A package of assets that comes and goes as a whole: a tar archive with files named as resources are.
class Bundle {
public:
    // None when the file or the bytes are no bundle. One of the same name is unloaded first.
    static Ptr<Bundle> Open(std::string name, const std::string& file);
    static Ptr<Bundle> Open(std::string name, Bytes bytes);
    static Bundle* Find(std::string_view name);   // among the loaded ones

    const std::string name;
    bool IsLoaded() const { return loaded; }

    template <class T> Ptr<T> Load(std::string_view asset) const {
        return loaded ? Assets::Load<T>(name + ':' + std::string(asset)) : nullptr;
    }

    // Its assets are forgotten with it; those still held by somebody live until they are dropped.
    void Unload();
    static void UnloadAll();

    const Archive& Content() const { return archive; }

    Bundle(std::string name, Archive archive) : name(std::move(name)), archive(std::move(archive)) {}

private:
    static Ptr<Bundle> Add(std::string name, Archive archive);
    Archive archive;
    bool loaded = true;
};
