#include "devtools/inspector/KNetHelper.hpp"
#include "core/Formatted.hpp"
#include "core/ReflectionExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "devtools/inspector/KNetAttributes.hpp"
#include "devtools/inspector/KNetSerializer.hpp"
#include "devtools/inspector/KNetTypeCache.hpp"
#include "engine/core/Asset.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Utf8.hpp"
#include "engine/device/Device.hpp"
#include "engine/scene/Scene.hpp"

KV_RECORD(KNetIgnore, void)
KV_RECORD(KNetFun, void)
KV_RECORD(KNetGrep, void, Value)

constexpr size_t LONGEST_TEXT = 1 << 20;   // bytes

static size_t LimitedLength(size_t length) {
    if (length > LONGEST_TEXT) Log::Error("[Fatal]: string too big!");
    return std::min(length, LONGEST_TEXT);
}

template <class Prefix>
static void WriteStringInternal(BinaryWriter& writer, std::optional<std::string_view> text, size_t length) {
    writer.Write<Prefix>(Prefix(text ? length + 1 : KNetHelper::STRING_NULL_ID));
    if (text) writer.WriteBytes(AsBytes(text->substr(0, length)));
}

void KNetHelper::WriteString16(BinaryWriter& writer, std::optional<std::string_view> text) {
    WriteStringInternal<uint16_t>(writer, text, std::min<size_t>(text.value_or("").size(), UINT16_MAX - 1));
}

void KNetHelper::WriteString32(BinaryWriter& writer, std::optional<std::string_view> text) {
    WriteStringInternal<uint32_t>(writer, text, LimitedLength(text.value_or("").size()));
}

KNetHelper::Text KNetHelper::ReadStringInternal(BinaryReader& reader, uint32_t prefix) {
    if (prefix == STRING_NULL_ID) return {};
    return Utf8::Repaired(AsText(reader.ReadBytes(LimitedLength(prefix - 1))));
}

int KNetHelper::StringHash(std::string_view text) {
    uint32_t hash = 0;
    for (size_t at = 0; at < text.size();) {
        const char32_t c = Utf8::Next(text, at);
        if (c > 0xFFFF) hash = hash * 31 + 0xD800 + ((c - 0x10000) >> 10);
        hash = hash * 31 + (c > 0xFFFF ? 0xDC00 + (c & 0x3FF) : c);
    }
    return int(hash);
}

bool KNetHelper::GrepMatch(std::string_view name, std::string_view grep) {
    const auto matches = [&](std::string_view alternative) {
        std::string terms(Trimmed(alternative));
        std::erase_if(terms, [](char c) { return c == '(' || c == ')'; });
        return std::ranges::all_of(SplitAt(terms, '&'),
                                   [&](auto term) { return Contains(name, Trimmed(term)); });
    };
    return grep.empty() || std::ranges::any_of(SplitAt(grep, '|'), matches);
}

bool KNetHelper::Contains(std::string_view text, std::string_view needle) {
    return !needle.empty() && ContainsCI(text, needle);
}

std::vector<Ref<Object>> KNetHelper::Grep(std::string_view search) {
    std::vector<Ref<Object>> found, components;
    for (const auto& scene : Scene::All()) {
        for (const SceneObject* root : scene->Roots()) {
            root->ForEachBelow(false, [&](Component& component) {
                if (&component == component.object->transform.Get()) found.push_back(component.object);
                components.push_back(&component);
            });
        }
    }
    AddMultiple(found, components);
    std::erase_if(
        found, [&](const Ref<Object>& object) { return !GrepMatch(GetEngineObjectGrep(*object), search); });
    return found;
}

static std::string NameOfObject(const Object& object) {
    if (IsA<Component>(object.Type())) return static_cast<const Component&>(object).object->name;
    return IsA<SceneObject>(object.Type()) ? static_cast<const SceneObject&>(object).name : "";
}

std::string KNetHelper::GetEngineObjectGrep(const Object& object) {
    return KNetTypeCache::GetNiceName(object.Type()) + " " + NameOfObject(object);
}

std::string KNetHelper::Query(std::string_view search) {
    const auto sizeOf = [](const Ref<Object>& object) {
        return object->Type().size;
    };   // without what it points to
    std::vector<Ref<Object>> found = Grep(search);
    std::ranges::stable_sort(found, std::greater(), sizeOf);
    std::string lines;
    int64_t total = 0;
    for (const Ref<Object>& object : found) {
        lines += Formatted("\n{0,-32} {1,-16}", "(mem: " + GetSizeText(sizeOf(object)) + ")",
                           GetEngineObjectGrep(*object));
        total += sizeOf(object);
    }
    return Formatted("[Query] ({0}) {1} Matches ({2})", OrDefault(search, "*"), found.size(),
                     GetSizeText(total)) +
           lines;
}

Ptr<KNetGraph> KNetHelper::Inspect(const KNetValue& target, std::string_view grep) {
    KNetSerializer serializer;
    BinaryWriter writer;
    try {
        serializer.Serialize(writer, target.Type(), target, grep);
    } catch (const std::exception& error) {
        Log::Error(
            Formatted("Failed to serialize/inspect. Error: {0}\nLog: {1}", error.what(), serializer.Log));
        return nullptr;
    }
    const Ptr<KNetGraph> graph = serializer.GetGraphClone();
    graph->Buffer = std::move(writer.bytes);
    graph->SyncVariables();
    return graph;
}

KNetHelper::Text KNetHelper::GetString(const KNetValue& value) {
    if (!value) return {};
    const TypeInfo& type = *value.Type();
    const std::string& typeName = KNetTypeCache::GetNiceName(type);
    if (const Object* object = value.GetIf<Object>(); object && !type.toString)
        return Formatted("{0} ({1})", NameOfObject(*object), typeName);
    if (const Asset* asset = value.GetIf<Asset>()) return Formatted("{0} ({1})", asset->Path(), typeName);
    if (const char* character = value.GetIf<char>()) return std::string(1, *character);
    return value.IsList() ? typeName : TextOfValue(type, value.Get());
}

std::string KNetHelper::GetSizeText(int64_t bytes) {
    const auto in = [&](int64_t unit, const char* name) {
        return Formatted("{0:0.##}{1}", double(bytes) / double(unit), name);
    };
    return bytes < KivUtils::KB   ? in(1, "b")
           : bytes < KivUtils::MB ? in(KivUtils::KB, "kb")
           : bytes < KivUtils::GB ? in(KivUtils::MB, "mb")
                                  : in(KivUtils::GB, "gb");
}

std::string KNetHelper::GetMachineIP() { return Device::HostAddress(); }
bool KNetHelper::IsNetFun(const MemberInfo& member) { return HasAttribute<KNetFun>(member); }
bool KNetHelper::IsObsolete(const MemberInfo& member) { return member.Has(Obsolete); }
bool KNetHelper::IsSubclassOfRawGeneric(const TypeInfo& type, const TypeInfo& other) {
    return ::IsSubclassOfRawGeneric(type, other);
}

KNetValue KNetHelper::GetAtSafeNonGeneric(const KNetValue& list, int index) {
    if (!list.IsList()) return {};
    return list.Part(list.Type()->element(), [operations = list.Type()->list, at = size_t(index)](void* all) {
        return at < operations->size(all) ? operations->at(all, at) : nullptr;
    });
}

void KNetHelper::SetAtSafe(const KNetValue& list, int index, const Value& value) {
    if (index >= 0 && index < list.Count())
        value.AssignTo(list.Type()->element(), list.Type()->list->at(list.Get(), size_t(index)));
}
