/*
 * Lists the fields of the saved settings and passes volumes and language on to audio and
 * localization.
 */
#include "account/records/MorvanePlayerSettings.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(TipData, void, currentPlayerTier, (currentTips, NotSaved))
KV_RECORD(MorvanePlayerSettings, void, musicEnabled, soundEnabled, setDefaultExtraFX, enableTapFx,
          enableShowPing, resolutionIndex, controllerIndex, notificationsDisabled, language,
          initialLanguageSelected, tipData, sawGDPRPopup, musicVolume, soundVolume)

// What was turned all the way down, and is switched on again, is heard.
static float Loudness(bool enabled, float volume) {
    // Enabled at 0.3 gives 0.3, enabled at 0.005 gives full volume, and disabled gives 0 whatever
    // the volume.
    return !enabled ? 0 : volume > MorvanePlayerSettings::SILENT ? volume : 1;
}

// The stored volumes stay as they are; only what is heard is derived.
void MorvanePlayerSettings::ApplySettings() {
    KivAudio::SetSFXVolume(Loudness(soundEnabled, soundVolume));
    KivAudio::SetMusicVolume(Loudness(musicEnabled, musicVolume));
    ChangeLanguage(language);
}

void MorvanePlayerSettings::ChangeLanguage(eKivLocLanguage newLanguage) {
    language = newLanguage;
    KivLoc::ChangeLanguage(newLanguage);
}
