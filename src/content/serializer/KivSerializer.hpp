#pragma once
#include "content/serializer/KS_SerializedValue.hpp"
#include "core/BinaryStream.hpp"
#include "core/IntMap.hpp"

struct KS_Tokenizer;

// Attributes that KS_Generator reads.
struct KS_IgnoreAttribute {};          // of a field that gets no converter
struct KS_ParseCallbackAttribute {};   // of a record with a method OnAfterParse in its KV_MEMBERS line
struct KS_IncludeAttribute {};

// Trees of data from text, to and from bytes, and printed. KS_Generator continues the namespace for records.
//
//     { Name = "Knight"; Speed = 1.5f; Levels = [1, 2]; Tags = <Tag.Fast + Tag.Small>; Home = { X = 1; }; }
namespace KivSerializer {

constexpr int MOST_DEPTH = 64;   // of containers within each other: reading more fails

// What a text may name as Type.Member, by TypeMember.
inline StringMap<int> EnumValues;
inline StringMap<std::string> ConstantValues;
void AddEnums(std::initializer_list<const TypeInfo*> types);
// Adds the static texts of their KV_MEMBERS lines.
void AddStaticTypes(std::initializer_list<const TypeInfo*> types);

// The outermost objects: appended, or the last one. Faults are logged and passed over; only a number that is none and
// too much depth throw std::invalid_argument. What is open at the end of the text is closed there.
void ParseData(KS_SerializedList& dataList, std::string_view dataText);
void ParseData(KS_SerializedValue& data, std::string_view text);
// Each begins behind its opening token.
KS_SerializedValue ParseObject(KS_Tokenizer& tokenizer, int depth = 1);
KS_SerializedValue ParseArray(KS_Tokenizer& tokenizer, int depth = 1);
KS_SerializedValue ParseList(KS_Tokenizer& tokenizer, int depth = 1);
void Error(std::string_view message);
void Assert(bool expression);

// For people: ParseData cannot read it.
std::string ConvertSerializedValueToString(const KS_SerializedValue& value);

void SerializeData(BinaryWriter& writer, const KS_SerializedValue& data);
// A failure leaves the value as it is.
KS_Result DeserializeData(BinaryReader& reader, KS_SerializedValue& outValue);

template <class T>
requires std::convertible_to<T, KS_SerializedValue> &&(!std::is_enum_v<T>)KS_SerializedValue
    ConvertToData(const T& value) {
    return value;
}
inline void ConvertFromData(int& result, const KS_SerializedValue& data) { result = data.AsInt(); }
inline void ConvertFromData(uint64_t& result, const KS_SerializedValue& data) { result = data.AsUInt64(); }
inline void ConvertFromData(float& result, const KS_SerializedValue& data) { result = data.AsFloat32(); }
inline void ConvertFromData(double& result, const KS_SerializedValue& data) { result = data.AsFloat64(); }
inline void ConvertFromData(bool& result, const KS_SerializedValue& data) { result = data.ValueFloat64 == 1; }
inline void ConvertFromData(std::string& result, const KS_SerializedValue& data) {
    result = data.AsString() ? *data.AsString() : "";
}

}   // namespace KivSerializer
