/*
 * Names the fields of TipData and MorvanePlayerSettings for the engine's record macro, with
 * currentTips marked as not saved.
 */
#include "account/MorvanePlayerSettings.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(TipData, void, currentPlayerTier, (currentTips, NotSaved))
KV_RECORD(MorvanePlayerSettings, void, musicEnabled, soundEnabled, setDefaultExtraFX, enableTapFx,
          enableShowPing, resolutionIndex, controllerIndex, notificationsDisabled, language,
          initialLanguageSelected, tipData, sawGDPRPopup, musicVolume, soundVolume)
