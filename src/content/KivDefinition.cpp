#include "content/KivDefinition.hpp"
#include "content/KivDataMessage.hpp"
#include "core/Formatted.hpp"
#include "core/KivUtils.hpp"
#include "core/ReflectionExtensions.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(KivDefinition, void, id, niceName, verified, enabled, (dirty, NotSaved))

struct DefinitionsOfType {
    const TypeInfo* listType;
    std::shared_ptr<void> list;   // std::vector<Ptr<T>>
    std::unordered_map<int, size_t> places;
};

struct DefinitionRegistry {
    std::unordered_map<const TypeInfo*, DefinitionsOfType> types;
    std::vector<KivDefinition*> toNotifyLOC;
};

struct DataAsset {
    const void* asset;
    const TypeInfo* type;
};

static DefinitionRegistry registry;
static std::vector<DataAsset> dataAssets;

std::string KivDefinition::ToString() const { return KivUtils::ToStringIdName(id, niceName); }

std::vector<std::string> KivDefinition::Verify() {
    if (!dirty || !enabled) return {};
    auto problems = ErrorCheck();
    verified = problems.empty();
    return problems;
}

void KivDefinition::Check(const TypeInfo& type, const KivDefinition* def, std::string_view errorPrefix,
                          int defId, std::vector<KivDataMessage>& messages, std::string_view propertyName) {
    if (def && def->enabled) return;
    messages.push_back(
        KivDataErrorMessage(Formatted("{0} has an invalid {1} of {2}, {3} {4}", errorPrefix, propertyName,
                                      defId, type.name, def ? "is disabled" : "wasnt found")));
}

std::pair<const void*, size_t> KivDefinition::Find(const TypeInfo& type, int id) {
    const auto ofType = registry.types.find(&type);
    if (ofType == registry.types.end()) return {};
    const auto place = ofType->second.places.find(id);
    if (place == ofType->second.places.end()) return {};
    return {ofType->second.list.get(), place->second};
}

const void* KivDefinition::ListOf(const TypeInfo& type) {
    const auto ofType = registry.types.find(&type);
    return ofType == registry.types.end() ? nullptr : ofType->second.list.get();
}

void KivDefinition::Add(const TypeInfo& listType, const void* def) {
    const TypeInfo& ptrType = listType.element();
    auto* record = static_cast<KivDefinition*>(ptrType.ptr->get(def));
    if (!record) return;
    DefinitionsOfType& ofType = registry.types[&ptrType.element()];
    if (!ofType.list) {
        ofType.listType = &listType;
        ofType.list = listType.MakeShared();
    }
    void* list = ofType.list.get();
    const size_t place = listType.list->size(list);
    if (!ofType.places.emplace(record->id, place).second) return;
    listType.list->resize(list, place + 1);
    ptrType.ptr->copy(def, listType.list->at(list, place));
    if (record->NotifyLOC()) registry.toNotifyLOC.push_back(record);
}

void KivDefinition::AddLists(const void* file, const TypeInfo& type) {
    for (const TypeInfo* t = &type; t; t = t->base) {
        for (const Field& field : t->fields) {
            const TypeInfo& listType = field.type();
            const TypeInfo* element = GetSqeuenceElementType(listType);
            if (!element || !element->IsA(TypeOf<KivDefinition>())) continue;
            void* list = const_cast<void*>(field.In(file));
            for (size_t i = 0; i < listType.list->size(list); ++i) Add(listType, listType.list->at(list, i));
        }
    }
}

std::shared_ptr<void> KivDefinition::Read(const TypeInfo& type, const Texts& texts) {
    const auto text = texts.find(std::string(type.name));
    if (text == texts.end()) return nullptr;
    auto file = type.MakeShared();
    std::string problem;
    if (!Json::Read(text->second, file.get(), type, &problem)) Refuse(type, std::runtime_error(problem));
    return file;
}

void KivDefinition::Refuse(const TypeInfo& type, const std::exception& problem) {
    throw std::runtime_error(Formatted("{0} cannot be read: {1}", type.name, problem.what()));
}

void KivDefinition::AddAsset(const void* asset, const TypeInfo& type) {
    dataAssets.push_back({asset, &type});
    AddLists(asset, type);
}

void KivDefinition::RemoveAsset(const void* asset) {
    std::erase_if(dataAssets, [&](const DataAsset& a) { return a.asset == asset; });
}

void KivDefinition::FlushAllDefs() {
    registry = {};
    for (const DataAsset& a : dataAssets) AddLists(a.asset, *a.type);
}

void KivDefinition::NotifyLOCChanged() {
    for (size_t i = 0; i < registry.toNotifyLOC.size(); ++i) registry.toNotifyLOC[i]->OnLOCChanged();
}

DefinitionLoad::DefinitionLoad() : before(std::make_unique<DefinitionRegistry>(std::move(registry))) {
    KivDefinition::FlushAllDefs();
}

DefinitionLoad::~DefinitionLoad() {
    if (before) registry = std::move(*before);
}

void DefinitionLoad::Keep() { before.reset(); }
