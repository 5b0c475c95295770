#include "devtools/inspector/KNetTypeCache.hpp"
#include "core/IntMap.hpp"
#include "core/StringExtensions.hpp"
#include "devtools/inspector/KNetHelper.hpp"
#include <unordered_set>

static TypeList RTTypes;
static IntMap<const TypeInfo*> LookupByHash;
static std::unordered_map<const TypeInfo*, std::string> CachedNames;

int KNetTypeCache::GetTypeId(std::string_view sourceName) { return KNetHelper::StringHash(sourceName); }

const TypeInfo* KNetTypeCache::GetById(int id) {
    if (LookupByHash.empty())
        for (const TypeInfo* type : GetRuntimeTypes()) LookupByHash.emplace(GetTypeId(*type), type);
    return ValueOrDefault(LookupByHash, id);
}

static std::string DisplayName(const TypeInfo& type) {
    if (type.ptr || type.ref) return DisplayName(type.element());
    if (const std::string composed = ComposedName(type, DisplayName); !composed.empty()) return composed;
    if (type.kind >= eKind::Int16 && type.kind <= eKind::Double) return LowerCase(type.name);
    return Replaced(TypeNameGauntlet(type), "::", ".");
}

const std::string& KNetTypeCache::GetNiceName(const TypeInfo& type) {
    std::string& name = CachedNames[&type];
    return name.empty() ? name = DisplayName(type) : name;
}

const TypeList& KNetTypeCache::GetRuntimeTypes() {
    if (!RTTypes.empty()) return RTTypes;
    RTTypes = GetAllTypes();
    std::unordered_set known(RTTypes.begin(), RTTypes.end());
    const auto add = [&](const TypeInfo& type) {
        if (known.insert(&type).second) RTTypes.push_back(&type);
    };
    for (size_t i = 0; i < RTTypes.size(); ++i) {   // grows
        const TypeInfo& type = *RTTypes[i];
        if (type.element) add(type.element());
        for (const Field& field : type.fields) add(field.type());
    }
    return RTTypes;
}

void KNetTypeCache::Clear() {
    RTTypes.clear();
    LookupByHash.clear();
    CachedNames.clear();
}
