/*
 * Tests the serializer's text form, its binary form, the generated converters and the generator
 * itself. KS_SerializedValue stands in the middle: text and bytes are read into it, and converters
 * carry it to and from a Potion. Enums and static types that a text names have to be registered
 * before it is parsed. Bad input shows in different ways: as a log line, an exception or an
 * unsuccessful KS_Result.
 */
#include "Converters.hpp"

#include "content/serializer/KS_Generator.hpp"
#include "core/SequenceExtensions.hpp"
#include "engine/core/Curve.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include "tests/LoggedLines.hpp"
#include <doctest/doctest.h>

using namespace KivSerializer;

// Has a field that no converter can be generated for, so that the generator's message can be
// checked.
struct Cauldron {
    Curve heat;
};
KV_RECORD(Cauldron, void, heat)

static Bytes BytesOf(const KS_SerializedValue& value) {
    BinaryWriter writer;
    SerializeData(writer, value);
    return writer.bytes;
}

static KS_Result ReadFrom(const Bytes& bytes) {
    BinaryReader reader(bytes);
    KS_SerializedValue value;
    return DeserializeData(reader, value);
}

TEST_CASE("the text form") {
    AddEnums({&TypeOf<eHerb>()});
    AddStaticTypes({&TypeOf<Potion>()});
    struct Case {
        const char *text, *read, *logged;
    };
    // ToString flattens inner lists and prints true as 1. Named values are resolved while parsing:
    // Mint + Sage is 1 + 4 = 5. Text after // is dropped up to the end of its line, so D never
    // appears.
    const Case cases[] = {
        {"{ A = -3; B = 1.5f; C = true; // no D = 1;\r\n E = [1, <2, \"x y\">]; }",
         "[A, -3], [B, 1.5], [C, 1], [E, 1, 2, x y]", ""},
        {"{ F = eHerb.Mint + eHerb.Sage; G = [eHerb.Sage, Potion.HOUSE] }", "[F, 5], [G, 4, Hollow Oak]", ""},
        {"{ F = eHerb.Z; }", "", "Parse error: Expected enum or constant. Got an unknown: eHerbZ"},
        {"{ A = 1 B = 2 }", "[A, 1], [B, 2]", ""},
        {"{ A = { X = 1 } B = 2 }", "[A, 2]", ""},
        {"{ A = TRUE; 7 # }", "", "Assertion failure|Unknown token: #"},
        {"1 { A = 1 } ? { B = [2, \"open", "[B, 2, open]", ""},
    };
    LoggedLines log;
    // One value serves all cases, so a failed parse must also clear what the case before has left.
    KS_SerializedValue value;
    for (const Case& c : cases) {
        INFO(std::string(c.text));
        ParseData(value, c.text);
        CHECK(value.ToString() == c.read);
        CHECK(JoinString(log.Take(), "|") == c.logged);
    }
    // The last number is one more than the largest 32-bit int.
    for (const std::string number : {"-", "1-2", "1.2.3", "2147483648"})
        CHECK_THROWS(ParseData(value, "{ A = " + number));
    // Such deep nesting has to end in an exception before recursion uses up the stack.
    CHECK_THROWS(ParseData(value, "{ A = " + std::string(100000, '[')));
    ParseData(value, "{ A = <true, [0.1]>; B = \"x\" }");
    CHECK(ConvertSerializedValueToString(value) == "{\n\tA = <True, [0.1]>,\n\tB = x\n}\n");
}

TEST_CASE("the binary form") {
    const std::pair<KS_SerializedValue, Bytes> cases[] = {
        {5, {0x11, 5, 0, 0, 0}},
        {"abc", {0xCC, 3, 0x61, 0x62, 0x63}},
        {KS_SerializedList(), {0x77, 0, 0, 0, 0}},
        {KS_SerializedValue::Default(KS_SerializedType::Object), {0xEE, 0xFF, 0xFF, 0xFF, 0xFF}},
    };
    for (const auto& [value, bytes] : cases) {
        CHECK(BytesOf(value) == bytes);
        CHECK(BytesOf(ReadFrom(bytes).Data) == bytes);
    }
    // Lengths take seven bits per byte, low bits first: 300 = 2 * 128 + 44, so 44 with the
    // continuation bit gives 0xAC, and 0x02 follows.
    CHECK(SubList(BytesOf(std::string(300, 'x')), 0, 3) == Bytes{0xCC, 0xAC, 0x02, 'x'});
    // The position is counted after the type code has been read, hence 1 for the first byte.
    CHECK(ReadFrom({5}).Message == "Unknown type code `5` at position `1`");
    Bytes deep;
    // Each piece opens a list with one element, which is the next list, so depth grows with every
    // round.
    for (int i = 0; i < 100000; ++i) AddMultiple(deep, {0x77, 1, 0, 0, 0});
    for (const Bytes& hostile :
         {deep, Bytes{0xAA, 0xFF, 0xFF, 0xFF, 0x7F}, Bytes{0xEE, 0xFE, 0xFF, 0xFF, 0xFF},
          Bytes{0xCC, 0xFF, 0xFF, 0xFF, 0xFF, 0x7F}})
        CHECK_FALSE(ReadFrom(hostile).IsSuccessful);
}

TEST_CASE("generated converters carry a record through text, bytes and Base64") {
    AddEnums({&TypeOf<eHerb>()});
    std::vector<Potion> potions;
    // The empty first record gives the second one index 1, which OnAfterParse puts into place.
    // scratch is given but ignored, and the color parts that are not given keep their 1.
    ReadFromText(
        potions,
        R"({} { price = 7; mixedFrom = <{ name = "Dew" }>; doses = [0.5, 2]; name = "Calm"; bitter = true;
        purity = 0.25; heat = -4; drops = 9; herb = eHerb.Sage; color = { r = 0.5 }; scratch = 1; })");
    REQUIRE(potions.size() == 2);
    Potion& potion = potions[1];
    CHECK((potion.place == 1 && potion.scratch == 0 && potion.drops == 9 && potion.herb == eHerb::Sage));
    CHECK((potion.mixedFrom.at(0)->name == "Dew" && potion.color == Color{0.5f, 1, 1, 1}));
    CHECK(WriteReadable(potion).starts_with("{\n\tprice = 7,\n\tmixedFrom = <{"));
    // The limits of each type would show a converter that goes through a narrower one.
    potion.batch = UINT64_MAX, potion.drops = UINT32_MAX, potion.debt = INT64_MIN;
    // Adds an empty Ptr, so the data must carry a missing element, too.
    potion.mixedFrom.emplace_back();

    Potion read;
    CHECK(DeserializeFromString(SerializeToString(potion), read).IsSuccessful);
    // Potion has no comparison of its own, so both are compared as JSON.
    CHECK(Json::Write(read) == Json::Write(potion));
    read.mixedFrom.resize(5), read.doses.resize(5);
    ConvertFromData(read, ConvertToData(potion));
    CHECK((read.mixedFrom.size() == 5 && read.doses.size() == 2));   // only an array takes the data's length

    // Drops one more byte each time, down to none at all. Every shortened form has to be refused.
    for (Bytes cut = BytesOf(ConvertToData(potion)); !cut.empty();) {
        cut.pop_back();
        REQUIRE_FALSE(ReadFrom(cut).IsSuccessful);
    }
}

TEST_CASE("the generator takes each type once, and names a field that it cannot carry") {
    // Potion refers to itself through mixedFrom, and Color is both given and found as a field.
    // Taking each type once ends the cycle and avoids doubles. Fields of type int, string, bool,
    // double and uint64_t add nothing to the list.
    const TypeList types = KS_Generator::ResolveTypeDependencies({&TypeOf<Potion>(), &TypeOf<Color>()});
    CHECK(JoinString(types, " ", [](auto* t) { return NiceName(*t); }) ==
          "Potion List<Ptr<Potion>> Ptr<Potion> float[] Int16 UInt32 Int64 eHerb Color");
    CHECK_THROWS_WITH(KS_Generator::GenerateTypesCode({&TypeOf<Cauldron>()}),
                      "Cauldron.heat holds a Curve, which cannot be serialized");
    KS_Generator::GenerateObjectCode<Color>();
    CHECK(KS_Generator::GeneratedCode().find("        return object;\n    }\n\n") != std::string::npos);
    // Readable code is written only with the GenerateReadable option, which is not set here.
    CHECK(KS_Generator::GeneratedCode().find("Readable") == std::string::npos);
}
