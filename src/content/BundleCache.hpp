#pragma once
#include <cstdint>
#include <string>
#include <vector>

struct CachedAssetInfo {
    std::string name;   // as the server lists it: "bundles/android/music", "data.tar.gz"
    std::string hash;   // MD5 of the file
    uint64_t size = 0;
};

// Which downloaded files the device keeps, from one run to the next.
struct BundleCache {
    std::vector<CachedAssetInfo> items;

    static void InitBundleCache();   // a missing or damaged list begins anew
    static const CachedAssetInfo* GetCachedAssetInfo(const std::string& name);
    static void AddCachedAssetInfo(const std::string& name, const std::string& hash, uint64_t size);
    static void SaveBundleCache();
};
