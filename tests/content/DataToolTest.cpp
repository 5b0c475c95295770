/*
 * Tests the tools that prepare the game's data: filling records from templates, checking
 * translation tables, and finding names in code and templates that the content lacks. Each test
 * writes a small project into a temporary folder, runs the tool on it and looks at the result and
 * the collected problems. The tables of cases pair an input with a part of the expected message,
 * where an empty string means that no problem may be reported.
 */
#include "engine/core/Files.hpp"
#include "tests/TempFolder.hpp"
#include "tools/data/Template.hpp"
#include "tools/data/Texts.hpp"
#include "tools/data/Uses.hpp"
#include <doctest/doctest.h>

TEST_CASE("a record gets from its template what it has not") {
    const TempFolder folder;
    const std::string path = folder.Path() + "/Units.json";
    // Covers each way of merging: a plain value of the record wins (speed 3), an object is
    // completed member by member (x comes from the template), a list of strings is replaced as a
    // whole, and attributes are matched by "is", so Power keeps 9 and Mass is added. The second
    // unit names no template and must stay as it is.
    Files::Write(
        path, R"({"templates": {"Troop": {"speed": 1, "size": {"x": 1, "y": 2}, "behaviour": ["Walk", "Hit"],
                               "attributes": [{"is": "Mass", "value": 1}, {"is": "Power", "value": 2}]}},
                           "units": [{"from": "Troop", "speed": 3, "size": {"y": 5}, "behaviour": ["Fly"],
                               "attributes": [{"is": "Power", "value": 9}]}, {"speed": 4}]})");
    Problems problems;
    // The text is compared exactly, so the order counts too: the record's own members come first,
    // then those taken from the template. Neither "templates" nor "from" remains.
    CHECK(ReadWithTemplates(path, problems) ==
          R"({"units":[{"speed":3,"size":{"y":5,"x":1},"behaviour":["Fly"],)"
          R"("attributes":[{"is":"Power","value":9},{"is":"Mass","value":1}]},{"speed":4}]})");
    CHECK(problems.empty());
}

TEST_CASE("texts that players would see broken are refused") {
    struct Case {
        std::string_view what;
        const char* french;
        const char* problem;
    };
    const Case cases[] = {
        {"a translation", "yes;Oui\nsoon;Dans {TIME}", ""},
        {"as in English", "yes;=\nsoon;=", ""},
        {"forgotten", "yes;Oui", "soon is not translated"},
        {"no delimiter", "yes\nyes;Oui\nsoon;=", "French.csv:2"},
        {"a delimiter in the text", "yes;Oui;non\nyes;Oui\nsoon;=", "French.csv:2"},
        {"a second one of the same name", "yes;Oui\nyes;Ouais\nsoon;=", "twice"},
        {"a lost place for the time", "yes;Oui\nsoon;Bientôt", "{PLACES}"},
        {"no English", "no;Non\nyes;Oui\nsoon;=", "missing in English"},
        {"a line end of another system", "yes;Oui\r\nsoon;=", "blank"},
    };
    const TempFolder folder;
    // Every language needs a valid table, or problems of other files would mix with those of the
    // French one.
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i)
        Files::Write(folder.Path() + "/" + NameOf(eKivLocLanguage(i)) + ".csv",
                     std::string_view("yes;=\nsoon;=\n"));
    // Replaces the table just written, because English has to hold the real texts that the others
    // are compared with.
    Files::Write(folder.Path() + "/English.csv", "# words\nyes;Yes\nsoon;In {TIME}\n");
    for (const Case& c : cases) {
        INFO(c.what);
        Files::Write(folder.Path() + "/French.csv", "# mots\n" + std::string(c.french) + "\n");
        Problems problems;
        const Texts texts(folder.Path(), problems);
        // Exactly one problem is expected, so a mistake that is reported twice fails the test as
        // well.
        CHECK(problems.size() == (*c.problem ? 1 : 0));
        if (!problems.empty()) CHECK(problems[0].find(c.problem) != std::string::npos);
    }
}

TEST_CASE("names that the content lacks are found in code and templates") {
    const TempFolder project;
    const std::string content = project / "build/content/";
    Files::Write(content + "resources/Atlases/UI.atlas",
                 std::string_view(R"({"sprites": {"Icon_Star": {}}})"));
    Files::Write(content + "resources/Data/AudioData.json",
                 std::string_view(R"({"soundFXData": [], "voiceData": []})"));
    Files::Write(content + "bundles/fx/GE_Spark.xml", std::string_view());
    Files::Write(project / "assets/bundles/README.md", std::string_view());
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i)
        Files::Write(project / "texts/" + NameOf(eKivLocLanguage(i)) + ".csv",
                     std::string_view("ui_yes;Yes\nui_rarity_1;Rare\n"));
    struct Case {
        const char *file, *text, *missing;
    };
    // A text in quotes may be only the beginning of a name: "ui_rarity_" passes because
    // ui_rarity_1 exists, while "ui_rarities_" begins no known name. A name joined to something
    // before it, such as folder + "Icon_Sun", is not reported, nor is one on a line marked "no
    // asset".
    const Case cases[] = {
        {"src/A.cpp", R"(GetText("ui_yes") + GetText("ui_rarity_" + number))", ""},
        {"src/A.cpp", R"(Formatted("ui_rarity_{0}", number) + "other_words" + "Icon_Star")", ""},
        {"src/A.cpp", R"(std::string("ui_rar") + rest, folder + "Icon_Sun")", ""},
        {"src/A.cpp", R"(Log("ui_opened");   // no asset)", ""},
        {"src/A.cpp", R"(GetText("ui_ye"))", "ui_ye"},
        {"src/A.hpp", R"("ui_rarities_" + number)", "ui_rarities_"},
        {"src/A.cpp", R"(SetSprite("Icon_Moon"))", "Icon_Moon"},
        {"src/A.cpp", R"(LoadRes<AudioData>("Data/Audio"))", "Data/Audio"},
        {"assets/resources/A.xml", R"(<obj textToken="ui_yes" sprite="Icon_{name}" texture=""/>)", ""},
        {"assets/resources/A.xml", R"(<obj textToken="ui_no"/>)", "ui_no"},
        {"assets/resources/A.xml", R"(<obj spriteName="Icon_Moon"/>)", "Icon_Moon"},
        {"assets/resources/A.xml", R"(<obj texture="Backgrounds/Moon"/>)", "Backgrounds/Moon"},
    };
    Problems problems;
    const Texts texts(project / "texts", problems);
    for (const Case& c : cases) {
        INFO(std::string(c.text));
        // Both folders are emptied for each case, so that the file of the case before cannot add
        // its own missing names. The empty file makes the folder exist again.
        for (const char* folder : {"src", "assets/resources"}) {
            std::filesystem::remove_all(project / folder);
            Files::Write(project / folder + "/empty", std::string_view());
        }
        Files::Write(project / c.file, std::string_view(c.text));
        Problems missing = FindMissingNames(project.Path(), texts);
        // Messages of this kind are not what the cases are about, so they are dropped before
        // counting.
        std::erase_if(missing, [](auto& problem) { return problem.starts_with("there is no "); });
        CHECK(missing.size() == (*c.missing ? 1 : 0));
        // The space makes the whole name count: a message ending in "my_ui_no" would not pass for
        // "ui_no".
        if (!missing.empty()) CHECK(missing[0].ends_with(std::string(" ") + c.missing));
    }
}
