/*
 * Keeps the list of loaded bundles, in which Add lets a name stand only once, and ties each
 * bundle's end to the assets loaded from it.
 */
#include "engine/core/Bundle.hpp"
#include "engine/core/Files.hpp"

static std::vector<Ptr<Bundle>>& Loaded() {
    static auto& bundles = *new std::vector<Ptr<Bundle>>;   // never destroyed, as the assets
    return bundles;
}

Ptr<Bundle> Bundle::Add(std::string name, Archive archive) {
    if (Bundle* old = Find(name)) old->Unload();
    return Loaded().emplace_back(Ptr<Bundle>::Make(std::move(name), std::move(archive)));
}

Ptr<Bundle> Bundle::Open(std::string name, const std::string& file) {
    try {
        // The archive is read before Add runs, so a bad file leaves a loaded bundle of the same
        // name in place.
        return Add(std::move(name), Archive::Open(file));
    } catch (const std::runtime_error&) {
        return nullptr;
    }
}

Ptr<Bundle> Bundle::Open(std::string name, Bytes bytes) {
    try {
        return Add(std::move(name), Archive::FromBytes(std::move(bytes)));
    } catch (const ArchiveError&) {
        return nullptr;
    }
}

Bundle* Bundle::Find(std::string_view name) {
    for (const auto& bundle : Loaded())
        if (bundle->name == name) return bundle.get();
    return nullptr;
}

void Bundle::Unload() {
    if (!loaded) return;
    loaded = false;
    Assets::Forget(name);
    // Comes last: the list may hold the final reference, and then this object is gone.
    std::erase_if(Loaded(), [this](auto& other) { return other.get() == this; });
}

void Bundle::UnloadAll() {
    while (!Loaded().empty()) Loaded().back()->Unload();
}
