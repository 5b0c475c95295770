/*
 * Writes a data tree as bytes and reads it back, recursively and depth first. Each value begins
 * with its kind byte; texts carry their length and containers their count before the content, so
 * both directions must keep the same order and widths. The reading functions report bad data by
 * throwing BinaryError, which DeserializeData turns into a failed KS_Result.
 */
#include "content/serializer/KivSerializer.hpp"
#include "engine/core/Utf8.hpp"

namespace KivSerializer {

using Kind = KS_SerializedType;

constexpr int ABSENT = -1;   // the count of a container that is not there

// Its length first: seven bits a byte, the lowest first, the eighth set while more follow.
static void WriteText(BinaryWriter& writer, std::string_view text) {
    size_t length = text.size();
    // The cast keeps the low eight bits. A length of 300 gives 0xAC, then 300 >> 7 = 2 gives 0x02.
    for (; length >= 0x80; length >>= 7) writer.Write<uint8_t>(uint8_t(length | 0x80));
    writer.Write<uint8_t>(uint8_t(length));
    writer.WriteBytes(AsBytes(text));
}

static std::string ReadText(BinaryReader& reader) {
    size_t length = 0;
    // Allows five bytes of seven bits each; a fifth byte that still announces another one is an
    // error.
    for (int shift = 0; shift < 35; shift += 7) {
        const auto byte = reader.Read<uint8_t>();
        length |= size_t(byte & 0x7F) << shift;
        if (byte < 0x80) return Utf8::Repaired(AsText(reader.ReadBytes(length)));
    }
    throw BinaryError("The length of a text does not end");
}

void SerializeData(BinaryWriter& writer, const KS_SerializedValue& data) {
    writer.Write<Kind>(data.Type);
    switch (data.Type) {
    case Kind::Int: return writer.Write<int32_t>(data.AsInt());
    case Kind::UInt64: return writer.Write<uint64_t>(data.AsUInt64());
    case Kind::Float32: return writer.Write<float>(data.AsFloat32());
    case Kind::Float64: return writer.Write<double>(data.AsFloat64());
    case Kind::Bool: return writer.Write<uint8_t>(data.AsBool());
    // An absent text is written as an empty one, so after reading the two are the same.
    case Kind::String: return WriteText(writer, data.AsString() ? *data.AsString() : "");
    case Kind::Array:
    case Kind::List:
        // Unlike texts, absent containers stay distinct from empty ones, whose count is 0.
        if (!data.Elements()) return writer.Write<int32_t>(ABSENT);
        writer.Write<int32_t>(int(data.Elements()->size()));
        for (const KS_SerializedValue& element : *data.Elements()) SerializeData(writer, element);
        return;
    case Kind::Object:
        if (!data.AsObject()) return writer.Write<int32_t>(ABSENT);
        writer.Write<int32_t>(int(data.AsObject()->Entries().size()));
        for (const auto& [key, value] : data.AsObject()->Entries()) {
            WriteText(writer, key);
            SerializeData(writer, value);
        }
    }
}

static KS_SerializedValue ReadValue(BinaryReader& reader, int depth);

static KS_SerializedValue ReadContainer(BinaryReader& reader, Kind kind, int depth) {
    const auto count = reader.Read<int32_t>();
    if (count == ABSENT) return KS_SerializedValue::Default(kind);
    // Each value takes at least its kind byte, so a count above the bytes left cannot be true. A
    // negative count other than ABSENT becomes huge in the cast and is refused as well.
    if (size_t(count) > reader.Left()) throw BinaryError(Formatted("There is no room for {0} values", count));
    if (depth > MOST_DEPTH) throw BinaryError("The data is nested too deeply");
    if (kind == Kind::Object) {
        KS_SerializedObject object;
        for (int i = 0; i < count; ++i) {
            // Read in a statement of its own, as the order in which arguments are evaluated is not
            // fixed and the key must come before its value.
            const std::string key = ReadText(reader);
            object.Set(key, ReadValue(reader, depth + 1));
        }
        return object;
    }
    // Both kinds of sequence share this loop and differ only in the type they are returned as.
    KS_SerializedArray elements;
    for (int i = 0; i < count; ++i) elements.push_back(ReadValue(reader, depth + 1));
    if (kind == Kind::Array) return elements;
    return KS_SerializedList(std::move(elements));
}

static KS_SerializedValue ReadValue(BinaryReader& reader, int depth) {
    const auto kind = reader.Read<Kind>();
    // The C++ type that is read picks the constructor, and with it the kind of the new node.
    switch (kind) {
    case Kind::Int: return reader.Read<int32_t>();
    case Kind::UInt64: return reader.Read<uint64_t>();
    case Kind::Float32: return reader.Read<float>();
    case Kind::Float64: return reader.Read<double>();
    case Kind::Bool: return reader.ReadBool();
    case Kind::String: return ReadText(reader);
    case Kind::Array:
    case Kind::List:
    case Kind::Object: return ReadContainer(reader, kind, depth);
    }
    throw BinaryError(Formatted("Unknown type code `{0}` at position `{1}`", int(kind), reader.Position()));
}

KS_Result DeserializeData(BinaryReader& reader, KS_SerializedValue& outValue) {
    KS_Result result = KS_Result::Success();
    try {
        // Assigned only once the whole tree has been read, so a throw halfway leaves no partial
        // tree behind.
        outValue = ReadValue(reader, 1);
    } catch (const BinaryError& error) {
        result = KS_Result::Failure(error.what());
    }
    // After a failure this is the value that the caller passed in.
    result.Data = outValue;
    return result;
}

}   // namespace KivSerializer
