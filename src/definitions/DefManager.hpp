#pragma once
#include "engine/core/Ptr.hpp"
#include <string>
#include <unordered_map>

// Which definitions these are.
struct VersionInfo {
    std::string version = "1.0.4";
    std::string hash = "NOHASH";

    // From the texts of the definition files, by their names; the usual stamp when they hold none.
    static VersionInfo Load(const std::unordered_map<std::string, std::string>& jsonFiles);
};

// The definition files. One that did not come is none.
struct DefManager {
    static inline bool initialized = false;   // as soon as there are some; new ones take their place at once

    static inline Ptr<class KivLocalNotifDataFile> localNotifDefs;
    static inline Ptr<class TeamFighterDataFile> teamFighterData;
    static inline Ptr<class RuvududoDataFile> ruvududoData;
    static inline Ptr<class AbilityDataFile> abilityData;
    static inline Ptr<class ArenaDataFile> arenaDefs;
    static inline Ptr<class EngineDataFile> engineData;
    static inline Ptr<class ProjectileDataFile> projectileData;
    static inline Ptr<class PropDataFile> propData;
    static inline Ptr<class StatusEffectDataFile> statusEffectData;
    static inline Ptr<class ChestDataFile> chestDataFile;
    static inline Ptr<class ProcessedRiridArivationDataFile> riridArivationDataFile;
    static inline Ptr<class GlobalGameDefs> globalGameDefs;
    static inline Ptr<class BattleDefsFile> battleDefsFile;
    static inline Ptr<class ShopDefsFile> shopDefsFile;
    static inline Ptr<class UnitProgressionsFile> unitProgressionFile;
    static inline Ptr<class CardDataFile> cardDataFile;
    static inline Ptr<class NewsDataFile> newsDataFile;
    static inline Ptr<class QuestDataFile> questDataFile;
    static inline Ptr<class AchievementDataFile> achievementDataFile;
    static inline Ptr<class EmoteDataFile> emoteDataFile;
    static inline Ptr<class SpellDataFile> spellDataFile;
    static inline Ptr<class SkinDataFile> skinDataFile;
    static inline Ptr<class AOEDataFile> aOEDataFile;
    static inline Ptr<class SeasonsDataFile> seasonsDataFile;
    static inline Ptr<class DailyBonusInitiativeDataFile> dailyBonusDataFile;
    static inline Ptr<class LimitedShopDataFile> limitedShopDataFile;
    static inline Ptr<class SecretsDataFile> secretsDataFile;
    static inline VersionInfo versionInfo;
};
