#pragma once
#include "content/Language.hpp"
#include <string>
#include <vector>

struct TipData {
    int currentPlayerTier = 0;

    std::vector<std::string> currentTips;   // still to be shown; not saved
};

// The player's settings: saved on the device, and a copy in the account.
struct MorvanePlayerSettings {
    static constexpr float SILENT = 0.01f;   // a volume up to this counts as off

    bool musicEnabled = true;
    bool soundEnabled = true;
    bool setDefaultExtraFX = false;   // the default of the extra effects was chosen on this device
    bool enableTapFx = true;
    bool enableShowPing = false;
    int resolutionIndex = 0;
    int controllerIndex = 0;
    bool notificationsDisabled = false;
    eKivLocLanguage language = eKivLocLanguage::English;
    bool initialLanguageSelected = false;
    TipData tipData;
    bool sawGDPRPopup = false;
    float musicVolume = 1;
    float soundVolume = 1;

    void ApplySettings();   // volumes and language
    void ChangeLanguage(eKivLocLanguage newLanguage);
};
