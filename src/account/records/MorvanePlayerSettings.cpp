#include "account/records/MorvanePlayerSettings.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(TipData, void, currentPlayerTier, (currentTips, NotSaved))
KV_RECORD(MorvanePlayerSettings, void, musicEnabled, soundEnabled, setDefaultExtraFX, enableTapFx,
          enableShowPing, resolutionIndex, controllerIndex, notificationsDisabled, language,
          initialLanguageSelected, tipData, sawGDPRPopup, musicVolume, soundVolume)

void MorvanePlayerSettings::ApplySettings() {
    KivAudio::SetSFXVolume(soundEnabled ? 1 : 0);
    KivAudio::SetMusicVolume(musicEnabled ? 1 : 0);
    ChangeLanguage(language);
}

void MorvanePlayerSettings::ChangeLanguage(eKivLocLanguage newLanguage) {
    language = newLanguage;
    KivLoc::ChangeLanguage(newLanguage);
}
