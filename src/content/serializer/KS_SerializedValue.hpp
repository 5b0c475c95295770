#pragma once
#include "core/Formatted.hpp"
#include "engine/core/Array.hpp"
#include <unordered_map>

// The numbers are the kind bytes of the binary form.
enum class KS_SerializedType : uint8_t {
    UInt64 = 0x44,
    Int = 0x11,
    Float32 = 0xFF,
    Float64 = 0xDD,
    Bool = 0xBB,
    String = 0xCC,
    Array = 0xAA,
    List = 0x77,
    Object = 0xEE
};

class KS_SerializedObject;
struct KS_SerializedValue;
using KS_SerializedArray = Array<KS_SerializedValue>;
using KS_SerializedList = std::vector<KS_SerializedValue>;

// A node of a tree of data. Copies share its text or container. A new one is of no kind.
struct KS_SerializedValue {
    static constexpr double kNotInitialized = -99999;   // the number of what is no number

    uint64_t ValueUInt64 = 0;
    double ValueFloat64 = 0;          // of all other numbers and of truth values
    std::shared_ptr<void> ValueRaw;   // none: a text or container that is absent
    KS_SerializedType Type{};

    KS_SerializedValue() = default;
    KS_SerializedValue(uint64_t value) : ValueUInt64(value), Type(KS_SerializedType::UInt64) {}
    KS_SerializedValue(int value) : ValueFloat64(value), Type(KS_SerializedType::Int) {}
    KS_SerializedValue(float value) : ValueFloat64(value), Type(KS_SerializedType::Float32) {}
    KS_SerializedValue(double value) : ValueFloat64(value), Type(KS_SerializedType::Float64) {}
    KS_SerializedValue(bool value) : ValueFloat64(value), Type(KS_SerializedType::Bool) {}
    KS_SerializedValue(const char* text) : KS_SerializedValue(std::string(text)) {}
    KS_SerializedValue(std::string text);
    KS_SerializedValue(KS_SerializedArray array);
    KS_SerializedValue(KS_SerializedList list);
    KS_SerializedValue(KS_SerializedObject object);
    static KS_SerializedValue Default(KS_SerializedType type);   // a number is the Int 0, a container absent

    // Numbers are read from their field whatever the kind is; the others are none for another kind.
    uint64_t AsUInt64() const { return ValueUInt64; }
    int AsInt() const;
    float AsFloat32() const { return float(ValueFloat64); }
    double AsFloat64() const { return ValueFloat64; }
    bool AsBool() const { return AsInt() == 1; }
    const std::string* AsString() const { return Raw<std::string>(KS_SerializedType::String); }
    KS_SerializedArray* AsArray() const { return Raw<KS_SerializedArray>(KS_SerializedType::Array); }
    KS_SerializedList* AsList() const { return Raw<KS_SerializedList>(KS_SerializedType::List); }
    KS_SerializedObject* AsObject() const { return Raw<KS_SerializedObject>(KS_SerializedType::Object); }
    const KS_SerializedList* Elements() const { return AsArray() ? AsArray() : AsList(); }

    bool TryGetValue(const std::string& key, KS_SerializedValue& value) const;
    std::string ToString() const;

private:
    template <class T> void Hold(KS_SerializedType type, T content);
    template <class T> T* Raw(KS_SerializedType type) const {
        return Type == type ? static_cast<T*>(ValueRaw.get()) : nullptr;
    }
};

// Values by name, in the order in which the names were first set.
class KS_SerializedObject {
public:
    using Entry = std::pair<std::string, KS_SerializedValue>;

    KS_SerializedObject() = default;
    explicit KS_SerializedObject(int capacity) { entries.reserve(size_t(capacity)); }

    const std::vector<Entry>& Entries() const { return entries; }
    void Set(const std::string& key, KS_SerializedValue value);
    const KS_SerializedValue* Find(const std::string& key) const;
    KS_SerializedValue ValueOrDefault(const std::string& key, KS_SerializedValue defaultValue = {}) const;
    std::unordered_map<std::string, KS_SerializedValue> AsDictionary() const {
        return {entries.begin(), entries.end()};
    }

private:
    std::vector<Entry> entries;
    std::unordered_map<std::string, size_t> places;
};

struct KS_Result {
    bool IsSuccessful = false;
    std::string Message;
    KS_SerializedValue Data;

    static KS_Result Success() { return {true, "Success", {}}; }
    template <class... A> static KS_Result Failure(std::string_view message, const A&... context) {
        return {false, Formatted(message, context...), {}};
    }
};
