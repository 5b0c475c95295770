/*
 * Shows the loading step, its progress, the player's code and the version, and settles the
 * language at the first start. The spinner is made once in OnCreated; SetContent and Cleanup only
 * switch it on and off. SetLoadingToken, SetLoadingProgress and the bundle state read in Tick all
 * write to the same info label, so the last writer is the one seen.
 */
#include "app/ScreenLoading.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "app/BuildSettings.hpp"
#include "content/GameRes.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Settings.hpp"
#include "engine/ui/Label.hpp"
#include "hub/App.hpp"
#include "platform/KivPlatform.hpp"
#include "screens/social/PopupChangeLanguage.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"

KV_RECORD(ScreenLoading, UIBase, LoadingLabel_KivLabel, InfoLabel_Label, playerIdLabel_Label,
          versionLabel_Label, SpinnerContainer_Transform)

void ScreenLoading::OnCreated() {
    instance = this;
    spinner = CmpSpinner::Spawn(SpinnerContainer_Transform);
    versionLabel_Label->SetText(BuildSettings::VersionString());
}

void ScreenLoading::SetContent(const UIContent&) {
    if (spinner) spinner->SetActiveTo(true);
}

void ScreenLoading::Tick(float dt) {
    UIBase::Tick(dt);
    // Read in every frame, so a code that becomes known during loading appears by itself.
    playerIdLabel_Label->SetText(PlayerManager::PlayerCode());
    const auto& bundles = GameRes::bundleLoadingState;
    // While bundles load, this replaces the step's text in each frame: a progress of 0.256 shows
    // as 26%. Afterwards the last text stays until the next step is set.
    if (bundles.loading && !bundles.loadingText.empty())
        InfoLabel_Label->SetText(bundles.loadingText + " " +
                                 Localized(std::to_string(RoundToInt(bundles.progress * 100)) + "%"));
}

void ScreenLoading::Cleanup() {
    if (spinner) spinner->SetActiveTo(false);
}

void ScreenLoading::SetLoadingToken(std::string token) {
    // The token is kept, not its text, because SetLoadingProgress looks it up again. Set the token
    // first: a share of 0.5 then gives the step's text followed by "(50%)".
    currentLoadingToken = std::move(token);
    InfoLabel_Label->SetText(KivLoc::GetText(currentLoadingToken));
}

void ScreenLoading::SetLoadingProgress(float share) {
    InfoLabel_Label->SetText(KivLoc::GetText(currentLoadingToken) + "(" +
                             Localized(std::to_string(RoundToInt(share * 100)) + "%") + ")");
}

void ScreenLoading::ShowLoadingLabels(bool show) {
    SetActiveTo(LoadingLabel_KivLabel, show);
    SetActiveTo(InfoLabel_Label, show);
}

// When the game does not speak it, the player chooses.
Routine ScreenLoading::DetectLanguageCR() {
    if (const auto language = KivLoc::GetAvailableLanguage(KivPlatform::Instance().GetSystemLanguage())) {
        KivLoc::ChangeLanguage(*language);
    } else {
        // The labels are not shown again in this routine; that is left to the caller.
        ShowLoadingLabels(false);
        const Signal chosen;
        // The popup's callback is the signal awaited below. A tap beside the popup must not close
        // it, or the routine could wait for a choice that never comes.
        KivUI::Queue<PopupChangeLanguage>(Ptr<PopupChangeLanguageContent>::Make(
            PopupChangeLanguageContent{.callback = chosen, .shouldCloseWhenDimClicked = false}));
        co_yield chosen;
    }
    Settings::Set("language", "");   // the player may choose another one from now on
    App::localSettings->initialLanguageSelected = true;
    // Taken from KivLoc after either branch, so a detected and a chosen language are saved in the
    // same way. Both fields must be set before the save.
    App::localSettings->language = KivLoc::currentLanguage;
    App::SaveSettingsLocally();
}
