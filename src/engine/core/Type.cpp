/*
 * Defines the type tables of plain values and math types and searches tables by field, enumeration
 * value or type name. Register links tables into one chain, which Find copies into a map at its
 * first call. Registration must be complete by then: Find never sees a later type, though a walk
 * from First does.
 */
#include "engine/core/Type.hpp"
#include "engine/core/Asset.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Record.hpp"

// Initialised at compile time, so a Register call during another source file's static
// initialisation already finds a valid, empty chain.
static constinit const TypeInfo* firstType = nullptr;

// These tables are not registered here, so defining one does not make its name known to Find.
#define KV_VALUE_INFO(T, Kind)                                                                               \
    const TypeInfo& TypeFor<T>::Get() {                                                                      \
        static constinit TypeInfo info{.name = #Kind,                                                        \
                                       .kind = eKind::Kind,                                                  \
                                       .size = sizeof(T),                                                    \
                                       .make = &MakeOne<T>,                                                  \
                                       .destroy = &DestroyOne<T>};                                           \
        return info;                                                                                         \
    }
KV_VALUE_INFO(bool, Bool)
KV_VALUE_INFO(int8_t, Int8)
KV_VALUE_INFO(uint8_t, UInt8)
KV_VALUE_INFO(int16_t, Int16)
KV_VALUE_INFO(uint16_t, UInt16)
KV_VALUE_INFO(int32_t, Int32)
KV_VALUE_INFO(uint32_t, UInt32)
KV_VALUE_INFO(int64_t, Int64)
KV_VALUE_INFO(uint64_t, UInt64)
KV_VALUE_INFO(float, Float)
KV_VALUE_INFO(double, Double)
KV_VALUE_INFO(std::string, Text)
KV_VALUE_INFO(DateTime, Date)

KV_RECORD(Vec2, void, x, y)
KV_RECORD(Vec3, void, x, y, z)
KV_RECORD(Vec4, void, x, y, z, w)
KV_RECORD(Quat, void, x, y, z, w)
KV_RECORD(Color, void, r, g, b, a)
KV_RECORD(Rect, void, x, y, width, height)
KV_RECORD(Bounds, void, center, extents)
KV_RECORD(Object, void)

constinit const TypeInfo Generic::List{.name = "List", .isDefinition = true};
constinit const TypeInfo Generic::Optional{.name = "Optional", .isDefinition = true};
constinit const TypeInfo Generic::Ptr{.name = "Ptr", .isDefinition = true};
constinit const TypeInfo Generic::Ref{.name = "Ref", .isDefinition = true};

const RefOperations anyRefOperations{
    [](const void* ref) { return static_cast<const Ref<Object>*>(ref)->Get(); },
    [](void* ref, Object* object) { *static_cast<Ref<Object>*>(ref) = object; }};

// IsA also holds for the class itself, so a Ptr to Asset counts as an asset too.
eKind KindOfPtr(const TypeInfo& element) { return element.IsA(TypeOf<Asset>()) ? eKind::Asset : eKind::Ptr; }

const Field* TypeInfo::FindField(std::string_view wanted) const {
    for (const TypeInfo* t = this; t; t = t->base)
        for (const Field& field : t->fields)
            if (field.name == wanted) return &field;
    return nullptr;
}

std::string_view TypeInfo::NameOf(int64_t value) const {
    // The first match wins: with A = 1 and B = 1, NameOf(1) gives A, while ValueOf still accepts
    // both names.
    for (const EnumValue& v : values)
        if (v.value == value) return v.name;
    return {};
}

std::optional<int64_t> TypeInfo::ValueOf(std::string_view wanted) const {
    for (const EnumValue& v : values)
        if (v.name == wanted) return v.value;
    return std::nullopt;
}

Object* TypeInfo::MakeObject() const {
    // Needs a `make` that is not null and a class whose Object part lies at its very start,
    // because the cast from void* cannot adjust the address.
    auto* object = static_cast<Object*>(make());
    object->type = this;
    return object;
}

void TypeInfo::Register(TypeInfo& type) {
    // Each table may come only once: a second call would close the chain into a ring, and walks
    // over it would not end.
    type.next = firstType;
    firstType = &type;
}

const TypeInfo* TypeInfo::First() { return firstType; }

const TypeInfo* TypeInfo::Find(std::string_view name) {
    static const auto byName = [] {
        std::unordered_map<std::string_view, const TypeInfo*> map;
        // The newest type stands first in the chain and emplace keeps the first entry, so of two
        // types with one name the one registered last is found.
        for (const TypeInfo* t = firstType; t; t = t->next) map.emplace(t->name, t);
        return map;
    }();
    const auto found = byName.find(name);
    return found == byName.end() ? nullptr : found->second;
}
