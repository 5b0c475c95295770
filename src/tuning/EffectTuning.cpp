/*
 * Registers the settings of particle effects, floating texts and damage numbers as records, with
 * no behaviour of their own.
 */
#include "tuning/EffectTuning.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Template.hpp"

// Each override has its switch and its value as separate members, so a rate of 0 that is meant can
// be told from a rate left to the template. Code that sets a value must set the switch too, as
// GameDef::GetRarityChestSparkles does.
KV_RECORD(ParticleEffectArgs, void, prefab, spawnOffset, rotation, lifeTime, sizeOffset, scale,
          useAltSortLayer, sortingOrderOffset, altSortingLayer, useOverrideColor, overrideColor,
          useOverrideGradient, overrideGradient, useOverrideRateOverDist, overrideRateOverDist,
          useOverrideRateOverTime, overrideRateOverTime)
KV_RECORD(TextEffectConfig, void, positionOffset, outlineColor, color, fadeInTime, fadeOutTime,
          randomZRotation, lifeTime, depth, scaleCurve, minScale, maxScale, upAmount, moveTime,
          moveStartDelay, moveCurve, shakeStart, onShowHighlight, sideIcon, sideIconColor1, sideIconColor2)
KV_RECORD(DamageNumberConfig, void, positionOffset, minDmgNumber, maxDmgNumber, color1Min, color1Max,
          color2Min, color2Max, fadeInTime, randomZRotation, lifeTimeMin, lifeTimeMax, fadeOutOnMove,
          fadeOutCurve, scaleCurve, scaleInTime, minScale, maxScale, upAmountMin, upAmountMax,
          moveStartDelayMin, moveStartDelayMax, moveCurve, iconName, iconRight, iconScale, iconOffset,
          shakeStart)
