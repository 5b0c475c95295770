#include "definitions/Definitions.hpp"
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
template <class... File> static void LoadFiles(const KivDefinition::Texts& texts, Ptr<File>&... files) {
    DefinitionLoad load;
    std::tuple<Ptr<File>...> loaded{KivDefinition::LoadJSONFile<File>(texts)...};
    load.Keep();
    std::tie(files...) = std::move(loaded);
}

void LoadJSONDefs(const KivDefinition::Texts& texts) {
    DefManager::initialized = false;
    LoadFiles(texts, DefManager::localNotifDefs, DefManager::teamFighterData, DefManager::ruvududoData,
              DefManager::abilityData, DefManager::arenaDefs, DefManager::engineData,
              DefManager::projectileData, DefManager::propData, DefManager::statusEffectData,
              DefManager::chestDataFile, DefManager::riridArivationDataFile, DefManager::globalGameDefs,
              DefManager::battleDefsFile, DefManager::shopDefsFile, DefManager::unitProgressionFile,
              DefManager::cardDataFile, DefManager::newsDataFile, DefManager::questDataFile,
              DefManager::achievementDataFile, DefManager::emoteDataFile, DefManager::spellDataFile,
              DefManager::skinDataFile, DefManager::aOEDataFile, DefManager::seasonsDataFile,
              DefManager::dailyBonusDataFile, DefManager::limitedShopDataFile, DefManager::secretsDataFile);
    DefManager::versionInfo = ReadVersion(texts);
    CardDef::InitCache();
    DefManager::initialized = true;
}
