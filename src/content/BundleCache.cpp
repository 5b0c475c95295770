#include "content/BundleCache.hpp"
#include "core/KivLogger.hpp"
#include "core/StringCipher.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(CachedAssetInfo, void, name, hash, size)
KV_RECORD(BundleCache, void, items)

static BundleCache cache;

static std::string Path() { return Files::DataFolder() + "/cachedAssetInfo.dat"; }

void BundleCache::Load() {
    cache = {};
    if (!Files::Exists(Path())) return;
    try {
        std::string problem;
        if (!Json::Read(DecryptString(Files::ReadText(Path())), cache, &problem))
            throw std::runtime_error(problem);
    } catch (const std::exception& error) {
        KivLogger::LogError("{0}: {1}. Everything is downloaded again", Path(), error.what());
        cache = {};
    }
}

// The later one of two with the same name counts.
static CachedAssetInfo* Find(const std::string& name) {
    const auto found =
        std::find_if(cache.items.rbegin(), cache.items.rend(), [&](auto& item) { return item.name == name; });
    return found == cache.items.rend() ? nullptr : &*found;
}

const CachedAssetInfo* BundleCache::GetCachedAssetInfo(const std::string& name) { return Find(name); }

void BundleCache::AddCachedAssetInfo(const std::string& name, const std::string& hash, uint64_t size) {
    CachedAssetInfo* known = Find(name);
    if (!known) known = &cache.items.emplace_back();
    *known = {name, hash, size};
}

void BundleCache::Save() { Files::Write(Path(), EncryptString(Json::Write(cache))); }
