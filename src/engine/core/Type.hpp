#pragma once
#include "engine/core/Math.hpp"
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

// One table per class, enumeration and kind of value. JSON, templates, child binding, the definition registry
// and the inspector all read it. Record.hpp has the line that fills it, Members.hpp an optional second one.

class Object;
struct TypeInfo;
struct TypeMembers;
template <class T> class Ref;
template <class T> class Ptr;
struct DateTime;

enum class eKind : uint8_t {
    Bool,
    Int8,
    UInt8,
    Int16,
    UInt16,
    Int32,
    UInt32,
    Int64,
    UInt64,
    Float,
    Double,
    Text,
    Enum,    // written as its number; numbers without a name are kept
    Flags,   // an enumeration of up to 64 bits that are combined
    Date,
    Vec2,
    Vec3,
    Vec4,
    Quat,
    Color,
    Rect,
    Bounds,   // also readable by their fields
    Curve,
    Gradient,
    ColorRange,
    List,       // std::vector
    Optional,   // std::optional, where absent and empty differ
    Ptr,        // shared record, may be none
    Ref,        // object of the scene, may be none
    Asset,      // Ptr to a class of Asset: loaded by path
    Record,     // plain class
    Object,     // class derived from Object
};

// Calls `call` with a 0 of the number's type. False for everything that is no number.
template <class F> bool WithNumber(eKind kind, F call) {
    switch (kind) {
    case eKind::Int8: return call(int8_t()), true;
    case eKind::UInt8: return call(uint8_t()), true;
    case eKind::Int16: return call(int16_t()), true;
    case eKind::UInt16: return call(uint16_t()), true;
    case eKind::Int32: return call(int32_t()), true;
    case eKind::UInt32: return call(uint32_t()), true;
    case eKind::Int64: return call(int64_t()), true;
    case eKind::UInt64: return call(uint64_t()), true;
    case eKind::Float: return call(float()), true;
    case eKind::Double: return call(double()), true;
    default: return false;
    }
}

using TypeGetter = const TypeInfo& (*)();

// Remarks on a field in its record line: KV_RECORD(Card, Base, id, (cachedName, NotSaved))
struct FieldMark {
    uint8_t flags = 0;
    const char* text = nullptr;
    constexpr FieldMark operator|(FieldMark o) const {
        return {uint8_t(flags | o.flags), o.text ? o.text : text};
    }
};
inline constexpr FieldMark NotSaved{1};   // neither read nor written
inline constexpr FieldMark Hidden{2};     // not shown by the inspector
inline constexpr FieldMark Obsolete{4};   // read, never written
constexpr FieldMark SearchText(const char* text) { return {0, text}; }

struct Field {
    std::string_view name;
    TypeGetter type = nullptr;
    uint32_t offset = 0;
    FieldMark marks;
    bool isPublic = true;

    bool Has(FieldMark mark) const { return (marks.flags & mark.flags) != 0; }
    void* In(void* owner) const { return static_cast<char*>(owner) + offset; }
    const void* In(const void* owner) const { return static_cast<const char*>(owner) + offset; }
};

struct EnumValue {
    std::string_view name;
    int64_t value;
};

// Operations on a std::vector or std::optional (a list of at most one) of any element.
struct ListOperations {
    size_t (*size)(const void* list);
    void (*resize)(void* list, size_t size);
    void* (*at)(void* list, size_t index);
};

struct PtrOperations {
    void* (*get)(const void* ptr);
    void (*set)(void* ptr, std::shared_ptr<void> value);
    void (*copy)(const void* from, void* to);   // both share it then
    std::shared_ptr<void> (*share)(const void* ptr);
};

struct RefOperations {
    Object* (*get)(const void* ref);
    void (*set)(void* ref, Object* object);   // the caller has checked the type
};

struct TypeInfo {
    std::string_view name;
    eKind kind = eKind::Record;
    uint32_t size = 0;
    const TypeInfo* base = nullptr;
    std::span<const Field> fields;   // own ones; those of the base are its own
    std::span<const EnumValue> values;
    TypeGetter element = nullptr;   // of a list, optional, Ptr, Ref or asset
    const ListOperations* list = nullptr;
    const PtrOperations* ptr = nullptr;
    const RefOperations* ref = nullptr;
    void* (*make)() = nullptr;   // none for classes without a default constructor
    void (*destroy)(void*) = nullptr;
    uint32_t handled = 0;             // frame events that a component class overrides
    const TypeInfo* next = nullptr;   // chain of all classes and enumerations

    const char* module = "engine";   // the build target that holds its record line
    bool isAbstract = false, isSealed = false;
    bool isArray = false;                    // a list whose length is not meant to change
    bool isDefinition = false;               // stands for a template itself, such as Generic::List
    const TypeInfo* definition = nullptr;    // of a type that is made from a template
    std::span<const TypeGetter> arguments;   // of that template, unless `element` is the only one
    const std::type_info* cppType = nullptr;
    const std::type_info& (*realType)(const void*) = nullptr;   // of records with virtual functions
    std::string (*toString)(const void*) = nullptr;             // of classes with a ToString
    void (*describe)(TypeMembers&) = nullptr;                   // of classes with a KV_MEMBERS line

    bool IsA(const TypeInfo& other) const {
        for (const TypeInfo* t = this; t; t = t->base)
            if (t == &other) return true;
        return false;
    }
    const Field* FindField(std::string_view name) const;   // own ones first, then the base's
    std::string_view NameOf(int64_t value) const;          // empty for a number without a name
    std::optional<int64_t> ValueOf(std::string_view name) const;

    std::shared_ptr<void> MakeShared() const { return {make(), destroy}; }
    Object* MakeObject() const;

    static const TypeInfo* Find(std::string_view name);
    static void Register(TypeInfo& type);   // called by the record lines before main
    static const TypeInfo* First();
};

struct Generic {
    static const TypeInfo List, Optional, Ptr, Ref;
};

template <class T> void* MakeOne() { return new T(); }
template <class T> void DestroyOne(void* one) { delete static_cast<T*>(one); }

// Defined by the record line of the class or enumeration. When the linker misses it, that line is missing.
template <class T> struct RecordType { static TypeInfo info; };

template <class T> struct TypeFor {
    static const TypeInfo& Get() { return RecordType<T>::info; }
};
template <class T> const TypeInfo& TypeOf() { return TypeFor<T>::Get(); }

template <class E> std::string_view NameOf(E value) { return TypeOf<E>().NameOf(int64_t(value)); }
template <class E> std::optional<E> ValueOf(std::string_view name) {
    const auto value = TypeOf<E>().ValueOf(name);
    return value ? std::optional(E(*value)) : std::nullopt;
}

#define KV_VALUE_TYPE(T)                                                                                     \
    template <> struct TypeFor<T> { static const TypeInfo& Get(); };
KV_VALUE_TYPE(bool)
KV_VALUE_TYPE(int8_t)
KV_VALUE_TYPE(uint8_t)
KV_VALUE_TYPE(int16_t)
KV_VALUE_TYPE(uint16_t)
KV_VALUE_TYPE(int32_t)
KV_VALUE_TYPE(uint32_t)
KV_VALUE_TYPE(int64_t)
KV_VALUE_TYPE(uint64_t)
KV_VALUE_TYPE(float)
KV_VALUE_TYPE(double)
KV_VALUE_TYPE(std::string)
KV_VALUE_TYPE(DateTime)

template <class E> struct TypeFor<std::vector<E>> {
    static const TypeInfo& Get() {
        using L = std::vector<E>;
        static constexpr ListOperations operations{
            [](const void* l) { return static_cast<const L*>(l)->size(); },
            [](void* l, size_t size) { static_cast<L*>(l)->resize(size); },
            [](void* l, size_t i) -> void* { return static_cast<L*>(l)->data() + i; }};
        static constinit TypeInfo info{.name = "List",
                                       .kind = eKind::List,
                                       .size = sizeof(L),
                                       .element = &TypeOf<E>,
                                       .list = &operations,
                                       .make = &MakeOne<L>,
                                       .destroy = &DestroyOne<L>,
                                       .definition = &Generic::List};
        return info;
    }
};

template <class E> struct TypeFor<std::optional<E>> {
    static const TypeInfo& Get() {
        using O = std::optional<E>;
        static constexpr ListOperations operations{
            [](const void* o) { return size_t(static_cast<const O*>(o)->has_value()); },
            [](void* o, size_t size) {
                if (size == 0)
                    static_cast<O*>(o)->reset();
                else if (!*static_cast<O*>(o))
                    static_cast<O*>(o)->emplace();
            },
            [](void* o, size_t) -> void* { return &**static_cast<O*>(o); }};
        static constinit TypeInfo info{.name = "Optional",
                                       .kind = eKind::Optional,
                                       .size = sizeof(O),
                                       .element = &TypeOf<E>,
                                       .list = &operations,
                                       .make = &MakeOne<O>,
                                       .destroy = &DestroyOne<O>,
                                       .definition = &Generic::Optional};
        return info;
    }
};

eKind KindOfPtr(const TypeInfo& element);   // Asset or Ptr
template <class E> struct TypeFor<Ptr<E>> {
    static const TypeInfo& Get() {
        static constexpr PtrOperations operations{
            [](const void* p) -> void* {
                return const_cast<void*>(static_cast<const void*>(static_cast<const Ptr<E>*>(p)->get()));
            },
            [](void* p, std::shared_ptr<void> value) {
                *static_cast<Ptr<E>*>(p) = std::static_pointer_cast<E>(std::move(value));
            },
            [](const void* from, void* to) { *static_cast<Ptr<E>*>(to) = *static_cast<const Ptr<E>*>(from); },
            [](const void* p) -> std::shared_ptr<void> {
                return {*static_cast<const Ptr<E>*>(p),
                        const_cast<std::remove_const_t<E>*>(static_cast<const Ptr<E>*>(p)->get())};
            }};
        static const TypeInfo info{.name = "Ptr",
                                   .kind = KindOfPtr(TypeOf<E>()),
                                   .size = sizeof(std::shared_ptr<void>),
                                   .element = &TypeOf<E>,
                                   .ptr = &operations,
                                   .make = &MakeOne<Ptr<E>>,
                                   .destroy = &DestroyOne<Ptr<E>>,
                                   .definition = &Generic::Ptr};
        return info;
    }
};

extern const RefOperations anyRefOperations;   // every Ref has the same layout
template <class E> struct TypeFor<Ref<E>> {
    static const TypeInfo& Get() {
        static constinit TypeInfo info{.name = "Ref",
                                       .kind = eKind::Ref,
                                       .size = 8,
                                       .element = &TypeOf<E>,
                                       .ref = &anyRefOperations,
                                       .make = &MakeOne<Ref<E>>,
                                       .destroy = &DestroyOne<Ref<E>>,
                                       .definition = &Generic::Ref};
        return info;
    }
};
