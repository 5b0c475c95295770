/*
 * Offers language, screen mode and two volumes in a list, next to the buttons that it shares with
 * PopupOptions. The rows are spawned at the first Init, and SetSettingsContent fills them from
 * App::localSettings then and again whenever the language changes. Each row's callback writes its
 * setting, applies it and saves it locally at once, while the server gets the settings only when
 * the window closes. The static helpers of PopupOptions write the id, the version and the gameplay
 * button.
 */
#include "screens/social/PopupOptionsPC.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "engine/Engine.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "hub/App.hpp"
#include "hub/ScreenMain.hpp"
#include "screens/social/PopupOptions.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/widgets/CmpDropDown.hpp"
#include "ui/widgets/CmpSlider.hpp"

KV_RECORD(PopupOptionsPC, PopupWindow, List_Grid, Buttons_Grid, GameplayButton_KivButton,
          HelpButton_KivButton, AboutButton_KivButton, TermsButton_KivButton, PrivacyButton_KivButton,
          NewsButton_KivButton, ExitButton_KivButton, GameplayLabel_KivLabel, IdLabel_Label,
          VersionLabel_Label)
KV_RECORD(UIInputItemRefs, BaseRefs, Widget, InputName, KBValue, PadValue, MouseValue, KBButton, PadButton,
          MouseButton)

constexpr int SLIDER_DEPTH = 60;
constexpr int FIRST_RESOLUTION = -1;   // is kept as this: a 0 says that the player has never chosen one

void PopupOptionsPC::ApplyResolution() {
    // There may be no main window, and then nothing is applied. The setting is a position in
    // ScreenModes() and not a mode, so it means something only against that list.
    if (Window* window = Engine::MainWindow())
        window->SetScreenMode(GetValueClampedAt(window->ScreenModes(), App::localSettings->resolutionIndex));
}

static void LanguageChange(int index) {
    // The row's index is the enum's value, because Languages() adds the options in the enum's
    // order. Sorting or skipping any there would break this cast.
    const auto language = eKivLocLanguage(index);
    if (language == KivLoc::currentLanguage) return;
    App::localSettings->ChangeLanguage(language);
    KivUI::LocalizationChanged(language);
    App::SaveSettingsLocally();
}

static void ResolutionChange(int index) {
    // Picking the first row stores -1 and picking the third stores 2. Code that reads the setting
    // has to bring -1 back to 0 before using it as an index.
    App::localSettings->resolutionIndex = index == 0 ? FIRST_RESOLUTION : index;
    PopupOptionsPC::ApplyResolution();
    App::SaveSettingsLocally();
}

static auto VolumeChange(float MorvanePlayerSettings::*volume, bool MorvanePlayerSettings::*enabled) {
    // The two member pointers are copied into the callback, which lets one function serve both
    // sound and music. The settings are looked up at each call, so no reference to them is kept.
    return [=](float value) {
        MorvanePlayerSettings& settings = *App::localSettings;
        settings.*volume = value;
        // Dragging to silence also clears the flag that the switches in PopupOptions flip, and any
        // louder value sets it again.
        settings.*enabled = value > MorvanePlayerSettings::SILENT;
        settings.ApplySettings();
        App::SaveSettingsLocally();
    };
}

static Color GridColor(int index) {
    return GetValueClampedAt(KivUI::Styles().optionsDropdowns.gridColors, index);
}

static Ptr<CmpDropDown::Content> Choice(const char* titleToken, int colorIndex, void (*onChange)(int)) {
    const KivUIDropDownStyle& style = KivUI::Styles().optionsDropdowns;
    // The title is fetched in the language of this moment, so the content has to be built anew
    // after a change of language.
    return Ptr<CmpDropDown::Content>::Make(CmpDropDown::Content{.title = KivLoc::GetText(titleToken),
                                                                .popupBGColors = style.dropDownColors,
                                                                .popupHighlightColor = style.highlightColor,
                                                                .onSelectionChange = onChange,
                                                                .bgColor = GridColor(colorIndex)});
}

static Ptr<CmpDropDown::Content> Languages() {
    const auto choice = Choice("ui_pc_option_language", 0, &LanguageChange);
    for (int i = 0; i < int(eKivLocLanguage::Count); ++i) {
        choice->options.push_back(GetLocalizedGlobalLanguageName(eKivLocLanguage(i)));
        // Runs parallel to options: each pass adds one entry to both, and they must stay equally
        // long.
        choice->optionsDynamic.push_back(KivLoc::LanguageShouldUseDynamicFont(eKivLocLanguage(i)));
    }
    choice->currentSelectionIndex = int(KivLoc::currentLanguage);
    return choice;
}

// Who has never chosen sees the one that is in use.
static Ptr<CmpDropDown::Content> Resolutions() {
    const auto choice = Choice("ui_pc_option_display", 1, &ResolutionChange);
    const Window* window = Engine::MainWindow();
    // Without a window the row still appears, with its title and no options.
    if (!window) return choice;
    choice->currentSelectionIndex = std::max(App::localSettings->resolutionIndex, 0);
    for (const ScreenMode& mode : window->ScreenModes()) {
        // options.size() is the index that this mode is about to get. With a stored 0 and the
        // third mode in use, two options are already in the list, so the selection becomes 2.
        // After that it is no longer 0 and the test stops matching; a stored choice above 0 is
        // never replaced.
        if (choice->currentSelectionIndex == 0 && mode == window->CurrentScreenMode())
            choice->currentSelectionIndex = int(choice->options.size());
        choice->options.push_back(Formatted("{0} x {1} @ {2}Hz", mode.width, mode.height, mode.refreshRate));
    }
    return choice;
}

void PopupOptionsPC::OnCreated() {
    HelpButton_KivButton->clickCallback = &PopupOptions::HelpAndSupport;
    AboutButton_KivButton->clickCallback = &PopupOptions::ShowAboutUs;
    TermsButton_KivButton->clickCallback = &PopupOptions::TermsOfService;
    PrivacyButton_KivButton->clickCallback = &PopupOptions::ShowPrivacyPolicy;
    NewsButton_KivButton->clickCallback = &PopupOptions::ShowNews;
    // The gameplay button is missing from this list because Init gives it its callback through
    // SetGameplayButtonState.
    ExitButton_KivButton->clickCallback = [] { ScreenMain::ShowExitPopup(); };
}

void PopupOptionsPC::SetContent(const UIContent& content) { _content = content.As<PopupOptionsContent>(); }

void PopupOptionsPC::Init() {
    PopupWindow::Init();
    // Init runs at every showing, but the rows outlive the first one; without this test each
    // opening would add four more.
    if (!language) {
        language = CmpDropDown::Spawn(List_Grid->transform);
        display = CmpDropDown::Spawn(List_Grid->transform);
        SfxSlider = CmpSlider::Spawn(List_Grid->transform);
        musicSlider = CmpSlider::Spawn(List_Grid->transform);
        List_Grid->Reposition();
        Buttons_Grid->Reposition();
    }
    PopupOptions::SetVersionLabel(*VersionLabel_Label);
    PopupOptions::SetGameplayButtonState(!TutorialManager::InNewFTUE(), *GameplayButton_KivButton,
                                         *GameplayLabel_KivLabel, eLabelStrokeType::DarkPurple);
    SetSettingsContent();
}

void PopupOptionsPC::SetSettingsContent() {
    // A change of language can reach the window before its first Init, when there are no rows to
    // fill.
    if (!language) return;
    using Settings = MorvanePlayerSettings;
    const Settings& settings = *App::localSettings;
    language->SetContent(Languages());
    display->SetContent(Resolutions());
    SfxSlider->SetContent(KivLoc::GetText("ui_pc_option_sound"), settings.soundVolume,
                          VolumeChange(&Settings::soundVolume, &Settings::soundEnabled), GridColor(0),
                          SLIDER_DEPTH);
    musicSlider->SetContent(KivLoc::GetText("ui_pc_option_music"), settings.musicVolume,
                            VolumeChange(&Settings::musicVolume, &Settings::musicEnabled), GridColor(1),
                            SLIDER_DEPTH);
    PopupOptions::SetIdLabel(*IdLabel_Label);
}

void PopupOptionsPC::LocalizationChanged(eKivLocLanguage newLanguage) {
    PopupWindow::LocalizationChanged(newLanguage);
    SetSettingsContent();
}

void PopupOptionsPC::OpenSound() { KivAudio::PlaySound(eSoundFXType::UI_SwipeVertical); }
void PopupOptionsPC::CloseSound() { KivAudio::PlaySound(eSoundFXType::UI_ButtonClose); }

Routine PopupOptionsPC::TransOutCR() {
    // Each change was already saved locally when it was made, so only the server is left.
    App::SaveSettingsToServer();
    if (_content) _content->ResumeTutorial();
    return PopupWindow::TransOutCR();
}
