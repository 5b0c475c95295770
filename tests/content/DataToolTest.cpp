#include "engine/core/Files.hpp"
#include "tests/TempFolder.hpp"
#include "tools/data/Template.hpp"
#include "tools/data/Texts.hpp"
#include <doctest/doctest.h>

TEST_CASE("a record gets from its template what it has not") {
    const TempFolder folder;
    const std::string path = folder.Path() + "/Units.json";
    Files::Write(
        path, R"({"templates": {"Troop": {"speed": 1, "size": {"x": 1, "y": 2}, "behaviour": ["Walk", "Hit"],
                               "attributes": [{"is": "Mass", "value": 1}, {"is": "Power", "value": 2}]}},
                           "units": [{"from": "Troop", "speed": 3, "size": {"y": 5}, "behaviour": ["Fly"],
                               "attributes": [{"is": "Power", "value": 9}]}, {"speed": 4}]})");
    Problems problems;
    CHECK(ReadWithTemplates(path, problems) ==
          R"({"units":[{"speed":3,"size":{"y":5,"x":1},"behaviour":["Fly"],)"
          R"("attributes":[{"is":"Power","value":9},{"is":"Mass","value":1}]},{"speed":4}]})");
    CHECK(problems.empty());
}

TEST_CASE("texts that players would see broken are refused") {
    struct Case {
        const char* what;
        const char* french;
        const char* problem;
    };
    const Case cases[] = {
        {"a translation", "yes;Oui\nsoon;Dans {TIME}", ""},
        {"no delimiter", "yes", "French.csv:2"},
        {"a delimiter in the text", "yes;Oui;non", "French.csv:2"},
        {"a second one of the same name", "yes;Oui\nyes;Ouais", "twice"},
        {"a lost place for the time", "soon;Bientôt", "{PLACES}"},
        {"no English", "no;Non", "missing in English"},
        {"a line end of another system", "yes;Oui\r", "blank"},
    };
    const TempFolder folder;
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i)
        Files::Write(folder.Path() + "/" + NameOf(eKivLocLanguage(i)) + ".csv", std::string_view());
    Files::Write(folder.Path() + "/English.csv", "# words\nyes;Yes\nsoon;In {TIME}\n");
    for (const Case& c : cases) {
        INFO(c.what);
        Files::Write(folder.Path() + "/French.csv", "# mots\n" + std::string(c.french) + "\n");
        Problems problems;
        const Texts texts(folder.Path(), problems);
        CHECK(problems.size() == (*c.problem ? 1 : 0));
        if (!problems.empty()) CHECK(problems[0].find(c.problem) != std::string::npos);
    }
}
