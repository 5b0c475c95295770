/*
 * Holds the list of kept downloads in memory and mirrors it in one data file. InitBundleCache has
 * to run first, as it replaces the list; adding changes only the memory until SaveBundleCache
 * writes it.
 */
#include "content/BundleCache.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Record.hpp"
#include "platform/LocalFiles.hpp"

KV_RECORD(CachedAssetInfo, void, name, hash, size)
KV_RECORD(BundleCache, void, items)

static BundleCache cache;

static std::string Path() { return Files::DataFolder() + "/cachedAssetInfo.dat"; }

void BundleCache::InitBundleCache() {
    const auto kept = LocalFiles::LoadDataFile<BundleCache>(Path(), true);
    cache = kept ? *kept : BundleCache{};
    if (!kept) SaveBundleCache();
}

// The later one of two with the same name counts.
static CachedAssetInfo* Find(const std::string& name) {
    const auto found =
        std::find_if(cache.items.rbegin(), cache.items.rend(), [&](auto& item) { return item.name == name; });
    return found == cache.items.rend() ? nullptr : &*found;
}

// Points into the list, so it is good only until the next entry is added or the list is loaded
// anew.
const CachedAssetInfo* BundleCache::GetCachedAssetInfo(const std::string& name) { return Find(name); }

void BundleCache::AddCachedAssetInfo(const std::string& name, const std::string& hash, uint64_t size) {
    CachedAssetInfo* known = Find(name);
    if (!known) known = &cache.items.emplace_back();
    *known = {name, hash, size};
}

void BundleCache::SaveBundleCache() { LocalFiles::SaveDataFile(Path(), cache, true); }
