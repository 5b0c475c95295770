/*
 * Registers the plain structs of battle tuning, member by member, so that they can be handled as
 * records; there is no behaviour here.
 */
#include "tuning/BattleTuning.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"

// The second argument is the base, and void marks a struct without one. Members are listed by
// name, so renaming or adding one in the header means changing its list too. UnitPrefab points to
// a Template, which the header only declares.
KV_RECORD(TeamColorDef, void, engineParticleColor, ruvududoSpotlightColor, ruvududoSpotlightColorFront,
          ruvududoUltSpotlightColorFront, ruvududoUltSpotlightColorBack, unitDeathSparklesColor,
          ruvududoSpawnColor)
KV_RECORD(BarColors, void, bg, behindFill, fill, disabledColor, fontStrokeColor, shieldColor,
          wiggleStartColor, wiggleColorOverLife, wiggleMaxEmission, glowingStartColor, glowingColorOverLife,
          glowingMaxEmission)
KV_RECORD(LastKOData, void, slowMoTimeScale, zoomInFactor, zoomInTime, zoomInPauseTime, zoomOutTime,
          losingTeamDeathDelay)
KV_RECORD(EngineDeathData, void, explosionCenterOffset, colorOffsetStart, colorOffsetEnd, explosionTime,
          explosionRandomness)
KV_RECORD(KOStarArgs, void, spawnOffset, gradient, offsetMin, offsetMax, rotationMin, rotationMax, pathCurve,
          pathTime, startDelay, popAmount, popTime)
KV_RECORD(InGameScoreRecapSettings, void, showTime, hideTime, waitBetweenShowing, waitBetweenHiding,
          showingWaitTime, ourColor, ourOutlineColor, theirColor, theirOutlineColor, dashColor,
          dashOutlineColor)
KV_RECORD(UnitPrefab, void, unitType, unitPrefab)
KV_RECORD(GlobalAttributeProperties, void, attribute, iconName, nameLocToken)
