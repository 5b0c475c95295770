#pragma once
#include "content/KivRes.hpp"
#include "core/Event.hpp"
#include "engine/core/Bytes.hpp"

struct StaticFileInfoItem;

// What the loading screen shows.
struct BundleLoadingState {
    bool loading = false;
    std::string loadingText;
    float progress = 0;   // 0 to 1
};

// Brings the game its content: the bundle that is shipped with it, the others, the definitions and the texts from
// the device or, when the server has newer ones, from there.
class GameRes : public KivRes {
public:
    using Texts =
        std::unordered_map<std::string, std::string>;   // the files of an archive, without extension

    static inline BundleLoadingState bundleLoadingState;
    static inline Event<KivBundle&> OnAssetBundleLoaded;   // also of one that could not be loaded
    // Reads the definition files. It may throw: the archive then counts as not loaded.
    static inline std::function<void(const Texts&)> loadDefinitions;

    // The server's list of its files, as it was at the version check.
    static void InitializeStaticFileInfo(const std::vector<StaticFileInfoItem>& items);
    static const StaticFileInfoItem* GetStaticFileInfo(const std::string& name);
    // Whether a file that we know has changed since.
    static bool AreAssetsDifferent(const std::vector<StaticFileInfoItem>& items);

    static Routine LoadDefaultAssetBundlesCR(BundleCallback onBundleLoaded);
    static Routine LoadBundleFromDiskBakedCR(eAssetBundleType type,
                                             BundleCallback onFinished);   // shipped with the game
    static void LoadAssetBundlesAsync();                                   // all others, one after the other
    static Routine LoadAllAssetBundlesCR();
    static Routine LoadBundleFromCacheOrWebCR(eAssetBundleType type);
    static bool CanSpawnProjectiles() { return IsBundleLoaded(eAssetBundleType::fx); }

    static Routine LoadDefsCR(std::function<void(bool loaded)> completeCallback);
    static Routine LoadLocCR();

    // The files of a packed archive that end so. Throws when it is broken.
    static Texts Unpack(const Bytes& packed, std::string_view extension);
    static Bytes Pack(const Texts& texts, std::string_view extension);   // equal texts give equal bytes

    // What the build has packed, without a server: for tools and tests.
    static void EditorLoadDefsFromDisk();
    static void EditorLoadLocFromDisk();
};
