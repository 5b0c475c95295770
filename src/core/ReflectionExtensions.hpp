#pragma once
#include "core/KivBindingFlags.hpp"
#include "engine/core/Members.hpp"

// Questions to the type table. Classes have no common root here: a chain of bases simply ends. Types and members live
// as long as the program; where one may be missing, it is a pointer. Main thread only.

using TypeList = std::vector<const TypeInfo*>;
using MemberList = std::vector<const MemberInfo*>;
using AttributeList = std::vector<Value>;

// The only ones there are. Lists and arrays have both, dictionaries the second.
struct Interface {
    static const TypeInfo IList, ICollection;
};

const std::string& NiceName(const TypeInfo& type);    // List<string[]>, float?
std::string TypeNameGauntlet(const TypeInfo& type);   // of a type that is made from no other
std::string SourceName(const TypeInfo& type);         // as a compiler wants it: std::vector<Ptr<Card>>
// The name of an array, optional or other generic type from those of its parts; empty for all other types.
std::string ComposedName(const TypeInfo& type, const std::function<std::string(const TypeInfo&)>& nameOf);
std::string NiceName(const MemberInfo& member);   // Max Hit Points
std::string GetFullName(const MemberInfo& method, std::string_view extensionMethodPrefix = "[ext] ");
std::string GetParamsNames(const MemberInfo& method);   // int times, string text

bool IsA(const TypeInfo& type, const TypeInfo& other);   // the same, derived from it, or with that interface
template <class T> bool IsA(const TypeInfo& type) { return IsA(type, TypeOf<T>()); }
template <class T> bool IsSubclassOf(const TypeInfo& type) { return type.base && IsA<T>(*type.base); }
inline bool IsCollection(const TypeInfo& type) { return IsA(type, Interface::ICollection); }
inline bool IsIList(const TypeInfo& type) { return IsA(type, Interface::IList); }
bool IsNumeric(const TypeInfo& type);
bool IsValueType(const TypeInfo& type);   // all but texts, lists, objects and what points to others
bool IsStruct(const TypeInfo& type);      // a value type that is no number, truth value or enumeration
inline bool IsStatic(const TypeInfo& type) { return type.isSealed && !type.make; }
inline bool IsAbstractNotInterface(const TypeInfo& type) { return type.isAbstract; }
// C++ has no open ones.
inline bool IsConstructedGenType(const TypeInfo& type) { return !type.name.empty(); }

// `baseType` may be the definition of a template, such as Generic::List.
bool IsSubclassOfRawGeneric(const TypeInfo& toCheck, const TypeInfo& baseType);
bool IsImplementerOfRawGeneric(const TypeInfo& type, const TypeInfo& baseType);
bool IsSubclassOrImplementerOfRawGeneric(const TypeInfo& type, const TypeInfo& baseType);
TypeList GetBaseClasses(const TypeInfo& type);   // the nearest first
TypeList GetBaseTypes(const TypeInfo& type);     // then its interfaces

// The arguments of a template: empty when there is none that fits, but GetParentGenericArguments throws then.
TypeList GetGenericArguments(const TypeInfo& type);
TypeList GetGenericArgsInThisOrAbove(const TypeInfo& type);
TypeList FirstBaseGenArgs(const TypeInfo& type);
TypeList GetGenericArgsInRawParents(const TypeInfo& source, const TypeInfo& rawParentType);
TypeList GetParentGenericArguments(const TypeInfo& type, const TypeInfo& parentDefinition);

// What a list holds: the record itself when it holds shared records or references. None for other types.
const TypeInfo* GetSqeuenceElementType(const TypeInfo& list);
inline const TypeInfo* GetListElementType(const TypeInfo& list) { return GetSqeuenceElementType(list); }

// An `owner` is a type, a member or a list of attributes. What is inherited counts only where that is asked for.
inline const AttributeList& GetAttributes(const TypeInfo& type) { return TypeMembers::Of(type).attributes; }
inline const AttributeList& GetAttributes(const MemberInfo& member) { return member.attributes; }
inline const AttributeList& GetAttributes(const AttributeList& attributes) { return attributes; }
template <class T, class Owner> std::vector<const T*> GetAttributes(const Owner& owner) {
    std::vector<const T*> found;
    for (const Value& attribute : GetAttributes(owner))
        if (const T* one = attribute.GetIf<T>()) found.push_back(one);
    return found;
}
template <class T, class Owner> const T* GetAttribute(const Owner& owner) {
    const auto found = GetAttributes<T>(owner);
    return found.empty() ? nullptr : found[0];
}
template <class T, class Owner> bool HasAttribute(const Owner& owner) { return GetAttribute<T>(owner); }

AttributeList GetAttributes(const TypeInfo& type, bool inherit);
// Inherited ones come from members of that name in the bases.
AttributeList GetAttributes(const MemberInfo& member, bool inherit);
template <class T> std::vector<const T*> GetCustomAttributes(const TypeInfo& type, bool inherit = false) {
    return GetAttributes<T>(GetAttributes(type, inherit));
}
template <class T> const T* GetCustomAttribute(const TypeInfo& type, bool inherit = false) {
    return GetAttribute<T>(GetAttributes(type, inherit));
}
bool IsDefined(const MemberInfo& member, const TypeInfo& attributeType);
template <class T, class Owner> bool IsDefined(const Owner& owner, bool inherit = false) {
    return HasAttribute<T>(GetAttributes(owner, inherit));
}
// Whether the class of one of the attributes has a T itself.
template <class T> bool AnyDefined(const AttributeList& attributes) {
    return std::ranges::any_of(attributes, [](const Value& a) { return IsDefined<T>(*a.Type()); });
}

// Without DeclaredOnly, the public members that instances inherit follow the type's own.
MemberList GetTypeMembers(const TypeInfo& type, KivBindingFlags flags);
// Those of each class from the type up to, but without, the peak.
MemberList GetAllMembers(const TypeInfo& type, const TypeInfo* peak = nullptr,
                         KivBindingFlags flags = KivBindingFlags::AllMembers | KivBindingFlags::DeclaredOnly);
inline MemberList GetMembers(const TypeInfo& type) { return GetAllMembers(type); }
const MemberInfo* GetMemberFromAll(const TypeInfo& type, std::string_view name, const TypeInfo* peak,
                                   KivBindingFlags flags);
// Looks below Component or Asset.
const MemberInfo* GetMemberFromAll(const TypeInfo& type, std::string_view name, KivBindingFlags flags);
const MemberInfo* GetMemberByName(const TypeInfo& type, std::string_view name, KivBindingFlags flags);
// Declared in classes derived from `other`, and with the flag in that class too.
MemberList GetMembersBeneath(const TypeInfo& type, const TypeInfo& other, KivBindingFlags flags,
                             bool includeGenArgMembers);
inline MemberList GetMembersBeneath(const TypeInfo& type, const TypeInfo& other, bool includeGenArgMembers) {
    return GetMembersBeneath(type, other, KivBindingFlags::AllMembers, includeGenArgMembers);
}
template <class T, class... Rest>
MemberList GetMembersBeneath(const TypeInfo& type, Rest... flagsAndInclude) {
    return GetMembersBeneath(type, TypeOf<T>(), flagsAndInclude...);
}

// These work out each answer once. CacheMembers does so now for the list of types.
const MemberList& CachedGetMembers(const TypeInfo& type);
const MemberInfo* CachedGetMember(const TypeInfo& type, std::string_view name);
const TypeList& CachedGetRuntimeTypes();   // all but the engine's
inline void CacheMembers() { CachedGetRuntimeTypes(); }

inline const TypeInfo& GetDataType(const MemberInfo& member) { return member.type(); }
TypeList GetMembersTypes(const MemberList& members);
inline bool IsStatic(const MemberInfo& member) { return member.isStatic; }
inline bool CanReadWrite(const MemberInfo& property) { return property.get && property.set; }
bool IsPublic(const MemberInfo* member);   // a property only when anybody can read and write it
inline bool IsAutoProperty(const MemberInfo& property) {   // it stands for a field
    return property.kind == eMemberKind::Property && property.set && property.field;
}

inline bool IsExtensionMethod(const MemberInfo& method) { return method.isExtension; }
// Without the target of an extension.
std::span<const ParameterInfo> GetActualParams(const MemberInfo& method);
inline Value Invoke(const MemberInfo& method, void* target) { return method.invoke(target, {}); }
inline bool IsDeclaredIn(const MemberInfo& method, const TypeInfo& type) {
    return method.declaringType == &type;
}
// A member is the same one through whichever class it was found.
inline bool AreMethodsEqualForDeclaringType(const MemberInfo& a, const MemberInfo& b) { return &a == &b; }
bool IsAssignableFrom(const TypeList& to, const TypeList& from);   // as far as the shorter one goes
const MemberInfo* GetMethod(const TypeInfo& source, std::string_view name, const TypeList& paramTypes,
                            KivBindingFlags flags);
bool IsMethodImplemented(const TypeInfo& source, std::string_view name, const TypeList& paramTypes);
// Without paramTypes any parameters will do. Unless the binding is exact, the first also finds methods that take
// classes derived from paramTypes, and the others those that take their bases.
MemberList GetMethods(const TypeInfo& source, const TypeInfo& returnType,
                      const std::optional<TypeList>& paramTypes, KivBindingFlags flags, bool exactBinding);
MemberList GetExtensionMethods(const TypeInfo& forType, std::string_view module, const TypeInfo& higherType,
                               const TypeInfo& returnType, const std::optional<TypeList>& paramTypes,
                               KivBindingFlags modifiers, bool exactBinding);
MemberList GetExtensionMethods(const TypeInfo& forType, std::span<const std::string_view> modules,
                               const TypeInfo& higherType, const TypeInfo& returnType,
                               const std::optional<TypeList>& paramTypes, KivBindingFlags modifiers,
                               bool exactBinding);

// What cannot be made, or is no T, throws TypeError.
inline Value ActivatorInstance(const TypeInfo& type) { return Value::New(type); }
template <class T> Ptr<T> ActivatorInstance(const TypeInfo& type) { return Value::New(type).As<Ptr<T>>(); }
inline auto GetEmptyConstructor(const TypeInfo& type) { return type.make; }
Value GetDefaultValue(const TypeInfo& type);   // all 0 for a value type, else none
Value GetDefaultValueEmptyIfString(const TypeInfo& type);
Value CreateInstance(const TypeInfo& type);   // none when its constructor fails

// Classes and enumerations, by module and then by name.
constexpr std::string_view GetEngineModule() { return "engine"; }
const TypeList& GetAllTypes();
TypeList GetEngineTypes();
inline TypeList GetAllEngineTypes() { return GetEngineTypes(); }
TypeList GetAllEngineTypesOf(const TypeInfo& type);
TypeList GetAllUserTypesOf(const TypeInfo& type);
TypeList GetAllTypesOf(const TypeInfo& type);   // the engine's last
template <class T> TypeList GetAllEngineTypesOf() { return GetAllEngineTypesOf(TypeOf<T>()); }
template <class T> TypeList GetAllUserTypesOf() { return GetAllUserTypesOf(TypeOf<T>()); }
template <class T> TypeList GetAllTypesOf() { return GetAllTypesOf(TypeOf<T>()); }
TypeList GetChildren(const TypeInfo& type, std::string_view module, bool directlyUnder);
TypeList GetConcreteChildren(const TypeInfo& type, std::string_view module, bool directlyUnder);
inline TypeList GetChildren(const TypeInfo& type, bool directlyUnder = false) {
    return GetChildren(type, type.module, directlyUnder);
}
inline TypeList GetConcreteChildren(const TypeInfo& type, bool directlyUnder = false) {
    return GetConcreteChildren(type, type.module, directlyUnder);
}
