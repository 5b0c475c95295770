/*
 * Checks the inspector's names, bytes and text dumps without a running game. Written turns a value
 * into the bytes the console would get and Read turns bytes back into a value, so the two together
 * show what survives the trip. Expected bytes are put together by hand, partly with the helpers of
 * Console.hpp.
 */
#include "Console.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "devtools/inspector/KNetDumper.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "devtools/inspector/KNetSerializer.hpp"
#include "devtools/inspector/KNetTypeCache.hpp"
#include "tests/inspector/Specimen.hpp"
#include <doctest/doctest.h>

using namespace console;
using namespace std::string_literals;

// The marker's "weight" filters the members of shown, even when the inspection itself names no
// filter.
struct SpecimenCase {
    Ptr<Specimen> shown = Ptr<Specimen>::Make();
};
KV_RECORD(SpecimenCase, void, shown)
KV_MEMBERS(SpecimenCase, Marked("shown", KNetGrep{"weight"}))

static std::string Written(const KNetValue& value, const char* grep = "") {
    return std::string(AsText(KNetHelper::Inspect(value, grep)->Buffer));
}

// Gives an empty Value when the bytes are refused, as for tag 27; bytes that end too early throw
// instead.
static Value Read(const std::string& bytes) {
    BinaryReader reader(AsBytes(bytes));
    Value value;
    return KNetSerializer().Deserialize(reader, value) ? value : Value();
}

TEST_CASE("what the console sees of a class, and by which names") {
    // Left out are secret, old, tables, Unmarked, Guarded and Place; for the three properties the
    // reasons are no marker, no public setter and no setter.
    CHECK(JoinString(KNetVarInfo::GetVarsInfo(TypeOf<Specimen>()), " ", &KNetVarInfo::Name) ==
          "count name others weight box mark raw Twice Bump");
    CHECK(KNetTypeCache::GetNiceName(TypeOf<std::vector<Array<std::optional<int>>>>()) == "List<int32?[]>");
    for (const TypeInfo* type : KNetTypeCache::GetRuntimeTypes()) {
        INFO(SourceName(*type));
        REQUIRE(KNetTypeCache::GetById(KNetTypeCache::GetTypeId(*type)) == type);   // or two names clash
    }
    // Hashed as UTF-16 units: this character is the pair D83D, DE00.
    CHECK(KNetHelper::StringHash("\U0001F600") == 0xD83D * 31 + 0xDE00);
    CHECK((KNetHelper::GrepMatch("localPos X", "(pos&x)|scale") &&
           !KNetHelper::GrepMatch("pos", "pos&x|scale")));
    CHECK(KNetHelper::GetSizeText(512) + KNetHelper::GetSizeText(1536) + KNetHelper::GetSizeText(1 << 20) ==
          "512b1.5kb1mb");
    std::vector<int> two{1, 2};
    KNetHelper::AddWrapped(two, 3, 2);
    CHECK((two == std::vector{3, 1} && KNetHelper::GetAtSafe(two, 2) == 0));
}

TEST_CASE("values as they travel") {
    const auto specimen = Ptr<Specimen>::Make();
    const std::string type = Raw(Hash("Specimen")) + Text16("Specimen");
    // The first row reads: tag 15, id 2, one member, type, title, then count as tag 3 with four
    // bytes. The box goes as two corners, (1, 2, 0) and (1 + 3, 2 + 4, 0); the Quat's first number
    // goes last. 70000 letters are cut to 65534, since one more than the length must fit into
    // 65535. The s suffix keeps a literal whole past a zero byte.
    const std::pair<std::string, std::string> cases[] = {
        {Written(KNetValue::Of(specimen), "count"),
         "\x0F\2\0\1\0"s + type + Text16("Specimen") + Text16("count") + "\3\3\0\0\0"s},
        {Written(KNetValue::Of(*specimen), "weight"),
         "\x0F\0\0\1\0"s + type + U16(0) + Text16("weight") + "\x0F\0\0"s},
        {Written(KNetValue::Of(specimen->raw)),
         "\x0D\2\0\2\0"s + Raw(Hash("Array<uint8_t>")) + Text16("UInt8[]") + "\7\x08"},
        {Written(KNetValue::Of(specimen->box)), "\x1A" + Raw(std::array<float, 6>{1, 2, 0, 4, 6, 0})},
        {Written(KNetValue::Of(Quat(4, 1, 2, 3))), "\x15" + Raw(Vec4(1, 2, 3, 4))},
        {Written(KNetValue::Of('A')), "\1A"},
        {Written(KNetValue::Of(""s)), "\x0B\1\0"s},
        {Written(KNetValue::Of("ä"s)), "\x0B\3\0ä"s},
        {Written(KNetValue::Of(std::string(70000, 'x'))), "\x0B\xFF\xFF" + std::string(65534, 'x')},
    };
    for (const auto& [written, expected] : cases) CHECK(written == expected);
    const std::string chosen = Written(KNetValue::Of(SpecimenCase()));
    CHECK((Contains(chosen, Text16("weight")) && !Contains(chosen, Text16("count"))));

    const auto child = Ptr<Specimen>::Make();
    specimen->others = {child, child, nullptr};
    specimen->weight = 2;
    const std::string whole = Written(KNetValue::Of(specimen), "name|others|weight|box|mark|count");
    const auto read = Read(whole).As<Ptr<Specimen>>();
    // secret was not sent, so it reads as 0 and not as the 1 of a new Specimen.
    CHECK((read->box == specimen->box && read->weight == 2 && read->mark == 'A' && read->secret == 0));
    CHECK(
        (read->others.at(0) == read->others.at(1) && read->others[0]->name == "Bob" && !read->others.at(2)));
    for (size_t length = 0; length < whole.size(); ++length) REQUIRE_THROWS(Read(whole.substr(0, length)));
    CHECK_FALSE(Read("\x1B"));

    // A ring must end in an exception, not in endless recursion.
    child->others = {specimen};
    CHECK_THROWS(Read(Written(KNetValue::Of(specimen), "others")));
    child->others.clear();
}

TEST_CASE("dumps") {
    const auto specimen = Ptr<Specimen>::Make(), child = Ptr<Specimen>::Make();
    specimen->others = {child, child};
    CHECK(KNetDumper::Dump({}) == "[Dump] null\n");
    CHECK(KNetDumper::Dump(KNetValue::Of(specimen), "others|string&bob") == R"([Dump] Specimen {
  name: "Bob"
  others (2): [
      Item[0]: Specimen {
          name: "Bob"
          others (0): []
      }
      Item[1]: Specimen {
        (Object already dumped at line 4)
      }
  ]
}
)");
    CHECK(KNetDumper::Dump(KNetValue::Of(std::vector<int>(17))).ends_with("\n  Item[16]: 0\n  ...\n]\n"));
}
