/*
 * Loads the definition files from their texts into DefManager, stamps a set of texts with a hash,
 * and checks a whole set for mistakes. WithFiles holds the one list of loaded files, and both the
 * loading and the checking go through it. CheckDefinitions looks at the raw texts first, then
 * loads them, then asks the files and records for their own problems, because those checks look up
 * ids in the registry. It therefore replaces the current definitions when the loading succeeds.
 */
#include "definitions/Definitions.hpp"
#include "core/Formatted.hpp"
#include "core/ReflectionExtensions.hpp"
#include "definitions/AIDataFile.hpp"
#include "definitions/AOEDef.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/AchievementDef.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDataFile.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DailyBonusDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/EngineDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/KivLocalNotifDef.hpp"
#include "definitions/LimitedShopDef.hpp"
#include "definitions/NewsDef.hpp"
#include "definitions/ProcessedRiridArivationDataFile.hpp"
#include "definitions/ProjectileDef.hpp"
#include "definitions/PropDef.hpp"
#include "definitions/QuestDataFile.hpp"
#include "definitions/RuvududoDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/SecretDef.hpp"
#include "definitions/ShopDefsFile.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/SpellDef.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "definitions/TeamFighterDef.hpp"
#include "definitions/UnitProgressionsFile.hpp"
#include "engine/core/Cipher.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include <map>
#include <set>

KV_RECORD(VersionInfo, void, version, hash)

VersionInfo VersionInfo::Load(const KivDefinition::Texts& jsonFiles) {
    VersionInfo stamp;
    const auto text = jsonFiles.find("VersionInfo");
    if (text != jsonFiles.end()) Json::Read(text->second, stamp);
    return stamp;
}

void WriteVersionInfo(KivDefinition::Texts& texts) {
    std::string all;
    // Copying into a std::map sorts by name. The order of an unordered map is not fixed, so
    // without this the same texts could give different hashes.
    for (const auto& [name, text] : std::map(texts.begin(), texts.end())) all += text;
    // The stamp goes in after the hash is taken, so call this once, after the last change to the
    // texts.
    texts["VersionInfo"] = Json::Write(VersionInfo{.hash = Cipher::Md5(AsBytes(all))});
}

// Gives the call every file, in the order in which they are loaded: the registry has their records in it, too.
template <class F> static void WithFiles(F call) {
    // A new file needs its pointer in DefManager and a place here; otherwise it is neither loaded
    // nor checked.
    call(DefManager::localNotifDefs, DefManager::teamFighterData, DefManager::ruvududoData,
         DefManager::abilityData, DefManager::arenaDefs, DefManager::engineData, DefManager::projectileData,
         DefManager::propData, DefManager::statusEffectData, DefManager::chestDataFile,
         DefManager::riridArivationDataFile, DefManager::globalGameDefs, DefManager::battleDefsFile,
         DefManager::shopDefsFile, DefManager::unitProgressionFile, DefManager::cardDataFile,
         DefManager::newsDataFile, DefManager::questDataFile, DefManager::achievementDataFile,
         DefManager::emoteDataFile, DefManager::spellDataFile, DefManager::skinDataFile,
         DefManager::aOEDataFile, DefManager::seasonsDataFile, DefManager::dailyBonusDataFile,
         DefManager::limitedShopDataFile, DefManager::secretsDataFile);
}

void LoadJSONDefs(const KivDefinition::Texts& texts) {
    WithFiles([&]<class... File>(Ptr<File>&... files) {
        DefinitionLoad load;
        // The braces matter: they evaluate the loads from left to right, in the order of
        // WithFiles, which the arguments of a plain function call would not guarantee.
        std::tuple<Ptr<File>...> loaded{KivDefinition::LoadJSONFile<File>(texts)...};
        // If a load throws, neither this line nor the assignment below is reached, and the
        // DefManager pointers still hold the former files.
        load.Keep();
        std::tie(files...) = std::move(loaded);
    });
    DefManager::versionInfo = VersionInfo::Load(texts);
    CardDef::InitCache();
    // By now this is the new chest file, or null when no text came for it.
    if (DefManager::chestDataFile) DefManager::chestDataFile->PromiseFixedRewards();
    DefManager::initialized = true;
}

// Finds the records through the reflection, so a new list of definitions in a file is checked
// without a change here.
static void CheckRecords(const void* file, const TypeInfo& fileType, std::vector<std::string>& problems) {
    for (const Field& field : fileType.fields) {
        const TypeInfo& listType = field.type();
        const TypeInfo* element = GetSqeuenceElementType(listType);
        // Passes over single values and lists of plain records, such as the damage states of the
        // engines.
        if (!element || !element->IsA(TypeOf<KivDefinition>())) continue;
        // Starts anew for each list, so two lists of one file may use the same id.
        std::set<int> ids;
        // The list functions take a non-const pointer; nothing is changed through it here.
        void* list = const_cast<void*>(field.In(file));
        for (size_t i = 0; i < listType.list->size(list); ++i) {
            const void* item = listType.element().ptr->get(listType.list->at(list, i));
            // The cast from void* adjusts nothing, so the KivDefinition part has to lie at the
            // very address that get returns.
            const auto& def = *static_cast<const KivDefinition*>(item);
            const auto add = [&](std::string_view problem) {
                problems.push_back(Formatted("{0}: {1} {2} ({3}): {4}", fileType.name, field.name, def.id,
                                             def.niceName, problem));
            };
            // Disabled records count for this test, but skip their own check below. Of two records
            // with id 7, the second is reported.
            if (!ids.insert(def.id).second) add("another one has this id");
            if (!def.enabled) continue;
            for (const std::string& problem : def.ErrorCheck()) add(problem);
        }
    }
}

template <class File> static void CheckFile(const Ptr<File>& file, std::vector<std::string>& problems) {
    if (!file) return;
    for (const std::string& problem : file->ErrorCheck())
        problems.push_back(Formatted("{0}: {1}", TypeOf<File>().name, problem));
    CheckRecords(file.get(), TypeOf<File>(), problems);
}

// For a file that the game does not load: nothing of it is registered.
template <class File>
static void CheckUnloaded(const KivDefinition::Texts& texts, std::vector<std::string>& problems) {
    const auto text = texts.find(std::string(TypeOf<File>().name));
    // A file without a text is no problem, just as CheckFile passes over a null pointer.
    if (text != texts.end()) CheckFile(Json::Make<File>(text->second), problems);
}

std::vector<std::string> CheckDefinitions(const KivDefinition::Texts& texts) {
    std::vector<std::string> problems;
    for (const auto& [name, text] : texts) {
        // The uint8_t matters: where char is signed, a byte such as 0xC3 would be negative and
        // never above 127.
        if (std::ranges::any_of(text, [](uint8_t c) { return c > 127; }))
            problems.push_back(name + ": it is not plain ASCII; what players read belongs in the texts");
        const TypeInfo* type = TypeInfo::Find(name);
        if (!type)
            problems.push_back(name + ": there is no such file");
        else
            for (const std::string& remark : Json::Check(text, *type))
                problems.push_back(name + ": " + remark);
    }
    try {
        LoadJSONDefs(texts);
    } catch (const std::exception& error) {
        problems.push_back(error.what());
        // Without the new records in the registry the checks of ids would mislead, so it stops
        // with what was found so far.
        return problems;
    }
    WithFiles([&](const auto&... files) { (CheckFile(files, problems), ...); });
    // These two are not in WithFiles, so they are read here just for the check, after the loading,
    // when the ids they name can be looked up.
    CheckUnloaded<AIDataFile>(texts, problems);
    CheckUnloaded<AIActionDataFile>(texts, problems);
    return problems;
}
