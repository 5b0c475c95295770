/*
 * Tests how bundles, definitions and texts get from a server to the device, and when the kept copy
 * is used instead. A local server and the game's routines run in turns on one thread, and the
 * server's log tells how many requests a load took. Most tests publish a file, load it, and
 * compare the number of requests, the outcome and the content. The loader's state and the hook for
 * definitions are shared by the whole program, so tests that set the hook also clear it.
 */
#include "content/GameRes.hpp"
#include "account/KivApiServer.hpp"
#include "content/BundleCache.hpp"
#include "content/KivLoc.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/Definitions.hpp"
#include "definitions/EmoteDef.hpp"
#include "engine/audio/Mixer.hpp"
#include "engine/core/Bundle.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Gzip.hpp"
#include "server/StaticFiles.hpp"
#include "tests/LoggedLines.hpp"
#include "tests/library/GameFrames.hpp"
#include "tests/server/LocalServer.hpp"
#include <doctest/doctest.h>

static Bytes Packed(const std::vector<std::pair<std::string, std::string>>& files) {
    ArchiveWriter archive;
    for (const auto& [name, text] : files) archive.Add(name, AsBytes(text));
    return archive.Finish();
}

// A device and the server that hands out content under two addresses.
struct Device : GameFrames {
    LocalServer local;

    Device() {
        KivApiServer::Initialize(local.server->Url(), API_VERSION, nullptr);
        // Both addresses lead to the same server, so a file published once can be had from either.
        KivApiServer::SetStaticUrls({local.server->Url() + "/static", local.server->Url() + "/mirror"});
    }
    ~Device() { KivRes::UnloadAllBundles(); }

    void Publish(const std::string& name, const Bytes& bytes) const {
        Files::Write((local.folder / "static" / name).string(), bytes);
    }

    // Starts the game anew and answers how many requests the routine has sent.
    int Load(const std::function<Routine()>& routine) {
        // Dropping the bundles and initializing again imitates a new start, while the data folder
        // keeps its files. The list of static files is taken from the server's folder as it is
        // now, so publishing must come before this.
        KivRes::UnloadAllBundles();
        KivRes::Initialize();
        GameRes::InitializeStaticFileInfo(StaticFiles(local.folder / "static").List("android"));
        return Finish(routine);
    }
    int Finish(const std::function<Routine()>& routine) {
        const size_t before = Requests();
        const auto running = RoutineHost::StartCR(routine());
        // The server and the game each get a short turn until the routine ends. The limit of 3000
        // rounds turns a routine that hangs into a failed check instead of an endless test.
        for (int i = 0; i < 3000 && running; ++i) {
            local.server->RunOnce(1);
            Run(1);
        }
        CHECK_FALSE(running);
        return int(Requests() - before);
    }
    size_t Requests() const {
        const std::string log = Files::ReadText((local.folder / "log").string());
        size_t count = 0;
        // Each "GET /" in the log is one request; moving on by one character keeps the same one
        // from being found again.
        for (size_t at = 0; (at = log.find("GET /", at)) != log.npos; ++at) ++count;
        return count;
    }
};

TEST_CASE("a bundle comes from the device while it is the newest, else from the first address that has it") {
    Device device;
    const std::string key = "bundles/android/music", kept = Files::DataFolder() + "/music";
    struct Case {
        std::string_view what;
        std::function<void()> before;
        int requests;
        const char* loaded;
        const char* logged = "Succeeded loading bundle 'music'";
    };
    // The name of the mixer group serves as a mark, by which a test sees which published version
    // was loaded.
    const auto publish = [&](const char* volume) {
        return [&device, volume] {
            device.Publish("bundles/music", Packed({{"Loud.json", R"({"groups": [{"name": ")" +
                                                                      std::string(volume) + "\"}]}"}}));
        };
    };
    const auto spoil = [&](const char* how) {
        return [&device, &key, &publish, how] {
            publish(how)();
            // Puts the key before the space: "fail 5" becomes "fail bundles/android/music 5". The
            // unchanged text is also the published mark, so the case expects "fail 5" as the
            // loaded name.
            device.local.Dev(std::string(how).insert(std::string(how).find(' '), " " + key));
        };
    };
    // The order matters, as each case starts with what the one before left on the device and the
    // server. An address is tried five times before the next one: "fail 5" takes five failures and
    // one success, 6 requests, and "fail 10" uses up both addresses. After that the failures are
    // spent, so the last case gets the file with a single request.
    const Case cases[] = {
        {"first start", publish("one"), 1, "one"},
        {"next start", [] {}, 0, "one", "Loaded cached bundle!"},
        {"a newer one", publish("two"), 1, "two"},
        {"the kept file is gone", [&] { Files::Delete(kept); }, 1, "two"},
        {"the kept file is damaged", [&] { Files::Write(kept, std::string_view("nothing")); }, 1, "two"},
        {"a letter of the kept file has changed",
         [&] { Files::Write(kept, Replaced(Files::ReadText(kept), "two", "too")); }, 1, "two"},
        {"the first address fails for good", spoil("fail 5"), 6, "fail 5",
         "/bundles/android/music' attempt 5: "},
        {"the first address has another file", spoil("garbage 1"), 2, "garbage 1", "Failed verification of"},
        {"both addresses fail", spoil("fail 10"), 10, nullptr, "No more static URLs to download from (2)"},
        {"the list of kept files is damaged",
         [&] { Files::Write(Files::DataFolder() + "/cachedAssetInfo.dat", std::string_view("?")); }, 1,
         "fail 10"},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        c.before();
        // Begins after the preparation, so that the lines looked at come from this load.
        LoggedLines log;
        CHECK(device.Load([] { return GameRes::LoadBundleFromCacheOrWebCR(eAssetBundleType::music); }) ==
              c.requests);
        CHECK(std::ranges::any_of(log.Take(), [&](auto& line) { return line.find(c.logged) != line.npos; }));
        CHECK(KivRes::IsBundleLoaded(eAssetBundleType::music) == bool(c.loaded));
        const auto mixer = KivRes::LoadResFromBundle<Mixer>(eAssetBundleType::music, "Loud");
        // Required rather than checked, because the next line must not run with a mixer that was
        // not expected.
        REQUIRE(bool(mixer) == bool(c.loaded));
        if (mixer) CHECK(mixer->groups[0]->name == c.loaded);
    }

    // Two at once that give up the first address: neither takes the second one from the other.
    device.Publish("bundles/store", Packed({}));
    publish("three")();
    for (const char* bundle : {"music", "store"})
        device.local.Dev(std::string("fail bundles/android/") + bundle + " 5");
    device.Load([]() -> Routine {
        // The store bundle loads beside the music. The routine must wait for both, or the load
        // would end while the other is still on its way.
        const auto other = RoutineHost::StartCR(GameRes::LoadBundleFromCacheOrWebCR(eAssetBundleType::store));
        co_yield GameRes::LoadBundleFromCacheOrWebCR(eAssetBundleType::music);
        while (other) co_yield NextFrame{};
    });
    CHECK(KivRes::IsBundleLoaded(eAssetBundleType::music));
    CHECK(KivRes::IsBundleLoaded(eAssetBundleType::store));
}

TEST_CASE("definitions and texts are unpacked, kept, and asked for again when they cannot be read") {
    Device device;
    device.Publish("data.tar.gz", {});
    device.local.Restart();   // a server that has never read definitions hands out whatever is there
    std::string read;
    GameRes::loadDefinitions = [&](const GameRes::Texts& texts) {
        // Kept before the exception is thrown, so that the test can see that the broken text did
        // reach the hook.
        read = texts.at("CardDataFile");
        if (read == "broken") throw std::runtime_error("no cards");
    };
    std::optional<bool> loaded;
    const auto load = [&] { return GameRes::LoadDefsCR([&](bool success) { loaded = success; }); };
    struct Case {
        const char *what, *published;
        int requests;
        bool loaded;
    };
    // A kept archive needs no request. One that arrives whole but whose content is refused is
    // asked for at the second address too, which makes 2 requests; the next start then fetches the
    // mended one.
    for (const Case& c : {Case{"first start", "cards", 1, true},
                          {"next start", "cards", 0, true},
                          {"neither address has readable ones", "broken", 2, false},
                          {"mended", "better cards", 1, true}}) {
        INFO(std::string(c.what));
        device.Publish("data.tar.gz",
                       Gzip::Pack(Packed({{"CardDataFile.json", c.published}, {"notes.txt", ""}})));
        // Emptied each time, so that a callback that is not called cannot pass with the answer of
        // the case before.
        loaded = {};
        CHECK(device.Load(load) == c.requests);
        CHECK(loaded == c.loaded);
        CHECK(read == c.published);
    }
    // The hook refers to local variables of this test and must not stay set after them.
    GameRes::loadDefinitions = nullptr;

    // Notes.csv names no language and holds no table; the English texts must be loaded all the
    // same.
    device.Publish("localization.tar.gz",
                   Gzip::Pack(Packed({{"English.csv", "token;text\nhello;Hello"}, {"Notes.csv", "?"}})));
    device.Load(GameRes::LoadLocCR);
    CHECK(KivLoc::GetText("hello", eKivLocLanguage::English) == "Hello");
}

TEST_CASE("a kept archive with a broken file leaves nothing behind when a whole one takes its place") {
    Device device;
    KivRes::Initialize();
    // The broken file is read after the cards.
    const Bytes broken =
        Gzip::Pack(Packed({{"CardDataFile.json", R"({"cardDefs": [{"id": 5, "manaCost": 1}, {"id": 6}]})"},
                           {"EmoteDataFile.json", R"({"emotes": [{"id": 1}, {)"}}));
    Files::Write(Files::DataFolder() + "/data.tar.gz", broken);
    // The checksum and size of the broken archive are entered both as kept and as newest, so the
    // loader takes it from the device and fails only when reading it.
    BundleCache::AddCachedAssetInfo("data.tar.gz", Cipher::Md5(broken), broken.size());
    GameRes::InitializeStaticFileInfo({{"data.tar.gz", Cipher::Md5(broken), broken.size()}});
    device.Publish(
        "data.tar.gz",
        Gzip::Pack(Packed({{"CardDataFile.json", R"({"cardDefs": [{"id": 5, "manaCost": 2}]})"}})));

    GameRes::loadDefinitions = &LoadJSONDefs;
    bool loaded = false;
    // Finish is used instead of Load, which would replace the prepared list of files with the
    // server's. The one request fetches the whole archive after the kept one has failed.
    CHECK(device.Finish([&] { return GameRes::LoadDefsCR([&](bool success) { loaded = success; }); }) == 1);
    GameRes::loadDefinitions = nullptr;
    CHECK(loaded);
    // The broken archive had a cost of 1 for card 5, and also card 6 and an emote. A cost of 2, a
    // single card and no emotes show that nothing of it is left.
    CHECK(KivDefinition::LookupDefinition<CardDef>(5)->manaCost == 2);
    CHECK(KivDefinition::GetDefs<CardDef>().size() == 1);
    CHECK(KivDefinition::GetDefs<EmoteDef>().empty());
    // Loading an empty set keeps the card of this test from reaching others.
    LoadJSONDefs({});
}

TEST_CASE("definitions are read as ASCII and texts as UTF-8") {
    const Bytes packed = GameRes::Pack({{"File", "Öl"}}, ".txt");
    // "Ö" takes two bytes in UTF-8, and neither is ASCII, so two question marks stand for the one
    // letter.
    CHECK(GameRes::ReadDataFromTarGzFile(packed, eTextEncoding::Ascii, ".txt").at("File") == "??l");
    CHECK(GameRes::ReadDataFromTarGzFile(packed, eTextEncoding::Utf8, ".txt").at("File") == "Öl");
}

TEST_CASE("a change of content is noticed by the files that we know") {
    GameRes::InitializeStaticFileInfo({{"data.tar.gz", "a", 1}, {"bundles/android/fx", "b", 2}});
    // A file that is new to us is no difference, and neither is a known one that the list leaves
    // out. For a known name, another checksum or another size is enough.
    CHECK_FALSE(GameRes::AreAssetsDifferent({{"data.tar.gz", "a", 1}, {"another", "c", 3}}));
    CHECK(GameRes::AreAssetsDifferent({{"data.tar.gz", "a", 2}}));
    CHECK(GameRes::AreAssetsDifferent({{"data.tar.gz", "b", 1}}));
}
