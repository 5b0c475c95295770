#pragma once
#include "content/KivRes.hpp"
#include "core/Event.hpp"
#include "engine/core/Bytes.hpp"
#include "engine/core/Log.hpp"

struct StaticFileInfoItem;

enum class eTextEncoding { Ascii, Utf8 };   // in ASCII a byte above 127 reads as "?"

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
    // The files of an archive, without extension.
    using Texts = std::unordered_map<std::string, std::string>;
    using UseTexts = std::function<void(const Texts&)>;

    static inline BundleLoadingState bundleLoadingState;
    static inline Event<KivBundle&> OnAssetBundleLoaded;   // also of one that could not be loaded
    // Reads the definition files. It may throw: the archive then counts as not loaded.
    static inline UseTexts loadDefinitions;

    // The server's list of its files, as it was at the version check.
    static void InitializeStaticFileInfo(const std::vector<StaticFileInfoItem>& items);
    static const StaticFileInfoItem* GetStaticFileInfo(const std::string& name);
    // Whether a file that we know has changed since.
    static bool AreAssetsDifferent(const std::vector<StaticFileInfoItem>& items);

    // A file's key is its name on the server. The addresses are KivApiServer's; each download goes through all of them.
    static std::string GetBundlePath(std::string_view platformFolder, std::string_view bundleName);
    static std::string GetBundleStaticURL(std::string_view key);   // empty when no address is left
    static bool HasStaticURLS();
    static bool SwitchToNextStaticURL();   // false after the last
    static void ResetStaticURLS();

    static Routine LoadDefaultAssetBundlesCR(BundleCallback onBundleLoaded);
    // From what is shipped with the game.
    static Routine LoadBundleFromDiskBakedCR(eAssetBundleType type, BundleCallback onFinished);
    // All others that are not there, one after the other.
    static Routine LoadAllAssetBundlesCR(eLogLevel failure);
    static Routine LoadBundleFromCacheOrWebCR(eAssetBundleType type, eLogLevel failure = eLogLevel::Error);
    static bool CanSpawnProjectiles() { return IsBundleLoaded(eAssetBundleType::fx); }

    // One archive of texts. Where `processDataCallback` throws, the next address is asked.
    static Routine LoadDataFileLocallyOrDownloadCR(std::string filename, std::string contentExtension,
                                                   eTextEncoding encoding, UseTexts processDataCallback,
                                                   std::function<void(bool loaded)> completeCallback);
    static Routine LoadDefsCR(std::function<void(bool loaded)> completeCallback);
    static Routine LoadLocCR();

    // The files of a packed archive that end so. Throws when it is broken.
    static Texts ReadDataFromTarGzFile(const Bytes& packed, eTextEncoding encoding,
                                       std::string_view extension);
    static Bytes Pack(const Texts& texts, std::string_view extension);   // equal texts give equal bytes

    // What the build has packed, without a server: for tools and tests.
    static void EditorLoadDefsFromDisk();
    static void EditorLoadLocFromDisk();
};
