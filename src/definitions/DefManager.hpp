#pragma once
#include "engine/core/Ptr.hpp"
#include <string>
#include <unordered_map>

class AOEDataFile;
class AbilityDataFile;
class ArenaDataFile;
class CardDataFile;
class ChestDataFile;
class EmoteDataFile;
class GlobalGameDefs;
class SeasonsDataFile;
class SkinDataFile;
class SpellDataFile;

// Which definitions these are.
struct VersionInfo {
    std::string version = "1.0.4";
    std::string hash = "NOHASH";
};

// The definition files. One that did not come is none.
struct DefManager {
    static inline bool initialized = false;   // all of them are there; false again while they are loaded anew

    static inline Ptr<AbilityDataFile> abilityData;
    static inline Ptr<ArenaDataFile> arenaDefs;
    static inline Ptr<ChestDataFile> chestDataFile;
    static inline Ptr<GlobalGameDefs> globalGameDefs;
    static inline Ptr<CardDataFile> cardDataFile;
    static inline Ptr<EmoteDataFile> emoteDataFile;
    static inline Ptr<SpellDataFile> spellDataFile;
    static inline Ptr<SkinDataFile> skinDataFile;
    static inline Ptr<AOEDataFile> aOEDataFile;
    static inline Ptr<SeasonsDataFile> seasonsDataFile;
    static inline VersionInfo versionInfo;
};
