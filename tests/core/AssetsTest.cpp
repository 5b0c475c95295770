/*
 * Checks that Assets shares one object per path and type and that bundles bring and remove their
 * own assets. Tune gets a custom loader, while Album is filled from JSON through its record. A
 * tune may name a next one, so loading runs on recursively, and livingTunes shows when objects are
 * really destroyed. That counter is shared by both cases, so each has to bring it back to 0.
 */
#include "content/KivRes.hpp"
#include "engine/core/Bundle.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Record.hpp"
#include "tests/LoggedLines.hpp"
#include "tests/TempContent.hpp"
#include <doctest/doctest.h>

static int livingTunes = 0;
struct Tune : Asset {
    Tune(std::string notes, Ptr<Tune> next) : notes(std::move(notes)), next(std::move(next)) {
        ++livingTunes;
    }
    ~Tune() { --livingTunes; }
    std::string notes;
    Ptr<Tune> next;
};
KV_RECORD(Tune, Asset)

// "notes" or "notes > path of the next tune"
static const AssetLoader<Tune>
    loader({".tune", ".old"}, [](const Bytes& file, const std::string&) -> Ptr<Tune> {
        const std::string text(AsText(file));
        const size_t arrow = text.find(" > ");
        if (text.empty()) return nullptr;
        // Without an arrow substr takes the whole text, as npos means up to the end. The 3 skips
        // the arrow and its spaces.
        return Ptr<Tune>::Make(text.substr(0, arrow),
                               arrow == text.npos ? nullptr : Assets::Load<Tune>(text.substr(arrow + 3)));
    });

struct Album : Asset {
    int year = 0, opened = 0;
    Ptr<Tune> title;
    void OnLoaded() override { ++opened; }
};
KV_RECORD(Album, Asset, year, title)

TEST_CASE("assets are loaded once, by path and type, and stay until nobody holds them") {
    const TempContent folder;
    Files::Write(folder / "resources/Sound/Hub.tune", "cde > Sound/Shop");
    Files::Write(folder / "resources/Sound/Shop.old", "gag");
    Files::Write(folder / "resources/Sound/Loop.tune", "c > Sound/Loop");
    Files::Write(folder / "resources/Sound/Empty.tune", "");
    // Has the same path as Hub.tune without the ending, so the requested type decides which file
    // is read.
    Files::Write(folder / "resources/Sound/Hub.json", R"({"year":2026,"title":"Sound/Hub"})");

    auto album = Assets::Load<Album>("Sound/Hub");
    REQUIRE(album);
    CHECK(album->year == 2026);
    CHECK(album->opened == 1);
    CHECK(album->title->next->notes == "gag");
    CHECK(Assets::Load<Tune>("Sound/Hub") == album->title);
    CHECK_FALSE(Assets::Load<Tune>("Sound/Nothing"));
    // The file exists, but a path that leads upwards is refused.
    CHECK_FALSE(Assets::Load<Tune>("../resources/Sound/Hub"));

    LoggedLines logged;
    CHECK_FALSE(Assets::Load<Tune>("Sound/Empty"));
    // The tune itself is loaded; just the inner request for it, made while it is still loading,
    // gives null.
    CHECK_FALSE(Assets::Load<Tune>("Sound/Loop")->next);
    CHECK(logged.Take() == std::vector<std::string>{"Sound/Empty: is no Tune", "Sound/Loop needs itself"});

    Assets::UnloadUnused();
    // Hub is held by the album and Shop by Hub, so these two stay while Loop goes.
    CHECK(livingTunes == 2);
    auto title = album->title;
    KivRes::UnloadRes(title);   // which the album still holds
    CHECK(Assets::Load<Tune>("Sound/Hub") == album->title);
    album = nullptr;
    Assets::UnloadUnused();
    CHECK(livingTunes == 0);
    title = KivRes::LoadRes<Tune>("Sound/Hub");
    KivRes::UnloadRes(title);
    // Nobody else held Hub, so it is destroyed at once. Shop stays in the cache until
    // UnloadUnused.
    CHECK(livingTunes == 1);   // the one that it leads to
    Assets::UnloadUnused();
    CHECK(Assets::LoadedCount() == 0);
}

TEST_CASE("a bundle comes and goes with its assets") {
    ArchiveWriter writer;
    writer.Add("Boom.tune", AsBytes("low > fx:Echo"));
    writer.Add("Echo.tune", AsBytes("lower"));
    // Bytes that are no archive give null here instead of an exception.
    CHECK_FALSE(Bundle::Open("fx", Bytes(600, 'x')));
    auto bundle = Bundle::Open("fx", writer.Finish());
    REQUIRE(bundle);
    auto boom = bundle->Load<Tune>("Boom");
    CHECK(boom->next->notes == "lower");
    CHECK(boom->Path() == "fx:Boom");
    CHECK(Assets::Load<Tune>("fx:Boom") == boom);

    Bundle::UnloadAll();
    CHECK_FALSE(bundle->IsLoaded());
    CHECK_FALSE(bundle->Load<Tune>("Boom"));
    CHECK_FALSE(Assets::Load<Tune>("fx:Boom"));
    CHECK(boom->notes == "low");   // still held here
    boom = nullptr;
    // UnloadAll has already dropped the cache's hold, so releasing boom destroys it and Echo
    // behind it without UnloadUnused.
    CHECK(livingTunes == 0);
}
