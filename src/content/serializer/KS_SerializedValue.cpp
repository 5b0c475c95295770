/*
 * Builds, reads and prints the nodes of a data tree. Texts and containers go through Hold, which
 * starts from the absent node of their kind and then attaches the content. Objects keep their
 * entries in a vector for the order and an index by name for the lookup, and the two must change
 * together.
 */
#include "content/serializer/KS_SerializedValue.hpp"
#include "core/SequenceExtensions.hpp"

using Kind = KS_SerializedType;

template <class T> void KS_SerializedValue::Hold(Kind type, T content) {
    *this = Default(type);
    ValueRaw = std::make_shared<T>(std::move(content));
}

KS_SerializedValue::KS_SerializedValue(std::string text) { Hold(Kind::String, std::move(text)); }
KS_SerializedValue::KS_SerializedValue(KS_SerializedArray array) { Hold(Kind::Array, std::move(array)); }
KS_SerializedValue::KS_SerializedValue(KS_SerializedList list) { Hold(Kind::List, std::move(list)); }
KS_SerializedValue::KS_SerializedValue(KS_SerializedObject object) { Hold(Kind::Object, std::move(object)); }

KS_SerializedValue KS_SerializedValue::Default(Kind type) {
    switch (type) {
    case Kind::UInt64:
    case Kind::Int:
    case Kind::Float32:
    case Kind::Float64: return 0;
    case Kind::Bool: return false;
    case Kind::String:
    case Kind::Array:
    case Kind::List:
    case Kind::Object: {
        // Made from a number, as the constructor for texts leads through Hold back to here.
        KS_SerializedValue absent = kNotInitialized;
        absent.Type = type;
        return absent;
    }
    }
    throw std::invalid_argument("Not Supported Type");
}

int KS_SerializedValue::AsInt() const {
    // NaN and numbers beyond int have no defined conversion, so NaN gives 0 and 3e9 gives
    // 2147483647. A fraction is cut off: -2.7 gives -2.
    return std::isnan(ValueFloat64) ? 0 : int(std::clamp<double>(ValueFloat64, INT32_MIN, INT32_MAX));
}

bool KS_SerializedValue::TryGetValue(const std::string& key, KS_SerializedValue& value) const {
    const KS_SerializedValue* found = AsObject() ? AsObject()->Find(key) : nullptr;
    // A miss resets the output to a node of no kind, so nothing of its earlier content remains.
    value = found ? KS_SerializedValue(*found) : KS_SerializedValue();
    return found;
}

std::string KS_SerializedValue::ToString() const {
    // An absent container gives null here and goes on to the Null texts below.
    if (Elements()) return JoinString(*Elements(), ", ", &KS_SerializedValue::ToString);
    if (AsObject())
        return JoinString(AsObject()->Entries(), ", ",
                          [](const auto& e) { return Formatted("[{0}, {1}]", e.first, e.second); });
    switch (Type) {
    case Kind::UInt64: return std::to_string(ValueUInt64);
    case Kind::Int:
    case Kind::Float32:
    case Kind::Float64:
    case Kind::Bool: return Formatted("{0}", ValueFloat64);
    case Kind::String: return AsString() ? *AsString() : "Null (String)";
    case Kind::Array: return "Null (Array)";
    case Kind::List: return "Null (List)";
    case Kind::Object: return "Null (Object)";
    }
    return "Not Supported Type";
}

void KS_SerializedObject::Set(const std::string& key, KS_SerializedValue value) {
    // For a known name emplace changes nothing and hands back its old place. Setting A, B and then
    // A again keeps the order A, B, with the new value for A.
    const auto [place, isNew] = places.emplace(key, entries.size());
    (isNew ? entries.emplace_back(key, 0) : entries[place->second]).second = std::move(value);
}

const KS_SerializedValue* KS_SerializedObject::Find(const std::string& key) const {
    const auto place = places.find(key);
    return place == places.end() ? nullptr : &entries[place->second].second;
}

KS_SerializedValue KS_SerializedObject::ValueOrDefault(const std::string& key,
                                                       KS_SerializedValue defaultValue) const {
    const KS_SerializedValue* found = Find(key);
    return found ? *found : defaultValue;
}
