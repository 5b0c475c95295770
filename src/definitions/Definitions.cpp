#include "definitions/Definitions.hpp"
#include "definitions/AOEDef.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/ArenaDataFile.hpp"
#include "definitions/CardDataFile.hpp"
#include "definitions/ChestDataFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/EmoteDef.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "definitions/SkinDef.hpp"
#include "definitions/SpellDef.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(VersionInfo, void, version, hash)

static VersionInfo ReadVersion(const KivDefinition::Texts& texts) {
    VersionInfo version;
    const auto text = texts.find("VersionInfo");
    if (text != texts.end()) Json::Read(text->second, version);
    return version;
}

// Loads the files in this order, which is that of their records in the registry.
template <class... File> static void Load(const KivDefinition::Texts& texts, Ptr<File>&... files) {
    DefinitionLoad load;
    std::tuple<Ptr<File>...> loaded{KivDefinition::LoadJSONFile<File>(texts)...};
    load.Keep();
    std::tie(files...) = std::move(loaded);
}

void LoadJSONDefs(const KivDefinition::Texts& texts) {
    DefManager::initialized = false;
    Load(texts, DefManager::abilityData, DefManager::arenaDefs, DefManager::chestDataFile,
         DefManager::globalGameDefs, DefManager::cardDataFile, DefManager::emoteDataFile,
         DefManager::spellDataFile, DefManager::skinDataFile, DefManager::aOEDataFile,
         DefManager::seasonsDataFile);
    DefManager::versionInfo = ReadVersion(texts);
    CardDef::InitCache();
    DefManager::initialized = true;
}
