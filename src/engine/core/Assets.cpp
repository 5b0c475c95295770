/*
 * Loads assets by path and caches them, with one cache per type. Load asks the type's cache first,
 * then finds a file on the disk or in a bundle, hands its bytes to the type's loader and stores
 * the result. All unloading goes through Drop, which takes entries out of the caches by a test.
 * Nothing here takes a lock, so calls must not overlap.
 */
#include "engine/core/Assets.hpp"
#include "engine/core/Bundle.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(Asset, void)

struct AssetKind {
    std::vector<const char*> extensions;
    std::function<std::shared_ptr<Asset>(Bytes, const std::string&)> load;
    std::map<std::string, std::shared_ptr<Asset>, std::less<>> loaded;   // none while it is being loaded
};

// Never destroyed: objects that end with the program may still hold assets.
static std::unordered_map<const TypeInfo*, AssetKind>& Kinds() {
    static auto& kinds = *new std::unordered_map<const TypeInfo*, AssetKind>;
    return kinds;
}

// Classes without a loader are data files.
static AssetKind& KindOf(const TypeInfo& type) {
    // A type seen for the first time gets an empty kind here, and its missing load shows that no
    // AddLoader came before. References into an unordered_map outlive later insertions, so Load
    // may keep this one while a loader loads other types.
    AssetKind& kind = Kinds()[&type];
    if (kind.load) return kind;
    kind.extensions = {".json"};
    kind.load = [&type](const Bytes& file, const std::string&) {
        if (!type.make) throw std::runtime_error("nothing loads a " + std::string(type.name));
        auto record = std::static_pointer_cast<Asset>(type.MakeShared());
        std::string problem;
        if (!Json::Read(AsText(file), record.get(), type, &problem)) throw std::runtime_error(problem);
        return record;
    };
    return kind;
}

void Assets::AddLoader(const TypeInfo& type, std::vector<const char*> extensions, Loader loader) {
    Kinds()[&type] = {std::move(extensions), std::move(loader), {}};
}

// An asset's file: on the disk or in a bundle.
struct AssetFile {
    std::string path;
    const Bundle* bundle = nullptr;
    const Archive::Entry* entry = nullptr;

    explicit operator bool() const { return entry || !path.empty(); }
    Bytes Read() const { return entry ? bundle->Content().Read(*entry) : Files::ReadBytes(path); }
};

static AssetFile FindFile(const AssetKind& kind, std::string_view path) {
    const size_t colon = path.find(':');
    const Bundle* bundle = colon == path.npos ? nullptr : Bundle::Find(path.substr(0, colon));
    // The order of the extensions decides when several files share a name. For "fx:HitSpark" and
    // ".png" the bundle fx is asked for "HitSpark.png"; an unknown bundle yields no file and does
    // not fall back to the disk.
    for (const char* extension : kind.extensions) {
        AssetFile file{{}, bundle};
        if (colon == path.npos) file.path = Files::FindResource(path, {extension});
        if (bundle) file.entry = bundle->Content().Find(std::string(path.substr(colon + 1)) + extension);
        if (file) return file;
    }
    return {};
}

std::shared_ptr<Asset> Assets::Load(const TypeInfo& type, std::string_view path) {
    AssetKind& kind = KindOf(type);
    if (const auto known = kind.loaded.find(path); known != kind.loaded.end()) {
        if (!known->second) Log::Error(known->first + " needs itself");
        return known->second;
    }
    const AssetFile file = FindFile(kind, path);
    if (!file) return nullptr;

    // The empty entry marks the load as running, so an asset that asks for itself on the way gets
    // none instead of recursing forever. Drop passes over such entries, which keeps place valid
    // until the load ends.
    const auto place = kind.loaded.emplace(path, nullptr).first;
    std::string fault = "is no " + std::string(type.name);
    std::shared_ptr<Asset> asset;
    try {
        asset = kind.load(file.Read(), place->first);
    } catch (const std::exception& error) {
        fault = error.what();
    }
    if (!asset) {
        Log::Error(place->first + ": " + fault);
        kind.loaded.erase(place);
        return nullptr;
    }
    asset->path = place->first;
    // Stored before OnLoaded, so that a load of the same path from there finds the asset.
    place->second = asset;
    asset->OnLoaded();
    return asset;
}

// Removes what the test accepts; the assets go last, since their ends may come back here.
template <class F> static bool Drop(F test) {
    std::vector<std::shared_ptr<Asset>> dropped;
    for (auto& [type, kind] : Kinds()) {
        std::erase_if(kind.loaded, [&](auto& entry) {
            if (!entry.second || !test(entry.first, entry.second)) return false;
            dropped.push_back(std::move(entry.second));
            return true;
        });
    }
    return !dropped.empty();
}

void Assets::UnloadUnused() {
    // A count of one means that the cache alone holds it. The passes go on until one drops
    // nothing.
    const auto isUnused = [](auto&, auto& asset) { return asset.use_count() == 1; };
    while (Drop(isUnused)) continue;   // assets hold others
}

void Assets::Unload(std::shared_ptr<Asset> asset) {
    // The parameter gives up its own share first, or the count below could never be one. From here
    // on wanted is only compared, not followed.
    const Asset* wanted = std::exchange(asset, nullptr).get();
    Drop([&](auto&, auto& loaded) { return loaded.get() == wanted && loaded.use_count() == 1; });
}

void Assets::ForgetAll() {
    Drop([](auto&, auto&) { return true; });
}

void Assets::Forget(std::string_view bundle) {
    Drop([&](const std::string& path, auto&) {
        // For the bundle "fx" this takes "fx:HitSpark" but not "fx2:HitSpark", since the colon has
        // to follow the name at once.
        return path.size() > bundle.size() && path.starts_with(bundle) && path[bundle.size()] == ':';
    });
}

int Assets::LoadedCount() {
    size_t count = 0;
    for (const auto& [type, kind] : Kinds()) count += kind.loaded.size();
    return int(count);
}
