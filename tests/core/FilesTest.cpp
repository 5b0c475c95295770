/*
 * Checks which paths count as inside the content folder, how a resource is found by its extension,
 * and what reading and writing do on failure. Writing goes through a neighbouring file with the
 * ending .part, which the tests block or look for afterwards. Errors have to carry the path and
 * the reason given by the system.
 */
#include "engine/core/Files.hpp"
#include "tests/TempContent.hpp"
#include <doctest/doctest.h>
#include <sys/stat.h>

TEST_CASE("paths of content stay inside their folder") {
    struct Case {
        std::string_view path;
        bool inside;
    };
    // The last path has its length given, since a view made from the bare literal would end at the
    // zero and see just "a".
    const Case cases[] = {
        {"UI/PopupDialogue", true}, {"a", true},    {"UI/..hidden", true}, {"", false},
        {"/etc/passwd", false},     {"..", false},  {"UI/../../x", false}, {"UI/./x", false},
        {"UI//x", false},           {"UI/", false}, {"..\\x", false},      {{"a\0b", 3}, false},
    };
    for (const Case& c : cases) {
        INFO(c.path);
        CHECK(Files::IsInside(c.path) == c.inside);
    }
}

TEST_CASE("the type that is asked for picks the packaged file") {
    const TempContent folder;
    Files::Write(folder / "resources/UI/Button.png", "picture");
    Files::Write(folder / "resources/UI/Button.xml", "template");
    Files::Write(folder / "outside.xml", "secret");
    // There is no .jpg, so the search goes on to the next extension of the list.
    CHECK(Files::FindResource("UI/Button", {".jpg", ".png"}) == folder / "resources/UI/Button.png");
    CHECK(Files::FindResource("UI/Button", {".xml"}) == folder / "resources/UI/Button.xml");
    CHECK(Files::FindResource("UI/Button", {".ogg"}) == "");
    // The file exists one level above resources, so the empty answer comes from the path and not
    // from a failed search.
    CHECK(Files::FindResource("../outside", {".xml"}) == "");
}

TEST_CASE("a file that cannot be written leaves the old one whole") {
    const TempFolder folder;
    const std::string path = folder / "save.dat";
    Files::Write(path, "old", Files::eWrite::Flushed);
    std::filesystem::create_directory(path + ".part");   // takes the place of the unfinished file
    CHECK_THROWS_AS(Files::Write(path, "new"), FileError);
    CHECK(Files::ReadText(path) == "old");
    std::filesystem::remove(path + ".part");
    CHECK_THROWS_WITH_AS(Files::Write("/dev/full/x", "new"), "Cannot write /dev/full/x: Not a directory",
                         FileError);

    const std::string large(1'000'000, 'x');
    Files::Write(path, large);
    CHECK(Files::ReadText(path) == large);
    // One entry means that no .part file stays behind after a success.
    CHECK(std::distance(std::filesystem::directory_iterator(folder.Path()), {}) == 1);
}

TEST_CASE("reading says which file and why") {
    CHECK_THROWS_WITH_AS(Files::ReadText("/nowhere/x"), "Cannot open /nowhere/x: No such file or directory",
                         FileError);
    // Linux opens a directory for reading and refuses the read itself, so that later error has to
    // be noticed too.
    CHECK_THROWS_AS(Files::ReadBytes("/tmp"), FileError);
    CHECK(Files::ReadText("/proc/self/status").find("VmRSS") != std::string::npos);   // reports a size of 0
    Files::Delete("/tmp/morvane-was-never-here");
}
