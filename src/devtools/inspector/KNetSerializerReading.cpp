#include "core/Formatted.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "devtools/inspector/KNetSerializer.hpp"
#include "devtools/inspector/KNetTypeCache.hpp"
#include "engine/core/DateTime.hpp"

using Tag = KNetSerializer::eNetType;

// None for a tag that stands for no plain value.
static std::optional<Value> ReadPlain(BinaryReader& reader, Tag tag) {
    switch (tag) {
    case Tag::Function: return Value();
    case Tag::Bool: return Value::Of(reader.ReadBool());
    case Tag::IntPtr: return Value::Of(reader.Read<int64_t>());
    case Tag::UIntPtr: return Value::Of(reader.Read<uint64_t>());
    case Tag::Matrix: return Value::Of(glm::transpose(reader.Read<Mat4>()));
    case Tag::DateTime:
        return Value::Of(
            DateTime::FromText(KNetHelper::ReadString16(reader).value_or("")).value_or(DateTime()));
    case Tag::String: {
        const KNetHelper::Text text = KNetHelper::ReadString16(reader);
        return text ? Value::Of(*text) : Value();
    }
    case Tag::Quaternion: {
        const auto v = reader.Read<Vec4>();
        return Value::Of(Quat(v.w, v.x, v.y, v.z));
    }
    case Tag::Bounds:
    case Tag::Rect: {
        const auto [min, max] = reader.Read<std::array<Vec3, 2>>();
        return tag == Tag::Bounds ? Value::Of(Bounds::FromMinMax(min, max))
                                  : Value::Of(Rect{min.x, min.y, max.x - min.x, max.y - min.y});
    }
    default: break;
    }
    std::optional<Value> value;
    KNetSerializer::ForEachRawType([&]<class T>(Tag own, T) {
        if (own == tag) value = Value::Of(reader.Read<T>());
    });
    return value;
}

static const TypeInfo& ReadType(BinaryReader& reader) {
    const auto id = reader.Read<int32_t>();
    KNetHelper::ReadString16(reader);
    const TypeInfo* type = KNetTypeCache::GetById(id);
    if (!type || !KNetVarInfo::IsValidType(*type)) throw BinaryError(Formatted("There is no type {0}", id));
    return *type;
}

Value KNetSerializer::CreateEmptyInstance(const TypeInfo& type) {
    if (type.kind == eKind::Object)
        throw TypeError(Formatted("A {0} can only be made by the scene", type.name));
    const Value made = Value::New(type);
    ZeroValue(type, made.Data());
    return made;
}

const KNetVarInfo* KNetSerializer::FindVar(const std::vector<KNetVarInfo>& members, std::string_view name) {
    const auto found = std::ranges::find(members, name, &KNetVarInfo::Name);
    return found == members.end() ? nullptr : &*found;
}

bool KNetSerializer::Deserialize(BinaryReader& reader, Value& slot) {
    Clear();
    return DeserializeInternal(reader, slot, 0);
}

bool KNetSerializer::DeserializeInternal(BinaryReader& reader, Value& slot, int depth) {
    if (depth > MOST_DEPTH) throw BinaryError("The values are nested too deeply");
    const auto tag = reader.Read<Tag>();
    if (tag == Tag::Array || tag == Tag::List || tag == Tag::Object)
        return DeserializeReferenced(reader, tag != Tag::Object, slot, depth);
    const std::optional<Value> plain = ReadPlain(reader, tag);
    if (plain)
        slot = *plain;
    else
        ::Log::Error(Formatted("Unknown type code: {0} at position: {1}", int(tag), reader.Position()));
    return plain.has_value();
}

bool KNetSerializer::DeserializeReferenced(BinaryReader& reader, bool isList, Value& slot, int depth) {
    const int sentId = reader.Read<uint16_t>();
    if (sentId == KNetRefMarker::NULL_ID) return slot = {}, true;
    if (const auto known = Marker.read.find(sentId); known != Marker.read.end()) {
        if (!known->second) throw BinaryError("A record that holds itself would never be freed");
        return slot = known->second, true;
    }
    const int count = reader.Read<uint16_t>();
    const TypeInfo& type = ReadType(reader);
    if (size_t(count) > reader.Left()) throw BinaryError(Formatted("There is no room for {0} values", count));
    if (isList ? type.kind != eKind::List : type.element || KNetValue::IsPlain(type))
        throw BinaryError(Formatted("[Assert]: {0} is no {1}", type.name, isList ? "list" : "class"));

    Value& marked = Marker.read[++Marker.NextRefId];
    const bool isWhole = isList ? DeserializeElements(reader, type, count, slot, depth + 1)
                                : DeserializeMembers(reader, type, count, slot, depth + 1);
    marked = slot;
    return isWhole;
}

bool KNetSerializer::DeserializeElements(BinaryReader& reader, const TypeInfo& type, int count, Value& slot,
                                         int depth) {
    slot = Value::New(type);
    for (int i = 0; i < count; ++i) {
        Value element;
        if (!DeserializeInternal(reader, element, depth)) return false;
        type.list->resize(slot.Data(), size_t(i) + 1);
        element.AssignTo(type.element(), type.list->at(slot.Data(), size_t(i)));
    }
    return true;
}

bool KNetSerializer::DeserializeMembers(BinaryReader& reader, const TypeInfo& type, int count, Value& slot,
                                        int depth) {
    KNetHelper::ReadString16(reader);   // the object's text
    if (const KNetValue held = slot; !held || !held.Type()->IsA(type)) slot = CreateEmptyInstance(type);
    const KNetValue object = slot;
    for (int i = 0; i < count; ++i) {
        const KNetVarInfo* member =
            FindVar(KNetVarInfo::GetVarsInfo(type), KNetHelper::ReadString16(reader).value_or(""));
        Value value =
            member && member->MetaInfo->get && object ? member->MetaInfo->get(object.Get()) : Value();
        if (!DeserializeInternal(reader, value, depth)) return false;
        if (!member) continue;
        member->ExpectNoStructure(value);
        member->SetValue(object, value);
    }
    return true;
}
