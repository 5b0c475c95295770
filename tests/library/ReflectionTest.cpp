/*
 * Registers a small family of classes and then finds, reads, writes and calls their members by
 * name. The KV_ macros decide which names, parameter names, attributes and access levels the
 * queries see, so a registration can differ from the C++ declaration. The first case selects
 * members by flags, the second uses them on live objects, and the third covers names and relations
 * of the types themselves. The tables compare names in the order in which they are found, so the
 * order of registration matters.
 */
#include "core/Attributes.hpp"
#include "core/KivTuple.hpp"
#include "core/ReflectionExtensions.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/SerializableDictionary.hpp"
#include "engine/core/Array.hpp"
#include "engine/scene/Scene.hpp"
#include <doctest/doctest.h>

using Flags = KivBindingFlags;

// Abstract, so it may appear in lists of types but not among the concrete ones. One public and one
// private field show which of them a derived type passes on.
class Opening {
public:
    virtual ~Opening() = default;
    virtual void Shut() = 0;
    int width = 1;

private:
    int hinges = 2;
};

class Door : public Opening {
public:
    // Three letters, which the call of Knock below counts on.
    static inline std::string KIND = "oak";
    int max_knocks = 3;

    void Shut() override { open = false; }
    // Registered together with SetOpen as one property whose setter is not public.
    bool IsOpen() const { return open; }
    void SetOpen(bool value) { open = value; }
    int Knock(int times, const std::string& word) { return times * int(word.size()); }
    void Join(Ptr<Door>) {}

private:
    bool open = false;
};
struct TrapDoor : Door {};
struct Hatch : KivTuple<int, float> {};
// Final and impossible to create, which is what makes IsStatic true for it. The first parameter of
// Paint is the object it extends.
struct Painter final {
    Painter() = delete;
    static int Paint(Ptr<Opening> opening, int coats) { return opening->width * coats; }
};

// Shut is registered as non-public although C++ has it public, and the queries go by the
// registration. The attribute sits on Opening alone, so Door can only get it by inheritance.
KV_RECORD(Opening, void, width, hinges)
KV_MEMBERS(Opening, ReflectiveAttribute())
KV_RECORD(Door, Opening, max_knocks, open)
KV_MEMBERS(Door, Marked("max_knocks", NoteAttribute{"then it opens"}, ReadonlyAttribute()),
           StaticField("KIND", &Door::KIND),
           Property("IsOpen", &Door::IsOpen, &Door::SetOpen, eAccess::NonPublicSetter),
           Method("Knock", &Door::Knock, "times", "word", ShowAttribute()),
           Method("Join", &Door::Join, "other"), Method("Shut", &Door::Shut, eAccess::NonPublic))
KV_RECORD(TrapDoor, Door)
using HatchBase = KivTuple<int, float>;
KV_RECORD(Hatch, HatchBase)
KV_RECORD(Painter, void)
KV_MEMBERS(Painter, Extension("Paint", &Painter::Paint, "opening", "coats"))

template <class L> static std::string NamesOf(const L& list) {
    // The lists hold pointers to members or types, and both have a name.
    return JoinString(list, " ", [](auto* one) { return one->name; });
}

TEST_CASE("members are chosen by flags") {
    const TypeInfo& door = TypeOf<Door>();
    const TypeInfo &number = TypeOf<int>(), &nothing = TypeOf<void>();
    // A parameter list with the base type, while Join takes a Ptr<Door>: this tells exact matching
    // from loose matching.
    const TypeList anyOpening{&TypeOf<Ptr<Opening>>()};
    const std::string_view modules[] = {GetEngineModule(), door.module};
    // Inherited private members are left out: open and Shut are found, hinges is not. For the
    // parameters {} means any, so Join and Shut fit, while TypeList() means none and leaves only
    // Shut. The last argument asks for exact types: with true a list of Ptr<Opening> doesn't find
    // Join, with false it does. Knock never appears there, as it returns int and not void.
    const std::pair<MemberList, const char*> cases[] = {
        {GetMembers(door), "max_knocks open KIND IsOpen Knock Join Shut width hinges"},
        {GetAllMembers(door, &door), ""},
        {GetTypeMembers(door, Flags::InstancePublic), "max_knocks IsOpen Knock Join width"},
        {GetTypeMembers(door, Flags::InstancePrivate), "open Shut"},
        {GetTypeMembers(door, Flags::StaticAnyVisibility), "KIND"},
        {GetMembersBeneath<Opening>(door, Flags::InstancePublic, false), "max_knocks IsOpen Knock Join"},
        {GetMethods(door, nothing, {}, Flags::Default, true), "Join Shut"},
        {GetMethods(door, nothing, TypeList(), Flags::Default, true), "Shut"},
        {GetMethods(door, nothing, anyOpening, Flags::Default, true), ""},
        {GetMethods(door, nothing, anyOpening, Flags::Default, false), "Join"},
        {GetExtensionMethods(TypeOf<Ptr<Door>>(), modules, *anyOpening[0], number, TypeList{&number},
                             Flags::Public, false),
         "Paint"},
        {GetExtensionMethods(TypeOf<Ptr<Door>>(), modules, *anyOpening[0], number, {}, Flags::Public, true),
         ""},
    };
    for (const auto& [members, names] : cases) CHECK(NamesOf(members) == names);
    // Both lookups give the same pointer: TrapDoor shares the members of Door and has no copies.
    CHECK(GetMemberByName(door, "KNOCK", Flags::Default | Flags::IgnoreCase) ==
          CachedGetMember(TypeOf<TrapDoor>(), "Knock"));
    CHECK_FALSE(GetMemberFromAll(TypeOf<Transform>(), "enabled", Flags::InstanceAnyDeclaredOnly));
    CHECK((Flags::InstancePublic | Flags::ExcludeHiddenMembers).ToString() ==
          "ExcludeHiddenMembers | Instance | Public");
    // With false the given flag is taken away, so all members without the static ones remain.
    CHECK(Flags::SetOnlyIf(Flags::AllMembers, Flags::Static, false) == Flags::InstanceAnyVisibility);
    // Being 0, it can't be tested with &, which would give 0 for any flags.
    CHECK(int32_t(Flags::PartialNameMatch) == 0);
}

TEST_CASE("members are read, written and called by name") {
    // Dereferences what it finds, so it may only be used with names that are registered.
    const auto member = [](const char* name) -> auto& { return *CachedGetMember(TypeOf<Door>(), name); };
    const auto door = ActivatorInstance<Opening>(TypeOf<Door>());
    // Access levels guide the search only: a non-public setter, and below a non-public method, can
    // still be called.
    member("IsOpen").set(door.get(), Value::Of(true));
    CHECK(member("open").get(door.get()).As<bool>());
    Invoke(member("Shut"), door.get());
    CHECK(member("IsOpen").get(door.get()) == Value::Of(false));
    // A static field has no object, so null is passed. The call then gives 2 * 3 letters = 6.
    const Value arguments[] = {Value::Of(2), member("KIND").get(nullptr)};
    CHECK(member("Knock").invoke(door.get(), arguments).As<int>() == 6);
    // A float is refused for an int field rather than cut to 1. Missing arguments and an object of
    // too general a type throw as well.
    CHECK_THROWS_AS(member("width").set(door.get(), Value::Of(1.5f)), TypeError);
    CHECK_THROWS_AS(Invoke(member("Knock"), door.get()), TypeError);
    CHECK_THROWS_AS(ActivatorInstance<TrapDoor>(TypeOf<Door>()), TypeError);
    // One non-public accessor is enough to make a property non-public, and null counts as not
    // public.
    CHECK((IsPublic(&member("width")) && !IsPublic(&member("IsOpen")) && !IsPublic(nullptr)));

    CHECK(GetAttribute<NoteAttribute>(member("max_knocks"))->Value == "then it opens");
    CHECK((IsDefined<ShowAttribute>(member("Knock")) && !HasAttribute<ShowAttribute>(member("Join"))));
    // Without the flag only the type's own attributes are looked at.
    CHECK((!GetCustomAttribute<ReflectiveAttribute>(TypeOf<Door>()) &&
           GetCustomAttributes<ReflectiveAttribute>(TypeOf<Door>(), true).size() == 1));
    CHECK_FALSE(AnyDefined<ReflectiveAttribute>(member("Knock").attributes));
    CHECK(NiceName(member("max_knocks")) == "Max Knocks");
    CHECK(GetFullName(member("Knock")) == "Knock(int times, string word)");
    // An extension is shown as it is called, without the object it extends.
    CHECK(GetFullName(*CachedGetMember(TypeOf<Painter>(), "Paint")) == "[ext] Paint(int coats)");

    const auto object = SceneObject::Make("Lamp");
    CachedGetMember(TypeOf<SceneObject>(), "active")->set(object.Get(), Value::Of(false));
    CHECK_FALSE(object->IsActiveInHierarchy());   // the setter ran
}

TEST_CASE("names and relations of types") {
    const TypeInfo& nested = TypeOf<std::vector<Array<std::string>>>();
    const TypeInfo& dictionary = TypeOf<SerializableDictionary<std::string, std::optional<float>>>();
    CHECK(NiceName(nested) == "List<string[]>");
    CHECK(NiceName(dictionary) == "SerializableDictionary<string, float?>");
    // NiceName writes types in C# style, SourceName as they stand in C++.
    CHECK(SourceName(TypeOf<std::vector<Ptr<Door>>>()) == "std::vector<Ptr<Door>>");
    // A dictionary is a collection but has no order by index, so it isn't a list.
    CHECK((IsIList(nested) && IsCollection(dictionary) && !IsIList(dictionary) &&
           IsSubclassOfRawGeneric(nested, Generic::List)));
    CHECK((IsStatic(TypeOf<Painter>()) && IsStruct(TypeOf<Vec2>()) && !IsNumeric(TypeOf<char>())));
    // A type is not a subclass of itself, although GetAllTypesOf below does include the type asked
    // for.
    CHECK((IsSubclassOf<Opening>(TypeOf<Door>()) && !IsSubclassOf<Door>(TypeOf<Door>())));
    // Hatch has no arguments of its own; they are found in its parent. Door has no such parent,
    // which throws instead of giving an empty list.
    CHECK(NamesOf(GetGenericArgsInRawParents(TypeOf<Hatch>(), KIV_TUPLE)) == "Int32 Float");
    CHECK_THROWS(GetParentGenericArguments(TypeOf<Door>(), KIV_TUPLE));

    // From the nearest parent upwards.
    CHECK(NamesOf(GetBaseTypes(TypeOf<TrapDoor>())) == "Door Opening");
    CHECK(NamesOf(GetAllTypesOf<Opening>()) == "Door Opening TrapDoor");
    // With true only direct children count, so TrapDoor is missing.
    CHECK(NamesOf(GetConcreteChildren(TypeOf<Opening>(), true)) == "Door");
    CHECK((Contains(GetAllEngineTypesOf<Component>(), &TypeOf<Transform>()) &&
           GetAllUserTypesOf<Transform>().empty()));
    CHECK(GetDefaultValue(TypeOf<Color>()).As<Color>() == Color::CLEAR);
    // The default of a text is no value at all, while creating one gives an empty text.
    CHECK((!GetDefaultValue(TypeOf<std::string>()) &&
           CreateInstance(TypeOf<std::string>()).ToString().empty()));
}
