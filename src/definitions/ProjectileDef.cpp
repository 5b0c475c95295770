/*
 * Lists the fields that make up a projectile's record, with those of KivDefinition as their base,
 * and the list of projectiles in its file; ErrorCheck looks at nothing but the id.
 */
#include "definitions/ProjectileDef.hpp"
#include "definitions/MatchIds.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(ProjectileDef, KivDefinition, arcing, launchAngle, arcingGravityMultiplier, speed, accel,
          onDeathScript, radius, alignToVelocity, teamBasedFlip, prefabEffect, onSpawnPrefabEffect,
          onDeathPrefabEffect, onDeathPrefabEffect2, floorPrefabEffect, floorEffectShowHeight,
          spawnFloorEffectAtDestination, onSpawnSFX, onDeathSFX, onDeathShake)
KV_RECORD(ProjectileDataFile, void, projectiles)

std::vector<std::string> ProjectileDef::ErrorCheck() const { return CheckMatchId(id); }
