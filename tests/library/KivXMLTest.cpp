/*
 * Writes records to XML files and reads them back, plain, enciphered and from the resource folder,
 * then feeds in files that must be refused. Whole objects are compared through their JSON text or
 * ValuesEqual, so a field that gets lost on the way shows up.
 */
#include "content/KivXML.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/CardDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include "tests/matches/PackedDefinitions.hpp"
#include "tests/scene/TestContent.hpp"
#include <doctest/doctest.h>

// Has a list, a rotation, an optional number and a pointer to its own type, which allows nesting
// and even a loop.
struct Letter {
    std::vector<std::string> lines;
    Quat turn{1, 0, 0, 0};
    std::optional<int> stamp;
    Ptr<Letter> reply;
};
KV_RECORD(Letter, void, lines, turn, stamp, reply)

TEST_CASE("the card file survives XML, plain and enciphered") {
    const PackedDefinitions packed;
    const TempFolder folder;
    const std::string path = folder / "cards.xml", cards = Json::Write(*DefManager::cardDataFile);
    // A missing file is no error: the load returns an object and leaves a file behind.
    CHECK(KivXML::LoadXMLAs<CardDataFile>(path));
    CHECK(Files::Exists(path));

    KivXML::SaveXMLAs(*DefManager::cardDataFile, path);
    CHECK(AsText(Files::ReadBytes(path)).starts_with("\xEF\xBB\xBF<?xml"));
    CHECK(Json::Write(*KivXML::LoadXMLAs<CardDataFile>(path)) == cards);
    // A file whose root belongs to another type gives null, whereas an enciphered file read as
    // plain throws.
    CHECK_FALSE(KivXML::LoadXMLAs<Letter>(path));

    KivXML::SaveXMLAs(*DefManager::cardDataFile, path, true);
    CHECK(Json::Write(*KivXML::LoadXMLAs<CardDataFile>(path, true)) == cards);
    CHECK_THROWS_AS(KivXML::LoadXMLAs<CardDataFile>(path), XmlError);
    // Rewrites the file in place, so it can be read as plain text afterwards.
    KivXML::DecryptXML(path);
    CHECK(KivXML::ReadAllText(path).starts_with("<?xml"));
}

TEST_CASE("XML keeps odd texts, and refuses what is wrong or endless") {
    TestContent content;
    const std::string path = Files::ResourceFolder() + "/Letter.xml";
    CHECK_FALSE(KivXML::LoadXMLAsFromResources<Letter>("Letter"));
    // Blank and empty lines, markup characters and \r\n are what XML readers like to trim or
    // change. A stamp of 0 must not come back as no stamp.
    const auto letter = Ptr<Letter>::Make(Letter{{"a, b", " ", "", "<&>\r\n"}, FromEuler({10, 20, 30}), 0});
    KivXML::SaveXMLAs(*letter, path);
    CHECK(
        ValuesEqual(TypeOf<Letter>(), KivXML::LoadXMLAsFromResources<Letter>("Letter").get(), letter.get()));

    // A letter that answers itself would be written without end. The save throws, and does so
    // before it touches the existing file.
    letter->reply = letter;
    CHECK_THROWS_AS(KivXML::SaveXMLAs(*letter, path), XmlError);
    letter->reply = nullptr;
    CHECK(KivXML::LoadXMLAs<Letter>(path)->lines.size() == 4);   // the old file is still there

    // Each x becomes a tag, giving 100 replies inside one another, deeper than the reader allows.
    const std::string deep =
        Replaced(std::string(100, 'x'), "x", "<reply>") + Replaced(std::string(100, 'x'), "x", "</reply>");
    for (const std::string& inside :
         {deep, std::string("<stamp>red</stamp>"), std::string("<reply type='Vec2'/>")}) {
        KivXML::WriteAllText(path, "<Letter>" + inside + "</Letter>");
        CHECK_THROWS_AS(KivXML::LoadXMLAs<Letter>(path), XmlError);
    }
    // UTF-16 text with its byte order mark. It contains zero bytes, so the length must be given or
    // the view would stop at the first.
    KivXML::WriteAllText(path, std::string_view("\xFF\xFE\xE4\0\x3D\xD8\0\xDE", 8));
    CHECK(KivXML::ReadAllText(path) == "ä\U0001F600");
}
