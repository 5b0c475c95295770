/*
 * Answers questions about types and members at run time: names for display and for source code,
 * inheritance, generic arguments, attributes, members and methods; it also makes default values
 * and instances. Questions about types climb the `base` chain or filter the sorted list of
 * GetAllTypes. Those about members mostly start at GetTypeMembers, and searches for methods
 * compare parameters through Binds and IsA. Some answers stay in static tables that are filled at
 * the first call and not renewed, so types must be complete by then.
 */
#include "core/ReflectionExtensions.hpp"
#include "core/KivTuple.hpp"
#include "core/SequenceExtensions.hpp"
#include "core/SerializableDictionary.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Asset.hpp"
#include "engine/scene/Component.hpp"

using Flags = KivBindingFlags;
using Names = std::unordered_map<std::string_view, std::string_view>;

// Known by their addresses: InterfacesOf hands them out and Contains looks for them. Being
// constinit, they are ready before any static object that is built at run time.
constinit const TypeInfo Interface::IList{.name = "IList"};
constinit const TypeInfo Interface::ICollection{.name = "ICollection"};

// The entry of the key, made when it is first asked for.
template <class Map, class F>
static const auto& Remembered(Map& known, const typename Map::key_type& key, F make) {
    // make() may add entries to the same map, as NiceName does for the parts of a type, so no
    // iterator is kept across it. The maps used here are unordered_maps, whose entries stay in
    // place as they grow, so references given out earlier remain valid.
    const auto found = known.find(key);
    return found != known.end() ? found->second : known.emplace(key, make()).first->second;
}

template <class T> static std::vector<T> Joined(std::vector<T> first, const std::vector<T>& second) {
    AddMultiple(first, second);
    return first;
}

// Names arrays, optionals and types made from a definition, and leaves the naming of their parts
// to nameOf. With NiceName as nameOf, an array of optional Int32 becomes int?[]. An empty text
// tells the caller that the type is not composed.
std::string ComposedName(const TypeInfo& type, const std::function<std::string(const TypeInfo&)>& nameOf) {
    if (type.isArray) return nameOf(type.element()) + "[]";
    if (type.kind == eKind::Optional) return nameOf(type.element()) + "?";
    if (!type.definition) return "";
    return Formatted("{0}<{1}>", type.name,
                     JoinString(GetGenericArguments(type), ", ", [&](auto* t) { return nameOf(*t); }));
}

const std::string& NiceName(const TypeInfo& type) {
    static std::unordered_map<const TypeInfo*, std::string> known;
    return Remembered(known, &type, [&] {
        const std::string composed = ComposedName(type, [](const TypeInfo& part) { return NiceName(part); });
        return composed.empty() ? TypeNameGauntlet(type) : composed;
    });
}

std::string TypeNameGauntlet(const TypeInfo& type) {
    static const Names TypeNameAlternatives{{"Float", "float"},
                                            {"Int32", "int"},
                                            {"Text", "string"},
                                            {"Bool", "bool"},
                                            {"Object", "EngineObject"}};
    return std::string(ValueOrDefault(TypeNameAlternatives, type.name, type.name));
}

std::string SourceName(const TypeInfo& type) {
    static const Names inSource{{"Text", "std::string"},
                                {"Date", "DateTime"},
                                {"List", "std::vector"},
                                {"Optional", "std::optional"}};
    // Relies on the order of eKind, where all up to Double are written in lower case: Int32
    // becomes int32_t, Float becomes float.
    if (type.kind <= eKind::Double || &type == &TypeOf<void>())
        return LowerCase(type.name) + (Contains(type.name, "Int") ? "_t" : "");
    const std::string name(ValueOrDefault(inSource, type.name, type.name));
    // An array has no definition to ask, so its element stands in as the one argument.
    const TypeList parts = type.isArray ? TypeList{&type.element()} : GetGenericArguments(type);
    return parts.empty() ? name
                         : name + "<" + JoinString(parts, ", ", [](auto* t) { return SourceName(*t); }) + ">";
}

std::string NiceName(const MemberInfo& member) {
    return SplitPascalCase(
        ToTitleCase(member.kind == eMemberKind::Method ? GetFullName(member) : std::string(member.name)));
}

std::string GetFullName(const MemberInfo& method, std::string_view extensionMethodPrefix) {
    return Formatted("{0}{1}({2})", method.isExtension ? extensionMethodPrefix : "", method.name,
                     GetParamsNames(method));
}

std::string GetParamsNames(const MemberInfo& method) {
    return JoinString(GetActualParams(method), ", ", [](const ParameterInfo& p) {
        return Formatted("{0} {1}", NiceName(p.type()), p.name);
    });
}

// Lists are both interfaces; what derives from the serializable dictionary is a collection alone.
static TypeList InterfacesOf(const TypeInfo& type) {
    if (type.kind == eKind::List) return {&Interface::IList, &Interface::ICollection};
    return IsSubclassOfRawGeneric(type, SERIALIZABLE_DICTIONARY) ? TypeList{&Interface::ICollection}
                                                                 : TypeList();
}

// Two references, or two pointers, are compared by what they point to, so a pointer to a derived
// type passes for one to its base. One of each is not unwrapped.
bool IsA(const TypeInfo& type, const TypeInfo& other) {
    if (type.ref && other.ref) return type.element().IsA(other.element());
    if (type.ptr && other.ptr) return type.element().IsA(other.element());
    return type.IsA(other) || IsImplementerOfRawGeneric(type, other);
}

// Relies on the numbers standing together in eKind, from Int8 to Double. char is ruled out by its
// type, whatever its kind.
bool IsNumeric(const TypeInfo& type) {
    return type.kind >= eKind::Int8 && type.kind <= eKind::Double && &type != &TypeOf<char>();
}

bool IsValueType(const TypeInfo& type) {
    return !type.ptr && !type.ref && type.kind != eKind::Text && type.kind != eKind::List &&
           type.kind != eKind::Object;
}

// Also rests on the order of eKind: a new kind placed after Flags counts as a struct unless
// IsValueType rules it out.
bool IsStruct(const TypeInfo& type) { return IsValueType(type) && type.kind > eKind::Flags; }

bool IsSubclassOfRawGeneric(const TypeInfo& toCheck, const TypeInfo& baseType) {
    // Starts at the type itself, so a plain type or a definition counts as its own subclass. A
    // type made from a definition is compared by that definition: with List as baseType, a list of
    // any element matches. A baseType that was itself made from a definition is not found this
    // way.
    for (const TypeInfo* t = &toCheck; t; t = t->base)
        if ((t->definition ? t->definition : t) == &baseType) return true;
    return false;
}

bool IsImplementerOfRawGeneric(const TypeInfo& type, const TypeInfo& baseType) {
    return Contains(InterfacesOf(type), &baseType);
}

bool IsSubclassOrImplementerOfRawGeneric(const TypeInfo& type, const TypeInfo& baseType) {
    return IsSubclassOfRawGeneric(type, baseType) || IsImplementerOfRawGeneric(type, baseType);
}

// Nearest base first, without the type itself.
TypeList GetBaseClasses(const TypeInfo& type) {
    return type.base ? Joined({type.base}, GetBaseClasses(*type.base)) : TypeList();
}
TypeList GetBaseTypes(const TypeInfo& type) { return Joined(GetBaseClasses(type), InterfacesOf(type)); }

TypeList GetGenericArguments(const TypeInfo& type) {
    // Such types keep their single argument in `element`, so `arguments` is read only for the
    // others.
    if (type.definition && type.element) return {&type.element()};
    TypeList arguments;
    for (const TypeGetter argument : type.arguments) arguments.push_back(&argument());
    return arguments;
}

// Takes turns with FirstBaseGenArgs to climb until a type made from a definition turns up: for a
// class that derives from Box<int>, the answer is int. Past the root it is an empty list.
TypeList GetGenericArgsInThisOrAbove(const TypeInfo& type) {
    return type.definition ? GetGenericArguments(type) : FirstBaseGenArgs(type);
}
TypeList FirstBaseGenArgs(const TypeInfo& type) {
    return type.base ? GetGenericArgsInThisOrAbove(*type.base) : TypeList();
}

TypeList GetGenericArgsInRawParents(const TypeInfo& source, const TypeInfo& rawParentType) {
    // Begins at the base, so the arguments of source itself are not considered even if it is made
    // from rawParentType.
    for (const TypeInfo* t = source.base; t; t = t->base)
        if (t->definition == &rawParentType) return GetGenericArguments(*t);
    return {};
}

TypeList GetParentGenericArguments(const TypeInfo& type, const TypeInfo& parentDefinition) {
    const TypeList arguments = GetGenericArgsInRawParents(type, parentDefinition);
    // An empty list is the sign that no base matched.
    if (arguments.empty())
        throw TypeError(Formatted("{0} derives from no {1}", type.name, parentDefinition.name));
    return arguments;
}

// For a list of pointers or references this is the type they point to, not the pointer type. Null
// for what is no list.
const TypeInfo* GetSqeuenceElementType(const TypeInfo& list) {
    if (list.kind != eKind::List) return nullptr;
    const TypeInfo& element = list.element();
    return element.ptr || element.ref ? &element.element() : &element;
}

// The type's own attributes come first, then those of each base in turn.
AttributeList GetAttributes(const TypeInfo& type, bool inherit) {
    return Joined(GetAttributes(type),
                  inherit && type.base ? GetAttributes(*type.base, true) : AttributeList());
}

AttributeList GetAttributes(const MemberInfo& member, bool inherit) {
    if (!inherit) return member.attributes;
    AttributeList all;
    // Matched by name alone, so overloads of a method bring in their attributes too.
    for (const MemberInfo* other : CachedGetMembers(*member.declaringType))
        if (other->name == member.name) AddMultiple(all, other->attributes);
    return all;
}

// An attribute of a derived type counts as well. Only the member's own list is searched, nothing
// inherited.
bool IsDefined(const MemberInfo& member, const TypeInfo& attributeType) {
    return std::ranges::any_of(member.attributes,
                               [&](const Value& a) { return a.Type()->IsA(attributeType); });
}

MemberList GetTypeMembers(const TypeInfo& type, Flags flags) {
    MemberList members;
    // Each member is asked for by two flags, one for static or instance and one for its
    // visibility.
    for (const MemberInfo& member : TypeMembers::Of(type).members)
        if (flags.IsSet((member.isStatic ? Flags::Static : Flags::Instance) |
                        (member.isPublic ? Flags::Public : Flags::NonPublic)))
            members.push_back(&member);
    // The mask leaves bases with the public instance part of the flags, so their static and
    // non-public members stay out. GetAllMembers is the way to reach those.
    if (type.base && flags.IsNotSet(Flags::DeclaredOnly))
        AddMultiple(members, GetTypeMembers(*type.base, flags & Flags::InstancePublic));
    return members;
}

MemberList GetAllMembers(const TypeInfo& type, const TypeInfo* peak, Flags flags) {
    MemberList members;
    // Asks every type on the way with the full flags, and so finds what GetTypeMembers hides in
    // bases. The walk ends before peak; with null, or a peak that is no base of the type, it goes
    // up to the root. DeclaredOnly limits each step to the members of that one type.
    for (const TypeInfo* t = &type; t && t != peak; t = t->base)
        AddMultiple(members, GetTypeMembers(*t, flags));
    return members;
}

const MemberInfo* GetMemberFromAll(const TypeInfo& type, std::string_view name, const TypeInfo* peak,
                                   Flags flags) {
    return FindElement(GetAllMembers(type, peak, flags),
                       [&](const MemberInfo* m) { return m->name == name; });
}

const MemberInfo* GetMemberFromAll(const TypeInfo& type, std::string_view name, Flags flags) {
    // Keeps the search below the common base of components or assets, whose own members are thus
    // not found. For Component or Asset itself the walk ends at once and the answer is null.
    const TypeInfo* peak = IsA<Component>(type) ? &TypeOf<Component>()
                           : IsA<Asset>(type)   ? &TypeOf<Asset>()
                                                : nullptr;
    return GetMemberFromAll(type, name, peak, flags);
}

static MemberList MembersNamed(const TypeInfo& type, std::string_view name, Flags flags) {
    return Filter(GetTypeMembers(type, flags), [&](const MemberInfo* m) {
        return flags.IsSet(Flags::IgnoreCase) ? UpperCase(m->name) == UpperCase(name) : m->name == name;
    });
}

const MemberInfo* GetMemberByName(const TypeInfo& type, std::string_view name, Flags flags) {
    return FirstNotNull(MembersNamed(type, name, flags));
}

MemberList GetMembersBeneath(const TypeInfo& type, const TypeInfo& other, Flags flags,
                             bool includeGenArgMembers) {
    return Filter(GetTypeMembers(type, flags), [&](const MemberInfo* m) {
        // Keeps what `other` or a type under it declares; includeGenArgMembers decides about the
        // members of `other` itself.
        return m->declaringType->IsA(other) && (includeGenArgMembers || m->declaringType != &other);
    });
}

const MemberList& CachedGetMembers(const TypeInfo& type) {
    static std::unordered_map<const TypeInfo*, MemberList> known;
    return Remembered(known, &type, [&] { return GetMembers(type); });
}

const MemberInfo* CachedGetMember(const TypeInfo& type, std::string_view name) {
    // The key owns its text, because the caller's name may be gone by the next call. Null is
    // remembered too, so a name that was not found is not searched for again.
    static std::unordered_map<KivTuple<const TypeInfo*, std::string>, const MemberInfo*> known;
    return Remembered(known, {&type, std::string(name)},
                      [&] { return GetMemberByName(type, name, Flags::StaticInstanceAnyVisibility); });
}

// All types outside the engine's module; GetAllUserTypesOf picks from these.
const TypeList& CachedGetRuntimeTypes() {
    static const TypeList types =
        Filter(GetAllTypes(), [](const TypeInfo* t) { return t->module != GetEngineModule(); });
    return types;
}

TypeList GetMembersTypes(const MemberList& members) {
    return GetArrayCopy(members | std::views::transform([](const MemberInfo* m) { return &m->type(); }));
}

// A property needs more than its own flag: it must be readable and writable, with a public setter.
// Null is not public.
bool IsPublic(const MemberInfo* member) {
    return member && member->isPublic &&
           (member->kind != eMemberKind::Property || (CanReadWrite(*member) && member->isSetterPublic));
}

std::span<const ParameterInfo> GetActualParams(const MemberInfo& method) {
    // The first parameter of an extension method is the object it is called on. Such a method must
    // have at least that one, or subspan would start past the end.
    return std::span(method.parameters).subspan(method.isExtension ? 1 : 0);
}

static TypeList TypesOf(std::span<const ParameterInfo> parameters) {
    return GetArrayCopy(parameters | std::views::transform([](const ParameterInfo& p) { return &p.type(); }));
}

// Compares only as far as the shorter list goes, so an empty one fits everything. Where the count
// matters, Binds checks it first.
bool IsAssignableFrom(const TypeList& to, const TypeList& from) {
    for (size_t i = 0; i < std::min(to.size(), from.size()); ++i)
        if (!IsA(*from[i], *to[i])) return false;
    return true;
}

static bool Binds(const TypeList& to, const TypeList& from, bool exactBinding) {
    // Exact means the very same types in the same order, compared by address.
    return exactBinding ? to == from : to.size() == from.size() && IsAssignableFrom(to, from);
}

const MemberInfo* GetMethod(const TypeInfo& source, std::string_view name, const TypeList& paramTypes,
                            Flags flags) {
    const MemberList named = MembersNamed(source, name, flags);
    // Runs over the same candidates twice, so that an overload for exactly these types wins over
    // one that merely accepts them: given a Derived, f(Derived) is taken even if f(Base) is listed
    // before it. With ExactBinding the second run is left out and the answer may be null.
    const auto find = [&](bool exact) {
        return FindElement(named, [&](const MemberInfo* m) {
            return m->invoke && Binds(TypesOf(m->parameters), paramTypes, exact);
        });
    };
    const MemberInfo* exact = find(true);
    return exact || flags.IsSet(Flags::ExactBinding) ? exact : find(false);
}

bool IsMethodImplemented(const TypeInfo& source, std::string_view name, const TypeList& paramTypes) {
    return GetMethod(source, name, paramTypes, Flags::InstancePublic | Flags::Static);
}

MemberList GetMethods(const TypeInfo& source, const TypeInfo& returnType,
                      const std::optional<TypeList>& paramTypes, Flags flags, bool exactBinding) {
    return Filter(GetTypeMembers(source, flags), [&](const MemberInfo* m) {
        // The return type must be the very one, not a derived one. Without paramTypes any
        // parameters will do, whereas an empty list asks for methods that take none.
        return m->invoke && &m->type() == &returnType &&
               (!paramTypes || Binds(*paramTypes, TypesOf(m->parameters), exactBinding));
    });
}

static TypeList TypesIn(std::string_view module) {
    return Filter(GetAllTypes(), [&](const TypeInfo* t) { return t->module == module; });
}

MemberList GetExtensionMethods(const TypeInfo& forType, std::string_view module, const TypeInfo& higherType,
                               const TypeInfo& returnType, const std::optional<TypeList>& paramTypes,
                               Flags modifiers, bool exactBinding) {
    const auto fits = [&](const MemberInfo* m) {
        // Must come first: only an extension method is sure to have parameters[0].
        if (!m->isExtension) return false;
        const TypeInfo& first = m->parameters[0].type();
        // Otherwise the method must accept forType, and its first parameter must be higherType or
        // lie under it. That leaves out methods written for something more general than
        // higherType.
        const bool takesIt =
            exactBinding ? &first == &forType : IsA(forType, first) && IsA(first, higherType);
        return takesIt && (!paramTypes || Binds(TypesOf(GetActualParams(*m)), *paramTypes, exactBinding));
    };
    MemberList found;
    // The parameters are not passed on to GetMethods, which would count the receiver among them;
    // `fits` compares the rest. Static is added because extension methods are looked up as static
    // members, whatever the modifiers say.
    for (const TypeInfo* type : TypesIn(module))
        if (type->describe)
            AddRange(found, GetMethods(*type, returnType, {}, modifiers | Flags::Static, true), fits);
    return found;
}

MemberList GetExtensionMethods(const TypeInfo& forType, std::span<const std::string_view> modules,
                               const TypeInfo& higherType, const TypeInfo& returnType,
                               const std::optional<TypeList>& paramTypes, Flags modifiers,
                               bool exactBinding) {
    MemberList found;
    for (const std::string_view module : modules)
        AddMultiple(found, GetExtensionMethods(forType, module, higherType, returnType, paramTypes, modifiers,
                                               exactBinding));
    return found;
}

Value GetDefaultValue(const TypeInfo& type) {
    // Pointers, references, texts, lists and objects have an empty Value as their default, and so
    // has a type without size.
    if (!IsValueType(type) || type.size == 0) return {};
    const Value value = Value::New(type);
    // Makes the result independent of what New puts into the fields.
    ZeroValue(type, value.Data());
    return value;
}

Value GetDefaultValueEmptyIfString(const TypeInfo& type) {
    // Text is no value type, so GetDefaultValue would answer with an empty Value instead of a
    // text.
    return type.kind == eKind::Text ? Value::New(type) : GetDefaultValue(type);
}

// Turns a failure into an empty Value, which the caller has to check for. What is thrown without
// being a std::exception still gets through.
Value CreateInstance(const TypeInfo& type) {
    try {
        return Value::New(type);
    } catch (const std::exception&) {
        return {};
    }
}

const TypeList& GetAllTypes() {
    static const TypeList all = [] {
        TypeList types;
        for (const TypeInfo* t = TypeInfo::First(); t; t = t->next) types.push_back(t);
        // By module, then by name, so that the lists filtered from this one do not depend on the
        // order in which types were linked. The chain is read once: a type linked after the first
        // call stays unknown.
        std::ranges::sort(types, {},
                          [](const TypeInfo* t) { return std::pair(std::string_view(t->module), t->name); });
        return types;
    }();
    return all;
}

static TypeList KindsOf(const TypeInfo& type, const TypeList& among) {
    return Filter(among, [&](const TypeInfo* t) { return IsA(*t, type); });
}

TypeList GetEngineTypes() { return TypesIn(GetEngineModule()); }
TypeList GetAllEngineTypesOf(const TypeInfo& type) { return KindsOf(type, GetEngineTypes()); }
TypeList GetAllUserTypesOf(const TypeInfo& type) { return KindsOf(type, CachedGetRuntimeTypes()); }
TypeList GetAllTypesOf(const TypeInfo& type) {
    // User types stand before those of the engine, each part in the order of GetAllTypes.
    return Joined(GetAllUserTypesOf(type), GetAllEngineTypesOf(type));
}

TypeList GetChildren(const TypeInfo& type, std::string_view module, bool directlyUnder) {
    // KindsOf lets the type itself through, so it is taken out here. With directlyUnder the test
    // of `base` does that as well.
    return Filter(KindsOf(type, TypesIn(module)),
                  [&](const TypeInfo* t) { return directlyUnder ? t->base == &type : t != &type; });
}

TypeList GetConcreteChildren(const TypeInfo& type, std::string_view module, bool directlyUnder) {
    // Abstract types go after the search, so with directlyUnder a concrete type beneath an
    // abstract child is not found.
    return Filter(GetChildren(type, module, directlyUnder), [](const TypeInfo* t) { return !t->isAbstract; });
}
