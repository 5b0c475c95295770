/*
 * Checks the general helpers for lists, weighted choices, copies and tuples, and the dictionary
 * that is stored as JSON. List changes run from a table, with a fresh {1, 2, 3} for each row. The
 * copies use beads that share a pearl, to see whether the sharing survives. The dictionary is
 * looked at down to its buckets, then loaded from JSON damaged on purpose.
 */
#include "core/EnumExtensions.hpp"
#include "core/KivTuple.hpp"
#include "core/MiscExtensions.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/SerializableDictionary.hpp"
#include "tests/LoggedLines.hpp"
#include <doctest/doctest.h>

using Ints = std::vector<int>;
using Texts = std::vector<std::string>;
using Prices = SerializableDictionary<int, std::string, IntComparer>;

enum class eWeather { Light_Rain_Today, Sun };
struct Bead {
    virtual ~Bead() = default;
    int size = 0;
    Ptr<Bead> next;
};
struct Pearl : Bead {
    float shine = 0;
};
struct Necklace {
    std::vector<Ptr<Bead>> beads;
    Prices prices;
};
KV_ENUM(eWeather, Light_Rain_Today, Sun)
KV_RECORD(Bead, void, size, next)
KV_RECORD(Pearl, Bead, shine)
KV_RECORD(Necklace, void, beads, prices)

static bool IsEven(int n) { return n % 2 == 0; }

TEST_CASE("changing a list in place") {
    struct Case {
        std::string_view what;
        void (*change)(Ints&);
        Ints expected;
    };
// Gives a row the call as text, for the failure message, and as a function that works on l. The
// macro takes one argument, so a comma must stand inside the call's parentheses.
#define ON_1_2_3(call) #call, [](Ints & l) { call; }
    // Some results need a second look. MoveElementDown at the last place swaps with the first,
    // giving {3, 2, 1}. RemoveAll drops both 1s of {1, 2, 3, 1}, BatchRemove just the first. Mult
    // cuts 2.5 to 2 before it multiplies, so 3 becomes 6 and not 7. For checks the length as it
    // goes: 1 is removed at i = 0, 3 at i = 1, and 2 stays. UpdateArray keeps 1, 2, 3 and takes
    // just the 8 from a longer list, but takes a shorter one whole. SubSection fills up with zeros
    // where SubList stops at the end.
    const Case cases[] = {
        {ON_1_2_3(Shift(l, true)), {3, 1, 2}},
        {ON_1_2_3(Shift(l, false)), {2, 3, 1}},
        {ON_1_2_3(MoveElementDown(l, 2)), {3, 2, 1}},
        {ON_1_2_3(MoveElementUp(l, 0)), {3, 2, 1}},
        {ON_1_2_3(MoveItem(l, 0, 2)), {2, 3, 1}},
        {ON_1_2_3(Insert(l, Pop(l))), {3, 1, 2}},
        {ON_1_2_3(ClearAndAdd(l, RemoveLast(l))), {3}},
        {ON_1_2_3(AddMultiple(RemoveAtAndGet(l, 1), {4, 5})), {1, 3, 4, 5}},
        {ON_1_2_3(AddUniqueRange(l, Ints({4, 4, 1}))), {1, 2, 3, 4}},
        {ON_1_2_3(AddRange(l, Ints({4, 5}), IsEven)), {1, 2, 3, 4}},
        {ON_1_2_3(InsertIfNotExists(l, 2); InsertIfNotExists(l, 0)), {0, 1, 2, 3}},
        {ON_1_2_3(RemoveAll(AddAndGet(l, 1), 1)), {2, 3}},
        {ON_1_2_3(BatchRemove(AddAndGet(l, 1), Ints({1, 9}))), {2, 3, 1}},
        {ON_1_2_3(RemoveAllExcept(l, 1)), {2}},
        {ON_1_2_3(RemoveAllExcept(l, 5)), {}},
        {ON_1_2_3(SetDefault(l); SetLast(l, 7)), {0, 0, 7}},
        {ON_1_2_3(CopyFrom(l, Ints({8, 9}))), {8, 9, 3}},
        {ON_1_2_3(Populate(l, [](int i) { return i * i; })), {0, 1, 4}},
        {ON_1_2_3(Mult(l, 2.5f)), {2, 4, 6}},
        {ON_1_2_3(FillToCapacity(ClearAndGet(l))), {0, 0, 0}},
        {ON_1_2_3(AdjustSize(
             l, 1, [&](int i) { RemoveAtAndReturn(l, i); }, [] {})),
         {1}},
        {ON_1_2_3(For(l, [&](int i) { SafeRemove(l, l[i]); })), {2}},
        {ON_1_2_3(RunFuncOnIndex(l, 3, [&](int) { l.clear(); })), {1, 2, 3}},
        {ON_1_2_3(KivUtils::UpdateList(l, 4)), {1, 2, 3, 0}},
        {ON_1_2_3(KivUtils::UpdateArray(l, {5, 6, 7, 8})), {1, 2, 3, 8}},
        {ON_1_2_3(KivUtils::UpdateArray(l, {5, 6})), {5, 6}},
        {ON_1_2_3(KivUtils::NewOrClear(l); KivUtils::ArrayAdd(l, 4)), {4}},
        {ON_1_2_3(l = GetReversed(l)), {3, 2, 1}},
        {ON_1_2_3(l = SubList(l, 1, 9)), {2, 3}},
        {ON_1_2_3(l = SubList(l, 2, 1)), {}},
        {ON_1_2_3(l = SubSection(l, 1, 4)), {2, 3, 0, 0}},
        {ON_1_2_3(l = SubSection(l, 1, -1)), {2, 3}},
        {ON_1_2_3(l = GetArrayCopy(Disinclude(l, 2))), {1, 3}},
        {ON_1_2_3(l = UnionAll(std::vector({l, {2, 4}}))), {1, 2, 3, 4}},
        {ON_1_2_3(l = IntersectAll(std::vector({l, {2, 3, 4}, {3, 2}}))), {2, 3}},
        {ON_1_2_3(l = Zip(l, Ints({10, 20}), std::plus())), {11, 22}},
        {ON_1_2_3(l = GetDuplicates(AddAndGet(l, 1)).at(0).second), {0, 3}},
        {ON_1_2_3(l = KivUtils::GetArray(5, 2)), {5, 4, 3, 2}},
        {ON_1_2_3(RandomIntStack(l, 4); ShuffleArray(l, 1); std::ranges::sort(l = GetShuffledCopy(l))),
         {0, 1, 2, 3}},
    };
    for (const Case& c : cases) {
        INFO(c.what);
        Ints list{1, 2, 3};
        c.change(list);
        CHECK(list == c.expected);
    }
    Ints list{1, 2, 3};
    CHECK_THROWS_AS(MoveItem(list, 0, 3), std::out_of_range);
    CHECK_THROWS_AS(Swap(list, -1, 0), std::out_of_range);
    CHECK(IsEqualTo(list, std::array{1, 2, 3}));
    Texts names{"a", "b", "a", "a"};
    // The names are changed in place, as the next check shows; b, which occurs once, gets no
    // number.
    CHECK(JoinString(Uniqify(names), ",") == "a (1),b,a (2),a (3)");
    CHECK(JoinString(names, "+", 1, 2) == "b+a (2)");
}

TEST_CASE("questions to a list") {
    const Ints list{0, 7, 7, 2};
    int found = 0, up = 3, down = 0;
    WrapIncrement(list, up);
    WrapDecrement(list, down);
    const auto map = CreateDictionary(Texts{"a", "b"}, list);
    // up stood at the last index and wraps to 0, down goes from 0 to 3. Of the equal 7s the first
    // counts as greatest, an empty list gives -1, and 0 counts as null.
    CHECK(Ints{up, down, GetMaxIndex(list), GetMaxIndex({}), NotNullCount(list), FirstNotNull(list),
               FirstItem(list)} == Ints{0, 3, 1, -1, 3, 7, 0});
    // Given a value, FindValue returns its position, 3; given a condition, the element itself, 7.
    // The sum wraps round past INT32_MAX.
    CHECK(Ints{FindValue(list, 2), FindValue(list, [](int n) { return n > 2; }),
               FindElement(list, std::function<bool(int)>()),
               GetSum(Ints{INT32_MAX, 1})} == Ints{3, 7, 0, INT32_MIN});
    CHECK(Ints{ValueOrDefault(list, 9), ValueOrDefault(map, "b"), ValueOrDefault(map, "c", 5)} ==
          Ints{0, 7, 5});
    CHECK((Contains(list, 2, found) && found == 3 && !ContainsValue(list, 1) && !IsUnique(list)));
    CHECK((IndexInRange(list, 3) && !IsInRange(4, list)));
    CHECK_THROWS(CreateDictionary(list, list));

    // The smallest threshold above the draw wins, and the largest when none is above it.
    CHECK(GetValueOfChance(Ints{3, 2, 2, -1}, [](int n) { return float(n); }) == 2);
    // Nothing is above the draw here, so the largest wins, and of the two -1s the later.
    CHECK(GetIndexOfChance(Ints{-1, -2, -1}, [](int n) { return float(n); }) == 2);
    CHECK(Ints{WeightedRandom(Ints{0, 0}), WeightedRandom(Ints{0, 5})} == Ints{0, 1});
    CHECK(Contains(Texts{"Light Rain Today", "Sun"}, ToStringNice(RandomValue<eWeather>())));
    CHECK(ToStringLower(eWeather::Sun) + ToStringUpper(eWeather::Sun) == "sunSUN");
}

TEST_CASE("copies of shared records") {
    Necklace necklace;
    const auto pearl = Ptr<Pearl>::Make();
    pearl->shine = 2;
    // The true asks for a new Bead in the added place; a null there would break the next line.
    KivUtils::UpdateList(necklace.beads, 1, true);
    necklace.beads[0]->next = pearl;
    CHECK((AddIfNotNull(necklace.beads, pearl) && !AddIfNotNull(necklace.beads, nullptr)));
    CHECK_THROWS_WITH(AddIfNotNull(necklace.beads, nullptr, true, "a bead"), "a bead");
    necklace.beads.emplace_back();
    CHECK((AnyIs<Pearl>(necklace.beads) && ClearNulls(necklace.beads).size() == 2));

    const Necklace copy = DeepCopy(necklace);
    const auto pearls = ToList<Pearl>(copy.beads);
    REQUIRE(pearls.size() == 1);
    // The pearl hangs in the list and behind the first bead. The copy must have one new pearl in
    // both places, not two.
    CHECK((pearls[0] != pearl && pearls[0]->shine == 2 && pearls[0] == copy.beads[0]->next));

    Ptr<Bead> shallow;
    KivUtils::AllocIfNull(shallow);
    KivUtils::ReflectiveClone(shallow.get(), necklace.beads[0].get());
    CHECK(shallow->next == pearl);
    CHECK(DeepCopyJson<Pearl>(*pearl)->shine == 2);
    CHECK(DeepCopyJson(*pearl, TypeOf<Bead>()).GetIf<Bead>());
    CHECK(GetBytes(GetString(ToByteArray(*pearl))) == ToByteArray(*pearl));
}

TEST_CASE("tuples and keys") {
    const auto tuple = Tuple::Create(1, std::string("a"));
    CHECK(tuple.ToString() == "[1, a]");
    CHECK((tuple.Equals(Value::Of(tuple)) && !tuple.Equals(Value::Of(Tuple::Create(1, 2)))));
    CHECK(Tuple::Create(1, 2).GetHashCode() == 31 + 2 + 16337);
    // 4294967297 is 2^32 + 1, so its low 32 bits equal the key 1.
    CHECK(LongMap<int>{{1, 5}, {4294967297, 6}}.at(4294967297) == 6);   // the same hash
}

TEST_CASE("a stored dictionary keeps its slots, and a damaged one fails instead of hanging") {
    // 1, 4 and 7 each leave 1 when divided by 3.
    Prices prices(std::map<int, std::string>{{1, "a"}, {4, "b"}, {7, "c"}});   // one chain
    // The key alone decides: the value stored under 4 is "b".
    CHECK(prices.Remove({4, "whatever"}));
    auto walk = prices.GetEnumerator();
    // Three adds and a removal made version 4. 10 takes the slot that 4 left, which is why it
    // stands second in Keys.
    prices.Add({10, "d"});
    CHECK_THROWS_WITH(walk.Reset(), "Enumerator version 4 != Dictionary version 5");
    CHECK_THROWS_WITH(prices.Add(1, "x"), "Key already exists: 1");
    prices.Set(2, "e");   // grows
    CHECK(prices.Keys() == Ints{1, 10, 7, 2});
    Prices::Pair room[4];
    CHECK_THROWS_AS(prices.CopyTo(room, 1), std::invalid_argument);

    const std::string stored = ToJson(prices);
    // With 7 buckets, key 1 (slot 0) falls into bucket 1, key 10 (slot 1) into 3, key 7 (slot 2)
    // into 0 and key 2 (slot 3) into 2; -1 marks an empty bucket.
    CHECK(Contains(stored, R"("_Buckets":[2,0,3,1,-1,-1,-1])"));
    const auto read = FromJson<Prices>(stored);
    CHECK((read->AsDictionary() == prices.AsDictionary() && read->Contains({7, "c"}) &&
           read->ContainsValue("d")));
    read->Clear();
    CHECK((read->Count() == 0 && read->Get(1, "none") == "none"));

    const auto damaged = [&](const char* from, const char* to) {
        return FromJson<Prices>(Replaced(stored, from, to));
    };
    // 8 falls into bucket 1 as 1 does, so the search starts at slot 0, whose next is now itself;
    // in the check after it, 99 points outside the table.
    CHECK_THROWS(damaged(R"("_Next":[-1)", R"("_Next":[0)")->ContainsKey(8));
    CHECK_THROWS(damaged(R"("_Next":[-1)", R"("_Next":[99)")->ContainsKey(8));
    CHECK_THROWS(damaged(R"("_Keys":[1,)", R"("_Keys":[)")->ContainsKey(1));
    LoggedLines log;
    std::string value;
    // Key 2 lies in slot 3, but three values are left, so the lookup logs and gives up instead of
    // throwing.
    CHECK_FALSE(damaged(R"(,"e","","","")", "")->TryGetValue(2, value));
    CHECK(log.Take() == Texts{"Index bigger??? 3/3"});
    CHECK(Ints{PrimeHelper::GetPrime(100), PrimeHelper::GetPrime(7199370), PrimeHelper::ExpandPrime(3)} ==
          Ints{107, 7199371, 7});
}
