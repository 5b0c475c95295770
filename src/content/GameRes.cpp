/*
 * Brings asset bundles and packed text archives from the device or the server.
 * InitializeStaticFileInfo first supplies the server's list; without an entry there, no kept copy
 * counts as current. ContentFile compares a kept file with that list, DownloadCR walks the
 * server's addresses, and a callback decides whether the received bytes will do. Bundles go
 * through BundleLoad and archives through UseKept and UseDownloaded, and both try to store what
 * they could use for the next run.
 */
#include "content/GameRes.hpp"
#include "account/KivApiServer.hpp"
#include "account/records/ApiRecords.hpp"
#include "content/BundleCache.hpp"
#include "content/KivLoc.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivLogger.hpp"
#include "core/RoutineHost.hpp"
#include "core/StringExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "engine/core/Bundle.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Gzip.hpp"
#include "engine/core/WebRequest.hpp"
#include "platform/KivPlatform.hpp"
#include <map>

// With STALL_SECONDS this bounds a dead address: 5 attempts of 30 seconds without a byte make 150
// seconds before the next one is tried.
constexpr int ATTEMPTS = 5;           // at one address
constexpr float STALL_SECONDS = 30;   // without a new byte
constexpr const char* DEFINITIONS = "data.tar.gz";
constexpr const char* LANGUAGES = "localization.tar.gz";
constexpr const char* BUNDLE_FAILURE = "Bundle Load Error. url '{0}' attempt {1}: progressTimedOut {2}, "
                                       "request.isNetworkError {3}, request.isHttpError {4}, error: '{5}'\n";
constexpr const char* ARCHIVE_FAILURE = "error loading URL:'{0}' attempt {1}, progressTimedOut {2}, "
                                        "isNetworkError: {3}, isHttpError: {4}, error: '{5}'\n";

static std::unordered_map<std::string, StaticFileInfoItem> staticFiles;

// Of two items with the same name the first counts, as emplace leaves an existing entry alone. An
// empty list is logged and leaves no entries, so kept files are no longer taken as current.
void GameRes::InitializeStaticFileInfo(const std::vector<StaticFileInfoItem>& items) {
    staticFiles.clear();
    if (items.empty()) KivLogger::LogError("KivRes::InitializeStaticFileInfo - items=null");
    for (const auto& item : items) staticFiles.emplace(item.name, item);
}

const StaticFileInfoItem* GameRes::GetStaticFileInfo(const std::string& name) {
    const auto found = staticFiles.find(name);
    return found == staticFiles.end() ? nullptr : &found->second;
}

// Compares new items with the stored list, so it has to be asked before InitializeStaticFileInfo
// takes them in. A name the stored list lacks is no difference; a known one whose entry has
// changed is.
bool GameRes::AreAssetsDifferent(const std::vector<StaticFileInfoItem>& items) {
    return std::ranges::any_of(items, [](const StaticFileInfoItem& item) {
        const StaticFileInfoItem* known = GetStaticFileInfo(item.name);
        return known && *known != item;
    });
}

std::string GameRes::GetBundlePath(std::string_view platformFolder, std::string_view bundleName) {
    return Formatted("bundles/{0}/{1}", platformFolder, bundleName);
}

std::string GameRes::GetBundleStaticURL(std::string_view key) {
    return HasStaticURLS() ? Formatted("{0}/{1}", KivApiServer::CurrentStaticDataUrl(), key) : "";
}

bool GameRes::HasStaticURLS() { return KivApiServer::HasStaticURLS(); }
bool GameRes::SwitchToNextStaticURL() { return KivApiServer::NextStaticURL(); }
void GameRes::ResetStaticURLS() { KivApiServer::ResetStaticURLIndex(); }

// A file that the server hands out and the device keeps. `key` is its name on the server.
struct ContentFile {
    std::string key, path;

    ContentFile(std::string key, const std::string& name)
        : key(std::move(key)), path(Files::DataFolder() + "/" + name) {}

    // Compares the two lists and looks whether the file is there, without reading it; a name
    // missing from either list means no. KeptBytes checks the content itself.
    bool IsCurrent() const {
        const StaticFileInfoItem* newest = GameRes::GetStaticFileInfo(key);
        const CachedAssetInfo* kept = BundleCache::GetCachedAssetInfo(key);
        return newest && kept && kept->hash == newest->hash && kept->size == newest->size &&
               Files::Exists(path);
    }

    // Takes the hash from outside so that BundleLoad::Take, which also logs and stores it, works
    // it out once. A file the server doesn't list is not the newest.
    bool IsNewest(const Bytes& bytes, const std::string& hash) const {
        const StaticFileInfoItem* newest = GameRes::GetStaticFileInfo(key);
        return newest && newest->size == bytes.size() && newest->hash == hash;
    }

    // Those of the kept file, when they are the newest. Throws FileError.
    std::optional<Bytes> KeptBytes() const {
        if (!IsCurrent()) return std::nullopt;
        Bytes bytes = Files::ReadBytes(path);
        // The list may say what the file no longer holds, so the bytes are measured and hashed
        // again.
        if (!IsNewest(bytes, KivRes::GetMD5Hash(bytes))) return std::nullopt;
        return bytes;
    }

    // Throws FileError. The file first: a list that is older than it only costs another download.
    void Keep(const Bytes& bytes, const std::string& hash) const {
        Files::Write(path, bytes);
        BundleCache::AddCachedAssetInfo(key, hash, bytes.size());
        BundleCache::SaveBundleCache();
    }
};

// Where the server has that file. Read at once: other downloads move the current address on meanwhile.
static std::vector<std::string> AddressesOf(const std::string& key) {
    std::vector<std::string> urls;
    // Walks the shared address index to its end and back without a yield, so no other routine sees
    // it in between. Addresses A and B give A/key and B/key, in that order.
    for (GameRes::ResetStaticURLS(); GameRes::HasStaticURLS(); GameRes::SwitchToNextStaticURL())
        urls.push_back(GameRes::GetBundleStaticURL(key));
    GameRes::ResetStaticURLS();
    return urls;
}

// Asks one address after the other, each in several attempts, until `use` takes what one of them has.
struct Download {
    // A reference, like the log below: both must live until DownloadCR is done.
    const ContentFile& file;
    // True ends the download; false gives up this address and goes on to the next.
    std::function<bool(Bytes bytes, const std::string& url, int failedAttempts)> use;
    const char* failure;   // the line for an attempt: address, number, the three kinds of failure, error
    int firstAttempt;      // the number of the first one in these lines
    std::string& log;
    float* progress = nullptr;   // 0 to 1
    std::vector<std::string> urls = AddressesOf(file.key);
};

// Counts an error or a stall as a failed attempt and tries the same address again; bytes that
// `use` refuses move on at once. The shared address is advanced only while it is still this one,
// so two downloads that give up on the same address advance it once.
static Routine DownloadCR(Download* download) {   // the caller's, which waits for this
    for (const std::string& url : download->urls) {
        int failed = 0;
        while (failed < ATTEMPTS) {
            WebRequest request = WebRequest::Get(url);
            float progress = 0;
            for (float stalled = 0; !request.IsDone() && stalled < STALL_SECONDS;) {
                co_yield NextFrame{};
                // Compared before the new value is stored below. A slow download that keeps moving
                // starts the count again and has no total limit.
                stalled = request.Progress() == progress ? stalled + RoutineHost::dt : 0;
                progress = request.Progress();
                if (download->progress) *download->progress = progress;
            }
            if (request.IsDone() && request.Error().empty()) {
                if (download->use(request.TakeBody(), url, failed)) co_return;
                break;   // the same address has the same file
            }
            if (download->progress) *download->progress = 0;
            // failed++ both numbers this line and counts the attempt: from a firstAttempt of 1 the
            // five lines read 1 to 5, from 0 they read 0 to 4.
            download->log +=
                Formatted(download->failure, url, download->firstAttempt + failed++, !request.IsDone(),
                          request.IsNetworkError(), request.IsHttpError(), request.Error());
        }
        if (failed == ATTEMPTS)
            download->log += Formatted("reached max retry count of {0}, switching urls\n", ATTEMPTS);
        // What is loaded without attempts, like pictures of news, asks an address that works.
        if (GameRes::GetBundleStaticURL(download->file.key) == url) GameRes::SwitchToNextStaticURL();
    }
}

Routine GameRes::LoadDefaultAssetBundlesCR(BundleCallback onBundleLoaded) {
    bundleLoadingState.loading = true;
    co_yield LoadBundleFromDiskBakedCR(eAssetBundleType::defaults, onBundleLoaded);
    bundleLoadingState.loading = false;
}

// Opens a bundle from the streaming folder, with no list, hash or download. The callback comes on
// failure too, so it has to look at the state or the content.
Routine GameRes::LoadBundleFromDiskBakedCR(eAssetBundleType type, BundleCallback onFinished) {
    const Stopwatch watch;
    KivBundle& bundle = GetBundle(type);
    bundle.state = eAssetState::Loading;
    co_yield NextFrame{};
    bundle.content = Bundle::Open(bundle.name, Files::StreamingFolder() + "/" + bundle.name);
    bundle.state = bundle.content ? eAssetState::Loaded : eAssetState::NotLoaded;
    Log::Write(bundle.content ? eLogLevel::Info : eLogLevel::Error,
               Formatted("[KivRes] ==> {0} loading (baked) bundle '{1}' in {2}",
                         bundle.content ? "Succeeded" : "Failed", bundle.name,
                         DurationText(watch.ElapsedSeconds())));
    SafeInvoke(onFinished, bundle);
}

// Skips what is loaded, so it can be called again after a failure, and one failed bundle doesn't
// keep the next from being tried. `failure` is the level at which failures are logged.
Routine GameRes::LoadAllAssetBundlesCR(eLogLevel failure) {
    for (int type = 0; type < int(eAssetBundleType::count); ++type)
        if (!IsBundleLoaded(eAssetBundleType(type)))
            co_yield LoadBundleFromCacheOrWebCR(eAssetBundleType(type), failure);
}

// Brings one bundle from the device or the server, and notes what happened on the way.
struct BundleLoad {
    KivBundle& bundle;
    ContentFile file;
    std::string log{};

    // Content that is still empty afterwards sends the caller on to the download; a file error is
    // noted in the log, not passed on.
    void OpenKept() {
        try {
            if (file.KeptBytes()) bundle.content = Bundle::Open(bundle.name, file.path);
        } catch (const FileError& error) {
            log += Formatted("{0}\n", error.what());
        }
        log += bundle.content
                   ? "Loaded cached bundle!\n"
                   : Formatted("Problem loading \"{0}\" from local disk. Trying download instead\n",
                               bundle.name);
    }

    // Returns true when the bundle is open, which ends the download. A listed file must match in
    // size and hash: 1000 bytes listed and 900 received are refused. A file without an entry has
    // only to open.
    bool Take(const Bytes& bytes, const std::string& url, int failedAttempts) {
        const std::string hash = KivRes::GetMD5Hash(bytes);
        if (const auto* listed = GameRes::GetStaticFileInfo(file.key);
            listed && !file.IsNewest(bytes, hash)) {
            log += Formatted("Failed verification of '{0}' (Static Size/Hash: {1}/{2}. Bundle Size/Hash "
                             "{3}/{4}) on attempt {5}\n",
                             url, listed->size, listed->hash, bytes.size(), hash, failedAttempts);
            return false;
        }
        // What is no bundle must not replace a good one. From the disk it is read piece by piece.
        bundle.content = Bundle::Open(bundle.name, bytes);
        // When writing fails, the bundle opened from memory stays in use and still counts as a
        // success.
        if (bundle.content && Keep(bytes, hash, failedAttempts))
            bundle.content = Bundle::Open(bundle.name, file.path);
        if (!bundle.content)
            log +=
                Formatted("Unexpected problem loading \"{0}\" download, assetBundle == null on attempt {1}\n",
                          bundle.name, failedAttempts);
        return bool(bundle.content);
    }

private:
    bool Keep(const Bytes& bytes, const std::string& hash, int failedAttempts) {
        try {
            file.Keep(bytes, hash);
            return true;
        } catch (const FileError& error) {
            const std::string problem =
                Formatted("Error writing bundle '{0}' to path '{1}' (or cache) to disk on attempt {2}: {3}\n",
                          bundle.name, file.key, failedAttempts, error.what());
            KivLogger::LogError("[LoadBundleFromCacheOrWebCR] => {0}", problem);
            log += problem;
            return false;
        }
    }
};

// Tries the kept file, then the server. `load` and `download` live in this routine's frame, and
// DownloadCR works on them while this routine waits. OnAssetBundleLoaded is called in either case,
// and the state tells the outcome.
Routine GameRes::LoadBundleFromCacheOrWebCR(eAssetBundleType type, eLogLevel failure) {
    const Stopwatch watch;
    KivBundle& bundle = GetBundle(type);
    bundle.state = eAssetState::Loading;
    bundleLoadingState.loadingText = KivLoc::GetText("bundle_loading_" + std::to_string(int(type)));
    bundleLoadingState.progress = 0;

    BundleLoad load{bundle,
                    {GetBundlePath(KivPlatform::Instance().GetPlatformFolder(), bundle.name), bundle.name}};
    if (load.file.IsCurrent()) {
        co_yield NextFrame{};
        load.OpenKept();
    }
    if (!bundle.content) {
        bundleLoadingState.loading = true;
        Download download{load.file,      std::bind_front(&BundleLoad::Take, &load),
                          BUNDLE_FAILURE, 1,
                          load.log,       &bundleLoadingState.progress};
        co_yield DownloadCR(&download);
        if (!bundle.content)
            load.log +=
                Formatted("No more static URLs to download from ({0})\n", download.urls.empty() ? 1 : 2);
        bundleLoadingState.loading = false;
    }

    bundleLoadingState.progress = 1;
    bundle.state = bundle.content ? eAssetState::Loaded : eAssetState::NotLoaded;
    Log::Write(bundle.content ? eLogLevel::Info : failure,
               Formatted("[GameRes LoadBundleFromCacheOrWebCR]\n{0}{1} loading bundle '{2}' in {3}", load.log,
                         bundle.content ? "Succeeded" : "Failed", bundle.name,
                         DurationText(watch.ElapsedSeconds())));
    OnAssetBundleLoaded(bundle);
}

// Keys are the entry names without the extension: units.json becomes units when the extension is
// .json. Other entries are passed over, and of two with the same key the later one stays.
GameRes::Texts GameRes::ReadDataFromTarGzFile(const Bytes& packed, eTextEncoding encoding,
                                              std::string_view extension) {
    Texts texts;
    const Archive archive = Archive::FromBytes(Gzip::Unpack(packed));
    for (const auto& entry : archive.Entries()) {
        if (!EndsWithFast(entry.name, extension)) continue;
        std::string& text = texts[Replaced(entry.name, extension, "")] = archive.ReadText(entry);
        // Works by bytes, so an é, two bytes in UTF-8, becomes two question marks. The unsigned
        // parameter matters: as a signed char such a byte is negative and would stay.
        if (encoding == eTextEncoding::Ascii)
            std::ranges::replace_if(
                text, [](uint8_t c) { return c > 127; }, '?');
    }
    return texts;
}

// The map puts the entries in order of name, so their order in the archive depends on the names
// alone.
Bytes GameRes::Pack(const Texts& texts, std::string_view extension) {
    ArchiveWriter archive;
    for (const auto& [name, text] : std::map(texts.begin(), texts.end()))
        archive.Add(name + std::string(extension), AsBytes(text));
    return Gzip::Pack(archive.Finish());
}

using UseArchive = std::function<void(const Bytes&)>;   // throws when it is of no use

// True only when the kept bytes were current and `use` didn't throw. Having no current copy is no
// error; an exception is logged and noted, and the caller then downloads.
static bool UseKept(const ContentFile& file, const UseArchive& use, std::string& errors) {
    try {
        const auto bytes = file.KeptBytes();
        if (bytes) use(*bytes);
        return bool(bytes);
    } catch (const std::exception& error) {
        const std::string problem =
            Formatted("Exception loading local cached file '{0}': {1}", file.key, error.what());
        KivLogger::LogError("[LoadDataFileLocallyOrDownloadCR] => {0}", problem);
        errors += problem + '\n';
        return false;
    }
}

// An archive's newest state is fine even when the server's list is older.
static bool UseDownloaded(const ContentFile& file, const Bytes& bytes, const UseArchive& use,
                          std::string& errors) {
    // Used before it is kept, so an archive that can't be read doesn't replace a stored one that
    // can.
    try {
        use(bytes);
    } catch (const std::exception& error) {
        errors += Formatted("the downloaded {0} is of no use: {1}\n", file.key, error.what());
        return false;
    }
    try {
        // Stored with the hash of what came. If the server's list is older, IsCurrent says no
        // until the two agree, and the next load downloads again.
        file.Keep(bytes, KivRes::GetMD5Hash(bytes));
    } catch (const FileError& error) {
        KivLogger::LogError("[LoadDataFileLocallyOrDownloadCR] => Failed to save/cached downloaded file "
                            "'{0}' with exception: {1}",
                            file.key, error.what());
    }
    // Also when storing failed, as the texts are already in use.
    return true;
}

// `use` throws to reject an archive, which sends a bad kept copy on to the download and a bad
// download on to the next address; processDataCallback can therefore be called more than once.
// completeCallback comes at the end, with the outcome.
Routine GameRes::LoadDataFileLocallyOrDownloadCR(std::string filename, std::string contentExtension,
                                                 eTextEncoding encoding, UseTexts processDataCallback,
                                                 std::function<void(bool)> completeCallback) {
    const ContentFile file(filename, filename);
    const UseArchive use = [&](const Bytes& bytes) {
        SafeInvoke(processDataCallback, ReadDataFromTarGzFile(bytes, encoding, contentExtension));
    };
    std::string errors;
    bool loaded = UseKept(file, use, errors);
    if (!loaded) {
        Download download{file,
                          [&](const Bytes& bytes, const std::string&, int) {
                              return loaded = UseDownloaded(file, bytes, use, errors);
                          },
                          ARCHIVE_FAILURE, 0, errors};
        co_yield DownloadCR(&download);
    }
    if (!loaded)
        KivLogger::LogError(
            "[LoadDataFileLocallyOrDownloadCR ERROR]\n{0}ran out of static URLS when downloading {1}", errors,
            filename);
    SafeInvoke(completeCallback, loaded);
}

static void UseDefinitions(const GameRes::Texts& texts) { SafeInvoke(GameRes::loadDefinitions, texts); }

// Files that are named after no language are passed over.
static void UseLanguages(const GameRes::Texts& texts) {
    std::unordered_map<eKivLocLanguage, std::string> files;
    for (const auto& [name, text] : texts)
        if (const auto language = ValueOf<eKivLocLanguage>(name)) files[*language] = text;
    KivLoc::SetLocalizationFilesFromServer(std::move(files));
}

Routine GameRes::LoadDefsCR(std::function<void(bool loaded)> completeCallback) {
    return LoadDataFileLocallyOrDownloadCR(DEFINITIONS, ".json", eTextEncoding::Ascii, UseDefinitions,
                                           std::move(completeCallback));
}

// Has no completion callback, so a failed load shows only in the log, and the routine ends as
// usual.
Routine GameRes::LoadLocCR() {
    co_yield LoadDataFileLocallyOrDownloadCR(LANGUAGES, ".csv", eTextEncoding::Utf8, UseLanguages, nullptr);
    co_yield NextFrame{};
}

// Reads a packed file from the server folder beside the resources, without the cache or the
// server's list. What `use` throws reaches the caller, as nothing here catches it.
static void UsePacked(const std::string& name, std::string_view extension, eTextEncoding encoding,
                      const GameRes::UseTexts& use) {
    const std::string path = Files::ResourceFolder() + "/../server/" + name;
    if (Files::Exists(path))
        use(GameRes::ReadDataFromTarGzFile(Files::ReadBytes(path), encoding, extension));
    else
        KivLogger::LogError("There is no {0}: everything stays as it is", path);
}

void GameRes::EditorLoadDefsFromDisk() {
    UsePacked(DEFINITIONS, ".json", eTextEncoding::Ascii, UseDefinitions);
}
void GameRes::EditorLoadLocFromDisk() { UsePacked(LANGUAGES, ".csv", eTextEncoding::Utf8, UseLanguages); }
