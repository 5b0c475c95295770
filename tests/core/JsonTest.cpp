/*
 * Writes records as JSON, reads them back and looks at what the reader does with texts that do not
 * fit. Make and Read start from the defaults of the constructors and pass over values of the wrong
 * kind; Check goes through the same text and names these places. A text that is not one whole
 * object fails altogether and gives a problem to show.
 */
#include "engine/core/Json.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Record.hpp"
#include <doctest/doctest.h>

enum class eMetal { None = -1, Copper = 0, Silver = 1 };
KV_ENUM(eMetal, None, Copper, Silver)

enum class eSeal : uint64_t { Old = 1, Rare = 2, Last = 1ull << 63 };
// The highest bit does not fit into int64_t, so this flag shows that flags are kept as unsigned
// numbers.
KV_FLAGS(eSeal, Old, Rare, Last)

struct CoinBase {
    int id = 0;
    std::string name = "unnamed";
    virtual ~CoinBase() = default;
};
KV_RECORD(CoinBase, void, id, name)

struct Coin : CoinBase {
    eMetal metal = eMetal::Silver;
    eSeal seals{};
    float weight = 1.5f;
    Vec2 size{0};
    DateTime minted;
    std::optional<int> owner;
    std::vector<int8_t> marks;
    int oldPrice = 0;
    bool shown = false;
};
// An Obsolete field is read but no longer written; a NotSaved one is neither read nor written.
KV_RECORD(Coin, CoinBase, metal, seals, weight, size, minted, owner, marks, (oldPrice, Obsolete),
          (shown, NotSaved))

struct Purse {
    std::vector<Ptr<Coin>> coins;
    Ptr<Purse> inner;
    double value = 0;
    int64_t large = 0;
};
KV_RECORD(Purse, void, coins, inner, value, large)

TEST_CASE("records are written with their base first, and read back the same") {
    Purse purse;
    purse.coins.push_back(Ptr<Coin>::Make());
    Coin& coin = *purse.coins[0];
    coin.name = "\"Sol\"\n\u00e9\x01";
    coin.metal = eMetal(17);   // of a newer server
    coin.seals = eSeal::Last;
    // Written as a double this would become 0.10000000149011612; the text must stay at 0.1.
    coin.weight = 0.1f;
    coin.minted = *DateTime::FromText("2026-02-28 23:59:01");
    coin.marks = {-128, 127};
    // This field and the next get values other than their defaults, so their absence from the text
    // below is no accident.
    coin.oldPrice = 5;
    coin.shown = true;
    purse.value = 0.1 + 0.2;
    purse.large = INT64_MIN;
    const std::string text = Json::Write(purse);
    // The accented letter stands in an ordinary literal, because a raw one would keep its escape
    // as six characters. It is written as UTF-8, while the control character becomes an escape.
    CHECK(text == R"({"coins":[{"id":0,"name":"\"Sol\"\n)"
                  "\u00e9"
                  R"(\u0001","metal":17,"seals":9223372036854775808,"weight":0.1,"size":{"x":0,"y":0},)"
                  R"("minted":"2026-02-28 23:59:01","owner":null,"marks":[-128,127]}],"inner":null,)"
                  R"("value":0.30000000000000004,"large":-9223372036854775808})");

    std::string problem;
    const Ptr<Purse> back = Json::Make<Purse>(text, &problem);
    REQUIRE_MESSAGE(back, problem);
    CHECK(Json::Write(*back) == text);
    CHECK(Json::Write(*Json::Make<Purse>(Json::Write(purse, Json::eLayout::Indented))) == text);
    CHECK(Json::Check(text, TypeOf<Purse>()).empty());
}

TEST_CASE("what a text leaves out or gets wrong keeps the value of the constructor") {
    struct Case {
        std::string_view what;
        std::string_view text;
        std::string_view remark;
    };
    const Case cases[] = {
        {"nothing", "{}", ""},
        {"null", R"({"name":null,"metal":null,"marks":null,"weight":null,"size":null})", ""},
        {"another case", R"({"Name":"x"})", "unknown key \"Name\""},
        {"unknown key with a large value", R"({"new":{"name":["x",{"name":1}]}})", "unknown key \"new\""},
        {"a field that is not saved", R"({"shown":true})", "unknown key \"shown\""},
        {"text for a number", R"({"weight":"heavy"})", "weight: a value of another kind is expected"},
        {"text for one that may be absent", R"({"owner":"me"})",
         "owner: a value of another kind is expected"},
        {"text for a list", R"({"marks":"no"})", "marks: a value of another kind is expected"},
        {"list for a text", R"({"name":["x"]})", "name: a value of another kind is expected"},
        {"object for a list", R"({"marks":{"name":"x"}})", "marks: a value of another kind is expected"},
        {"no such name", R"({"metal":"Gold"})", "metal: a value of another kind is expected"},
        {"no such day", R"({"minted":"2026-02-30 00:00:00"})", "minted: a value of another kind is expected"},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        const Ptr<Coin> coin = Json::Make<Coin>(c.text);
        REQUIRE(coin);
        // A wrong value costs nothing but its own field: the object is still made and equals a
        // fresh one.
        CHECK(Json::Write(*coin) == Json::Write(Coin()));
        CHECK_FALSE(coin->shown);
        const auto remarks = Json::Check(c.text, TypeOf<Coin>());
        CHECK(remarks.empty() == c.remark.empty());
        if (!remarks.empty()) CHECK(remarks[0].find(c.remark) != std::string::npos);
    }
}

TEST_CASE("values are read as exactly as their field allows") {
    Coin coin;
    REQUIRE(Json::Read(
        R"({"marks":[300,-300,1.9,1e1],"weight":3e38,"seals":"Old, Last","metal":"Copper","owner":7,
                          "oldPrice":3,"id":-2147483649,"size":{"y":2},"id":12})",
        coin));
    // Numbers beyond the range of int8_t stop at its ends (300 gives 127, -300 gives -128), and
    // 1.9 loses its fraction.
    CHECK(coin.marks == std::vector<int8_t>{127, -128, 1, 10});
    CHECK(coin.weight == 3e38f);
    CHECK(uint64_t(coin.seals) == (1 | 1ull << 63));
    CHECK(coin.metal == eMetal::Copper);
    CHECK(coin.owner == 7);
    CHECK(coin.oldPrice == 3);
    // id comes twice: the first value is one below the smallest int, and the second one wins.
    CHECK(coin.id == 12);
    CHECK(coin.size == Vec2(0, 2));

    Purse purse;
    REQUIRE(Json::Read(R"({"coins":[null,{"id":1},[],5,"x"]})", purse));   // lists hold no gaps
    REQUIRE(purse.coins.size() == 5);
    // null, the list, the number and the text become a Coin with its defaults, so held can be used
    // without a test for null.
    for (const auto& held : purse.coins) CHECK(held->name == "unnamed");
}

TEST_CASE("a text that is no object is a failure that names the place") {
    std::string deep = "{}";
    // 100,000 levels could exhaust the stack of a reader that calls itself for a level and has no
    // limit.
    for (int i = 0; i < 100'000; ++i) deep.insert(0, "{\"inner\":");
    struct Case {
        std::string_view text, problem;
    };
    const Case cases[] = {
        {"", "line 1: an object is expected"},
        {"[1]", "line 1: an object is expected"},
        {"<html>", "line 1: an object is expected"},
        {"{\n\"coins\":[{},\n{\"id\":1 \"name\"",
         "line 3, coins[1].id: Missing a comma or '}' after an object member."},
        {"{} {}", "line 1: The document root must not be followed by other values."},
        {deep, "too many levels"},
    };
    for (const Case& c : cases) {
        std::string problem;
        CHECK_FALSE(Json::Make<Purse>(c.text, &problem));
        INFO(problem);
        CHECK(problem.find(c.problem) != std::string::npos);
    }
}
