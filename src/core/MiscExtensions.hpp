#pragma once
#include "engine/core/Cipher.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Value.hpp"

template <class T> std::string ToJson(const T& record, bool prettyPrint = false) {
    return Json::Write(record, prettyPrint ? Json::eLayout::Indented : Json::eLayout::Compact);
}
// None for what is no JSON.
template <class T> Ptr<T> FromJson(std::string_view json) { return Json::Make<T>(json); }

// What JSON holds of the record, read as a record of any type.
Value FromJson(std::string_view json, const TypeInfo& type);
template <class From> Value DeepCopyJson(const From& record, const TypeInfo& type) {
    return FromJson(ToJson(record), type);
}
template <class T> Ptr<T> DeepCopyJson(const auto& record) { return FromJson<T>(ToJson(record)); }

// With copies of all records that it reaches; what was shared within it is shared within the copy. Assets and objects
// of the scene stay the same ones.
Value DeepCopy(const TypeInfo& type, const void* value);
template <class T> T DeepCopy(const T& value) { return DeepCopy(TypeOf<T>(), &value).template As<T>(); }

template <class T> Bytes ToByteArray(const T& record) {
    const std::string json = ToJson(record);
    return {json.begin(), json.end()};
}
inline std::string GetString(ByteView bytes) { return Cipher::ToBase64(bytes); }
inline Bytes GetBytes(std::string_view base64) { return Cipher::FromBase64(base64); }
inline void Reset(Bytes& memory) { memory.clear(); }
inline std::string& Clear(std::string& builder) { return builder.erase(); }
