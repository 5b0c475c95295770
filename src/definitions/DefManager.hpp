#pragma once
#include "engine/core/Ptr.hpp"
#include <string>
#include <unordered_map>

class AOEDataFile;
class AbilityDataFile;
class AchievementDataFile;
class ArenaDataFile;
class BattleDefsFile;
class CardDataFile;
class ChestDataFile;
class DailyBonusInitiativeDataFile;
class EmoteDataFile;
class EngineDataFile;
class GlobalGameDefs;
class KivLocalNotifDataFile;
class LimitedShopDataFile;
class NewsDataFile;
class ProcessedRiridArivationDataFile;
class ProjectileDataFile;
class PropDataFile;
class QuestDataFile;
class RuvududoDataFile;
class SeasonsDataFile;
class SecretsDataFile;
class ShopDefsFile;
class SkinDataFile;
class SpellDataFile;
class StatusEffectDataFile;
class TeamFighterDataFile;
class UnitProgressionsFile;

// Which definitions these are.
struct VersionInfo {
    std::string version = "1.0.4";
    std::string hash = "NOHASH";

    // From the texts of the definition files, by their names; the usual stamp when they hold none.
    static VersionInfo Load(const std::unordered_map<std::string, std::string>& jsonFiles);
};

// The definition files. One that did not come is none.
struct DefManager {
    static inline bool initialized = false;   // false as well while they are loaded anew

    static inline Ptr<KivLocalNotifDataFile> localNotifDefs;
    static inline Ptr<TeamFighterDataFile> teamFighterData;
    static inline Ptr<RuvududoDataFile> ruvududoData;
    static inline Ptr<AbilityDataFile> abilityData;
    static inline Ptr<ArenaDataFile> arenaDefs;
    static inline Ptr<EngineDataFile> engineData;
    static inline Ptr<ProjectileDataFile> projectileData;
    static inline Ptr<PropDataFile> propData;
    static inline Ptr<StatusEffectDataFile> statusEffectData;
    static inline Ptr<ChestDataFile> chestDataFile;
    static inline Ptr<ProcessedRiridArivationDataFile> riridArivationDataFile;
    static inline Ptr<GlobalGameDefs> globalGameDefs;
    static inline Ptr<BattleDefsFile> battleDefsFile;
    static inline Ptr<ShopDefsFile> shopDefsFile;
    static inline Ptr<UnitProgressionsFile> unitProgressionFile;
    static inline Ptr<CardDataFile> cardDataFile;
    static inline Ptr<NewsDataFile> newsDataFile;
    static inline Ptr<QuestDataFile> questDataFile;
    static inline Ptr<AchievementDataFile> achievementDataFile;
    static inline Ptr<EmoteDataFile> emoteDataFile;
    static inline Ptr<SpellDataFile> spellDataFile;
    static inline Ptr<SkinDataFile> skinDataFile;
    static inline Ptr<AOEDataFile> aOEDataFile;
    static inline Ptr<SeasonsDataFile> seasonsDataFile;
    static inline Ptr<DailyBonusInitiativeDataFile> dailyBonusDataFile;
    static inline Ptr<LimitedShopDataFile> limitedShopDataFile;
    static inline Ptr<SecretsDataFile> secretsDataFile;
    static inline VersionInfo versionInfo;
};
