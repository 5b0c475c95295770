#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/UnitEnums.hpp"

enum class eSoundFXType;
enum class eSpawnType;

class ProjectileDef : public KivDefinition {
public:
    bool arcing = false;
    float launchAngle = 0;
    float arcingGravityMultiplier = 1;
    float speed = 0;
    float accel = 0;
    std::string onDeathScript;   // nobody runs it: the ability knows what its projectile does
    float radius = 0.25f;
    bool alignToVelocity = false;
    bool teamBasedFlip = false;
    eSpawnType prefabEffect{};   // the projectile itself
    eSpawnType onSpawnPrefabEffect{};
    eSpawnType onDeathPrefabEffect{};
    eSpawnType onDeathPrefabEffect2{};
    eSpawnType floorPrefabEffect{};    // its shadow or target
    float floorEffectShowHeight = 0;   // up to this height of the projectile
    bool spawnFloorEffectAtDestination = false;
    eSoundFXType onSpawnSFX{};
    eSoundFXType onDeathSFX{};
    eScreenShake onDeathShake = eScreenShake::None;

    std::vector<std::string> ErrorCheck() const override;
};

class ProjectileDataFile : public KivJSONDefinitionFile<ProjectileDataFile> {
public:
    std::vector<Ptr<ProjectileDef>> projectiles;
};
