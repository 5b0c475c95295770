/*
 * Keeps the registry in which definitions are found by type and id. Records come from the lists of
 * files and data assets through AddLists, or singly, and enter through Add, which fills the id
 * map, the ordered list and the list of those to notify. A flush empties the registry and then
 * registers the remembered assets again. DefinitionLoad sets the old registry aside so that a
 * failed load can be undone.
 */
#include "content/KivDefinition.hpp"
#include "content/KivDataMessage.hpp"
#include "core/Formatted.hpp"
#include "core/IntMap.hpp"
#include "core/KivUtils.hpp"
#include "core/ListExtensions.hpp"
#include "core/ReflectionExtensions.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(KivDefinition, void, id, niceName, verified, enabled, (dirty, NotSaved))

struct DefinitionsOfType {
    IntMap<std::shared_ptr<KivDefinition>> byId;
    std::vector<std::shared_ptr<KivDefinition>> inOrder;
    Value list;   // the same as a std::vector<Ptr<T>>, once somebody has asked for that

    // Appends just what the typed list lacks: with 3 of 5 records present it adds those at index 3
    // and 4. This works because inOrder grows at its end alone. The resize may move the elements,
    // so do not add records of a type while looping over its GetDefs.
    void FillList() const {
        const TypeInfo& type = *list.Type();
        for (size_t i = type.list->size(list.Data()); i < inOrder.size(); ++i) {
            type.list->resize(list.Data(), i + 1);
            type.element().ptr->set(type.list->at(list.Data(), i), inOrder[i]);
        }
    }
};

struct DefinitionRegistry {
    std::unordered_map<const TypeInfo*, DefinitionsOfType> types;
    // Plain pointers to records that the types above own, so both must be dropped or moved
    // together.
    std::vector<KivDefinition*> toNotifyLOC;
};

struct DataAsset {
    // Not owned. A flush reads the asset again, so RemoveAsset has to come before its memory goes.
    const void* asset;
    const TypeInfo* type;
};

static DefinitionRegistry registry;
static std::vector<DataAsset> dataAssets;

std::string KivDefinition::ToString() const { return KivUtils::ToStringIdName(id, niceName); }

std::vector<std::string> KivDefinition::Verify() {
    // A skipped record returns the same empty list as one that passed, and its verified flag stays
    // as it was.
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

std::shared_ptr<KivDefinition> KivDefinition::Find(const TypeInfo& type, int id) {
    const auto ofType = registry.types.find(&type);
    return ofType == registry.types.end() ? nullptr : ValueOrDefault(ofType->second.byId, id);
}

// The typed list is made at the first request, and later calls return the same one. It lives until
// the registry is flushed or replaced.
const void* KivDefinition::ListOf(const TypeInfo& listType) {
    const auto found = registry.types.find(GetSqeuenceElementType(listType));
    if (found == registry.types.end()) return nullptr;
    DefinitionsOfType& ofType = found->second;
    if (!ofType.list) ofType.list = Value::New(listType);
    ofType.FillList();
    return ofType.list.Data();
}

void KivDefinition::Add(const TypeInfo& declared, const std::shared_ptr<KivDefinition>& def) {
    if (!def) return;
    // Filed under the record's real type, so one list of a base type can feed several types.
    DefinitionsOfType& ofType = registry.types[&RealTypeOf(declared, def.get())];
    // A duplicate id ends here, before the order and the notifications. As a flush registers
    // assets first, an asset with id 7 wins over a later file's id 7 of the same type.
    if (!ofType.byId.emplace(def->id, def).second) return;
    ofType.inOrder.push_back(def);
    if (ofType.list) ofType.FillList();
    if (def->NotifyLOC()) registry.toNotifyLOC.push_back(def.get());
}

void KivDefinition::AddLists(const void* file, const TypeInfo& type) {
    // Base types are walked too, so inherited lists count.
    for (const TypeInfo* t = &type; t; t = t->base) {
        for (const Field& field : t->fields) {
            const TypeInfo& listType = field.type();
            const TypeInfo* element = GetSqeuenceElementType(listType);
            if (!field.isPublic || !element || !element->IsA(TypeOf<KivDefinition>())) continue;
            const PtrOperations* shared = listType.element().ptr;
            // The registry shares ownership of a record, which an element held by value cannot
            // offer.
            if (!shared)
                throw std::runtime_error(Formatted("{0} must hold its definitions by Ptr", field.name));
            void* list = const_cast<void*>(field.In(file));
            for (size_t i = 0; i < listType.list->size(list); ++i)
                Add(*element,
                    std::static_pointer_cast<KivDefinition>(shared->share(listType.list->at(list, i))));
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
    // Going by index keeps the loop valid if a callback registers another definition and the
    // vector grows.
    for (size_t i = 0; i < registry.toNotifyLOC.size(); ++i) registry.toNotifyLOC[i]->OnLOCChanged();
}

DefinitionLoad::DefinitionLoad() : before(std::make_unique<DefinitionRegistry>(std::move(registry))) {
    // The flush gives the moved-from registry a defined, empty state and brings the assets back.
    KivDefinition::FlushAllDefs();
}

DefinitionLoad::~DefinitionLoad() {
    // Also runs when an exception leaves the load, which is how a half-read set of files
    // disappears.
    if (before) registry = std::move(*before);
}

void DefinitionLoad::Keep() { before.reset(); }
