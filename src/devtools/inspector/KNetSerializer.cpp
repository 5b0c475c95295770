#include "devtools/inspector/KNetSerializer.hpp"
#include "core/Formatted.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "devtools/inspector/KNetDumper.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include "devtools/inspector/KNetTypeCache.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(KNetSerializer, void)
KV_MEMBERS(KNetSerializer, KNetIgnore())

using Tag = KNetSerializer::eNetType;

// Ids and counts.
static void WriteShort(BinaryWriter& writer, size_t number) {
    if (number > UINT16_MAX) throw std::runtime_error("There are too many objects");
    writer.Write<uint16_t>(uint16_t(number));
}

static void WriteType(BinaryWriter& writer, const TypeInfo& type) {
    writer.Write<int32_t>(KNetTypeCache::GetTypeId(type));
    KNetHelper::WriteString16(writer, KNetTypeCache::GetNiceName(type));
}

template <class... T> static void WriteTagged(BinaryWriter& writer, Tag tag, T... parts) {
    writer.Write<Tag>(tag);
    (writer.Write<T>(parts), ...);
}

static void WriteText(BinaryWriter& writer, Tag tag, const KNetHelper::Text& text) {
    writer.Write<Tag>(tag);
    KNetHelper::WriteString16(writer, text);
}

static void WritePlain(BinaryWriter& writer, const TypeInfo& type, const KNetValue& value) {
    if (type.kind == eKind::Text) return WriteText(writer, Tag::String, KNetHelper::GetString(value));
    if (!value) throw std::runtime_error(Formatted("A {0} is missing", type.name));
    if (const auto* v = value.GetIf<char>()) return WriteTagged(writer, Tag::Byte, *v);
    if (const auto* v = value.GetIf<bool>()) return WriteTagged(writer, Tag::Bool, *v);
    if (const auto* v = value.GetIf<DateTime>()) return WriteText(writer, Tag::DateTime, v->ToText());
    if (const auto* v = value.GetIf<Quat>())
        return WriteTagged(writer, Tag::Quaternion, v->x, v->y, v->z, v->w);
    if (const auto* v = value.GetIf<Mat4>()) return WriteTagged(writer, Tag::Matrix, glm::transpose(*v));
    if (const auto* v = value.GetIf<Bounds>()) return WriteTagged(writer, Tag::Bounds, v->Min(), v->Max());
    if (const auto* v = value.GetIf<Rect>())
        return WriteTagged(writer, Tag::Rect, Vec3(v->x, v->y, 0), Vec3(v->Right(), v->Top(), 0));
    if (!type.values.empty()) return WriteTagged(writer, Tag::Int32, int32_t(ReadEnum(type, value.Get())));
    const size_t before = writer.bytes.size();
    KNetSerializer::ForEachRawType([&]<class T>(Tag tag, T) {
        if (const T* v = value.GetIf<T>()) WriteTagged(writer, tag, *v);
    });
    if (writer.bytes.size() == before) throw std::runtime_error(Formatted("A {0} has no tag", type.name));
}

void KNetSerializer::Clear() {
    Marker = {};
    SerializationGraph.clear();
    Log.clear();
}

void KNetSerializer::Serialize(BinaryWriter& writer, const TypeInfo* type, const KNetValue& value,
                               std::string_view grep) {
    Clear();
    ContextGrep = grep;
    if (type) return SerializeInternal(writer, *type, value, 0);
    ::Log::Error("[Assert]: TargetType != null");
    throw std::runtime_error("There is nothing to write");
}

void KNetSerializer::SerializeInternal(BinaryWriter& writer, const TypeInfo& declared, const KNetValue& value,
                                       int depth, std::string_view memberGrep) {
    if (depth > MOST_DEPTH) throw std::runtime_error("The objects are nested too deeply");
    const TypeInfo& type = KNetValue::Held(declared);
    Log += Formatted("Serializing {0} {1}\n", KNetTypeCache::GetNiceName(type),
                     KNetHelper::GetString(value).value_or(""));
    if (&type == &TypeOf<void>()) return WriteTagged(writer, Tag::Function);
    const bool isEmptyOptional = !value && declared.kind == eKind::Optional && type.kind != eKind::Text;
    if (KNetValue::IsPlain(type) && !isEmptyOptional) return WritePlain(writer, type, value);

    WriteTagged(writer, type.isArray ? Tag::Array : type.list ? Tag::List : Tag::Object);
    if (!value) return WriteShort(writer, KNetRefMarker::NULL_ID);
    if (const auto known = Marker.written.find(value.Id()); known != Marker.written.end())
        return WriteShort(writer, size_t(known->second));
    type.list ? SerializeIList(writer, type, value, depth)
              : SerializeObject(writer, type, value, depth, memberGrep);
}

void KNetSerializer::SerializeIList(BinaryWriter& writer, const TypeInfo& type, const KNetValue& list,
                                    int depth) {
    KNetObject& entry = RegisterInGraph(list, type, {});
    WriteShort(writer, size_t(entry.Id));
    WriteShort(writer, size_t(list.Count()));
    WriteType(writer, type);
    if (type.isArray && &type.element() == &TypeOf<uint8_t>())
        return writer.WriteBytes(*static_cast<const Bytes*>(list.Get()));
    for (int i = 0; i < list.Count(); ++i)
        entry.Variables.push_back({KNetVarInfo::WrapSeqElement(type.element(), i)});
    SerializeVariables(writer, entry, depth);
}

void KNetSerializer::SerializeObject(BinaryWriter& writer, const TypeInfo& type, const KNetValue& object,
                                     int depth, std::string_view memberGrep) {
    const KNetObject unmarked{KNetRefMarker::NULL_ID, object, &type, GetVarsToSerialize(type, memberGrep)};
    const KNetObject& entry =
        object.IsStructure() ? unmarked : RegisterInGraph(object, type, unmarked.Variables);
    WriteShort(writer, size_t(entry.Id));
    WriteShort(writer, entry.Variables.size());
    WriteType(writer, type);
    KNetHelper::WriteString16(writer, object.IsStructure() ? std::nullopt : KNetHelper::GetString(object));
    SerializeVariables(writer, entry, depth);
}

void KNetSerializer::SerializeVariables(BinaryWriter& writer, const KNetObject& object, int depth) {
    for (const KNetVar& variable : object.Variables) {
        if (variable.Info.MetaInfo) KNetHelper::WriteString16(writer, variable.Info.Name);
        const KNetValue value = variable.GetValue(object.Value);
        SerializeInternal(writer, value ? *value.Type() : *variable.Info.MetaType, value, depth + 1,
                          variable.Info.MetaGrep);
    }
}

std::vector<KNetVar> KNetSerializer::GetVarsToSerialize(const TypeInfo& type,
                                                        std::string_view memberGrep) const {
    const std::string grep = ContextGrep + std::string(memberGrep);
    std::vector<KNetVar> chosen;
    for (const KNetVarInfo& info : KNetVarInfo::GetVarsInfo(type))
        if (grep.empty() || KNetHelper::GrepMatch(KNetDumper::GetVarGrep(info, {}), grep))
            chosen.push_back({info});
    return chosen;
}

KNetObject& KNetSerializer::RegisterInGraph(const KNetValue& value, const TypeInfo& type,
                                            std::vector<KNetVar> members) {
    const int id = Marker.written[value.Id()] = ++Marker.NextRefId;
    return SerializationGraph[id] = {id, value, &type, std::move(members)};
}
