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

constexpr int ATTEMPTS = 5;           // at one address
constexpr float STALL_SECONDS = 30;   // without a new byte
constexpr const char* DEFINITIONS = "data.tar.gz";
constexpr const char* LANGUAGES = "localization.tar.gz";

static std::unordered_map<std::string, StaticFileInfoItem> staticFiles;

void GameRes::InitializeStaticFileInfo(const std::vector<StaticFileInfoItem>& items) {
    staticFiles.clear();
    if (items.empty()) KivLogger::LogError("The server lists no files: everything is downloaded again");
    for (const auto& item : items) staticFiles.emplace(item.name, item);
}

const StaticFileInfoItem* GameRes::GetStaticFileInfo(const std::string& name) {
    const auto found = staticFiles.find(name);
    return found == staticFiles.end() ? nullptr : &found->second;
}

bool GameRes::AreAssetsDifferent(const std::vector<StaticFileInfoItem>& items) {
    return std::ranges::any_of(items, [](const StaticFileInfoItem& item) {
        const StaticFileInfoItem* known = GetStaticFileInfo(item.name);
        return known && *known != item;
    });
}

// A file that the server hands out and the device keeps. `key` is its name on the server.
struct ContentFile {
    std::string key, path;

    ContentFile(std::string key, const std::string& name)
        : key(std::move(key)), path(Files::DataFolder() + "/" + name) {}

    bool IsCurrent() const {
        const StaticFileInfoItem* newest = GameRes::GetStaticFileInfo(key);
        const CachedAssetInfo* kept = BundleCache::GetCachedAssetInfo(key);
        return newest && kept && kept->hash == newest->hash && kept->size == newest->size &&
               Files::Exists(path);
    }

    bool IsNewest(const Bytes& bytes, const std::string& hash) const {
        const StaticFileInfoItem* newest = GameRes::GetStaticFileInfo(key);
        return newest && newest->size == bytes.size() && newest->hash == hash;
    }

    // Those of the kept file, when they are the newest.
    std::optional<Bytes> KeptBytes() const {
        if (IsCurrent()) try {
                Bytes bytes = Files::ReadBytes(path);
                if (IsNewest(bytes, KivRes::GetMD5Hash(bytes))) return bytes;
                KivLogger::LogWarning("The kept {0} is damaged and downloaded again", path);
            } catch (const FileError& error) {
                KivLogger::LogWarning("{0} is downloaded again: {1}", key, error.what());
            }
        return std::nullopt;
    }

    // The file first: a list that is older than it only costs another download.
    bool Keep(const Bytes& bytes, const std::string& hash) const {
        try {
            Files::Write(path, bytes);
            BundleCache::AddCachedAssetInfo(key, hash, bytes.size());
            BundleCache::Save();
            return true;
        } catch (const std::exception& error) {
            KivLogger::LogError("{0} is not kept and will be downloaded again: {1}", key, error.what());
            return false;
        }
    }
};

struct Download {
    std::string key;
    std::function<void(Bytes)> use;   // throws when the bytes are of no use: the next address is asked then
    float* progress = nullptr;
    bool succeeded = false;
    std::string log{};   // what went wrong on the way
};

static Routine DownloadCR(Download* download) {   // the caller's, which waits for this
    KivApiServer::ResetStaticURLIndex();
    for (; KivApiServer::HasStaticURLS(); KivApiServer::NextStaticURL()) {
        const std::string url = KivApiServer::CurrentStaticDataUrl() + "/" + download->key;
        bool answered = false;
        for (int attempt = 1; attempt <= ATTEMPTS && !answered; ++attempt) {
            WebRequest request = WebRequest::Get(url);
            float progress = 0;
            for (float stalled = 0; !request.IsDone() && stalled < STALL_SECONDS;) {
                co_yield NextFrame{};
                stalled = request.Progress() == progress ? stalled + RoutineHost::dt : 0;
                progress = request.Progress();
                if (download->progress) *download->progress = progress;
            }
            std::string problem = request.IsDone() ? request.Error() : "nothing came any more";
            answered = problem.empty();
            if (answered) try {
                    download->use(request.TakeBody());
                    download->succeeded = true;
                    co_return;
                } catch (const std::exception& error) {
                    problem = error.what();
                }
            download->log += Formatted("{0}, attempt {1}: {2}\n", url, attempt, problem);
        }
    }
    download->log += "No address is left for " + download->key + "\n";
}

static std::string Elapsed(const Stopwatch& watch) {
    return Formatted("{0:0.00} s", double(watch.ElapsedMs()) / 1000);
}

Routine GameRes::LoadDefaultAssetBundlesCR(BundleCallback onBundleLoaded) {
    bundleLoadingState.loading = true;
    co_yield LoadBundleFromDiskBakedCR(eAssetBundleType::defaults, onBundleLoaded);
    bundleLoadingState.loading = false;
}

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

void GameRes::LoadAssetBundlesAsync() { RoutineHost::StartCR(LoadAllAssetBundlesCR()); }

Routine GameRes::LoadAllAssetBundlesCR() {
    for (int type = 0; type < int(eAssetBundleType::count); ++type)
        if (eAssetBundleType(type) != eAssetBundleType::defaults)
            co_yield LoadBundleFromCacheOrWebCR(eAssetBundleType(type));
}

static Ptr<Bundle> TakeBundle(const ContentFile& file, const std::string& name, Bytes bytes) {
    const std::string hash = KivRes::GetMD5Hash(bytes);
    if (GameRes::GetStaticFileInfo(file.key) && !file.IsNewest(bytes, hash))
        throw std::runtime_error("not the file that the server lists");
    Archive::FromBytes(bytes);   // throws before what is no bundle replaces a good one
    // From the disk it is read piece by piece.
    const auto bundle =
        file.Keep(bytes, hash) ? Bundle::Open(name, file.path) : Bundle::Open(name, std::move(bytes));
    if (!bundle) throw std::runtime_error("no bundle");
    return bundle;
}

Routine GameRes::LoadBundleFromCacheOrWebCR(eAssetBundleType type) {
    const Stopwatch watch;
    KivBundle& bundle = GetBundle(type);
    bundle.state = eAssetState::Loading;
    bundleLoadingState.loadingText = KivLoc::GetText("bundle_loading_" + std::to_string(int(type)));
    bundleLoadingState.progress = 0;

    const ContentFile file("bundles/" + KivPlatform::Instance().GetPlatformFolder() + "/" + bundle.name,
                           bundle.name);
    if (file.IsCurrent()) {
        co_yield NextFrame{};
        if (file.KeptBytes()) bundle.content = Bundle::Open(bundle.name, file.path);
    }
    Download download{file.key,
                      [&](Bytes bytes) { bundle.content = TakeBundle(file, bundle.name, std::move(bytes)); },
                      &bundleLoadingState.progress};
    if (!bundle.content) {
        bundleLoadingState.loading = true;
        co_yield DownloadCR(&download);
        bundleLoadingState.loading = false;
    }

    bundleLoadingState.progress = 1;
    bundle.state = bundle.content ? eAssetState::Loaded : eAssetState::NotLoaded;
    if (bundle.content)
        KivLogger::Log("Bundle {0} loaded in {1}", bundle.name, Elapsed(watch));
    else
        KivLogger::LogError("Bundle {0} not loaded in {1}, the game goes on without it:\n{2}", bundle.name,
                            Elapsed(watch), download.log);
    OnAssetBundleLoaded(bundle);
}

GameRes::Texts GameRes::Unpack(const Bytes& packed, std::string_view extension) {
    Texts texts;
    const Archive archive = Archive::FromBytes(Gzip::Unpack(packed));
    for (const auto& entry : archive.Entries())
        if (EndsWithFast(entry.name, extension))
            texts[Replaced(entry.name, extension, "")] = archive.ReadText(entry);
    return texts;
}

Bytes GameRes::Pack(const Texts& texts, std::string_view extension) {
    ArchiveWriter archive;
    for (const auto& [name, text] : std::map(texts.begin(), texts.end()))
        archive.Add(name + std::string(extension), AsBytes(text));
    return Gzip::Pack(archive.Finish());
}

using UseTexts = std::function<void(const GameRes::Texts&)>;

static Routine LoadDataFileLocallyOrDownloadCR(std::string name, std::string extension, UseTexts use,
                                               std::function<void(bool)> completeCallback) {
    const ContentFile file(name, name);
    if (const auto bytes = file.KeptBytes()) try {
            use(GameRes::Unpack(*bytes, extension));
            SafeInvoke(completeCallback, true);
            co_return;
        } catch (const std::exception& error) {
            KivLogger::LogError("The kept {0} is downloaded again: {1}", name, error.what());
        }

    // Its newest state is fine even when the server's list is older.
    Download download{name, [&](Bytes bytes) {
                          use(GameRes::Unpack(bytes, extension));
                          file.Keep(bytes, KivRes::GetMD5Hash(bytes));
                      }};
    co_yield DownloadCR(&download);
    if (!download.succeeded) KivLogger::LogError("{0} not loaded:\n{1}", name, download.log);
    SafeInvoke(completeCallback, download.succeeded);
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
    return LoadDataFileLocallyOrDownloadCR(DEFINITIONS, ".json", UseDefinitions, std::move(completeCallback));
}

Routine GameRes::LoadLocCR() {
    return LoadDataFileLocallyOrDownloadCR(LANGUAGES, ".csv", UseLanguages, nullptr);
}

static void UsePacked(const std::string& name, std::string_view extension, const UseTexts& use) {
    const std::string path = Files::ResourceFolder() + "/../server/" + name;
    if (Files::Exists(path))
        use(GameRes::Unpack(Files::ReadBytes(path), extension));
    else
        KivLogger::LogError("There is no {0}: everything stays as it is", path);
}

void GameRes::EditorLoadDefsFromDisk() { UsePacked(DEFINITIONS, ".json", UseDefinitions); }
void GameRes::EditorLoadLocFromDisk() { UsePacked(LANGUAGES, ".csv", UseLanguages); }
