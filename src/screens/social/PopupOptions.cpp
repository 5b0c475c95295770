/*
 * Lets the player switch sound and music, open further settings and pages, and link or unlink
 * accounts. OnCreated wires the buttons except the gameplay one, and RefreshButtons redraws the
 * window from the stored settings and account state, so a handler changes that state first and
 * calls it afterwards. Linking a platform account is asynchronous: ToggleGooglePlay raises a flag
 * and an overlay, and EndLinking takes both down. Settings are saved when focus is lost and when
 * the window starts to close, which also puts back what the tutorial had on screen.
 */
#include "screens/social/PopupOptions.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "app/BuildSettings.hpp"
#include "content/KivLoc.hpp"
#include "core/KivLogger.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/DefManager.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenOverlay.hpp"
#include "platform/KivPlatform.hpp"
#include "platform/WebPages.hpp"
#include "screens/social/FriendMessages.hpp"
#include "screens/social/PopupAbout.hpp"
#include "screens/social/PopupChangeLanguage.hpp"
#include "screens/social/PopupDevNews.hpp"
#include "screens/social/PopupGameplaySettings.hpp"
#include "screens/social/PopupHelp.hpp"
#include "screens/social/PopupNotificationSettings.hpp"
#include "screens/social/SocialAccount.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/Colors.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

KV_RECORD(PopupOptionsContent, void, showTutorialPointerOnClose, tookClickShield)
KV_RECORD(PopupOptions, PopupWindow, SoundButton_KivButton, MusicButton_KivButton, LanguageButton_KivButton,
          GameplayButton_KivButton, NotificationsButton_KivButton, NewsButton_KivButton, HelpButton_KivButton,
          AboutButton_KivButton, PrivacyButton_KivButton, TermsButton_KivButton, FacebookButton_KivButton,
          GooglePlayButton_KivButton, LanguageLabel_KivLabel, GameplayButtonLabel_KivLabel,
          GameplayButtonIcon_Sprite, IdLabel_Label, VersionLabel_Label, LinkOverlay_Transform)

constexpr size_t HASH_LETTERS = 6;
constexpr int ACCOUNTS_WIDTH = 940;   // of the row, which a single account takes for itself
constexpr int SPINNER_DEPTH = 110;

PopupOptionsContent PopupOptionsContent::PauseTutorial() {
    // Outside the first-time flow both flags come back false, so a later ResumeTutorial does
    // nothing.
    if (!TutorialManager::InNewFTUE()) return {};
    ScreenOverlay& overlay = *ScreenOverlay::instance;
    // Both states are read before the two calls below change them, since they are what
    // ResumeTutorial restores.
    const PopupOptionsContent taken{overlay.IsTutorialContainerShown(), overlay.IsClickShieldUp()};
    overlay.EnableTutorialClickShield(false);
    overlay.ShowTutorialContainer(false);
    return taken;
}

void PopupOptionsContent::ResumeTutorial() const {
    // Puts back only what was up: with the shield up and the container hidden, just the shield
    // returns.
    if (tookClickShield) ScreenOverlay::instance->EnableTutorialClickShield(true);
    if (showTutorialPointerOnClose) ScreenOverlay::instance->ShowTutorialContainer(true);
}

void PopupOptions::ShowGameplaySettings() { KivUI::Show<PopupGameplaySettings>(); }
void PopupOptions::ShowNews() { KivUI::Show<PopupDevNews>(); }
void PopupOptions::HelpAndSupport() { KivUI::Show<PopupHelp>(); }
void PopupOptions::ShowAboutUs() { KivUI::Show<PopupAbout>(); }
void PopupOptions::ShowPrivacyPolicy() { Services::OpenLink(WebPages::PrivacyPolicy()); }
void PopupOptions::TermsOfService() { Services::OpenLink(WebPages::TermsOfService()); }

void PopupOptions::SetIdLabel(Label& label) {
    label.SetText(TextWith("ui_id", "{VALUE}", PlayerManager::PlayerCode()));
}

void PopupOptions::SetVersionLabel(Label& label) {
    // A shorter hash comes out of substr whole, and the size test then leaves it off. "1a2b3c4d"
    // adds " #1A2B3C" to the version, while "1a2b" or an empty hash adds nothing.
    const std::string hash = UpperCase(DefManager::versionInfo.hash.substr(0, HASH_LETTERS));
    label.SetText(BuildSettings::VersionString() + (hash.size() == HASH_LETTERS ? " #" + hash : ""));
}

void PopupOptions::SetGameplayButtonState(bool on, KivButton& button, KivLabel& label,
                                          eLabelStrokeType stroke) {
    // The callback depends on the state, so it is set on each call and not once in OnCreated.
    // Whoever shows such a button has to call this before it can be used.
    button.clickCallback = on ? &ShowGameplaySettings : nullptr;
    button.EnableButton(on);
    button.GetComponent<Sprite>()->SetColor(on ? Colors::NORMAL_COLOR : Colors::DISABLED_COLOR);
    // The stroke that is passed in counts only while the button is on, which lets each edition
    // bring its own colour; the disabled look is the same for both.
    label.SetColorAndStroke(on ? eLabelColorType::White : eLabelColorType::DisabledTextGrey,
                            on ? stroke : eLabelStrokeType::Black);
}

static void ShowSwitch(const KivButton& button, bool on) {
    button.GetComponent<Sprite>()->SetSprite(on ? "Button_Green" : "Button_Disabled");
    SetActiveTo(button.transform->Find("Off"), !on);
}

static void ShowAccount(const KivButton& button, bool isConnected) {
    // The results of Find are used at once, so the button's object must keep children with exactly
    // these paths.
    const auto state = button.transform->Find("Left/State")->GetComponent<KivLabel>();
    state->SetToken(isConnected ? "ui_connected" : "ui_disconnected");
    state->SetStroke(isConnected ? eLabelStrokeType::Green : eLabelStrokeType::Red);
    SetActiveTo(button.transform->Find("Right/On"), isConnected);
    SetActiveTo(button.transform->Find("Right/Off"), !isConnected);
}

static void TakeWholeRow(const KivButton& button) {
    const auto face = button.GetComponent<Sprite>();
    // Has to be worked out before SetSize, after which the difference would be 0. For a face 460
    // wide it is (940 - 460) / 2 = 240: the left part moves 240 to the left and the right part 240
    // to the right, so both keep their distance from the edges.
    const float more = float(ACCOUNTS_WIDTH - face->Width()) / 2;
    face->SetSize(ACCOUNTS_WIDTH, face->Height());
    SetLocalX(button.transform, 0);
    ModLocalX(button.transform->Find("Left"), -more);
    ModLocalX(button.transform->Find("Right"), more);
}

void PopupOptions::OnCreated() {
    instance = this;
    SoundButton_KivButton->clickCallback = [this] {
        Toggle(App::localSettings->soundEnabled);
        KivLogger::Log("Sound enabled: {0}", App::localSettings->soundEnabled);
    };
    MusicButton_KivButton->clickCallback = [this] { Toggle(App::localSettings->musicEnabled); };
    LanguageButton_KivButton->clickCallback = [] {
        KivUI::Show<PopupChangeLanguage>(PopupChangeLanguageContent());
    };
    NotificationsButton_KivButton->clickCallback = [] { KivUI::Show<PopupNotificationSettings>(); };
    NewsButton_KivButton->clickCallback = &ShowNews;
    HelpButton_KivButton->clickCallback = &HelpAndSupport;
    AboutButton_KivButton->clickCallback = &ShowAboutUs;
    PrivacyButton_KivButton->clickCallback = &ShowPrivacyPolicy;
    TermsButton_KivButton->clickCallback = &TermsOfService;
    FacebookButton_KivButton->clickCallback = [this] { ToggleFacebook(); };
    GooglePlayButton_KivButton->clickCallback = [this] { ToggleGooglePlay(); };
    // The platform does not change while the game runs, so the row is laid out once here and not
    // at each showing.
    SetActiveTo(GooglePlayButton_KivButton, KivPlatform::IsGoogle());
    if (!KivPlatform::IsGoogle()) TakeWholeRow(*FacebookButton_KivButton);
    // Must exist before ShowOverlay, which uses the spinner without a test.
    spinner = CmpSpinner::Spawn(LinkOverlay_Transform);
    spinner->SetDepth(SPINNER_DEPTH);
    ShowOverlay(false);
}

// May leave _content null when the window is opened without such content, which TransOutCR allows
// for.
void PopupOptions::SetContent(const UIContent& content) { _content = content.As<PopupOptionsContent>(); }

void PopupOptions::Init() {
    PopupWindow::Init();
    RefreshButtons();
}

void PopupOptions::LocalizationChanged(eKivLocLanguage newLanguage) {
    PopupWindow::LocalizationChanged(newLanguage);
    // The language name, id and version are written as plain text, so they are set again here.
    RefreshButtons();
}

void PopupOptions::RefreshButtons() {
    if (!PlayerManager::playerData) return;   // the game loads itself again
    ShowSwitch(*SoundButton_KivButton, App::localSettings->soundEnabled);
    ShowSwitch(*MusicButton_KivButton, App::localSettings->musicEnabled);
    LanguageLabel_KivLabel->SetText(GetLocalizedGlobalLanguageName(KivLoc::currentLanguage));
    ShowAccount(*FacebookButton_KivButton, PlayerManager::FacebookLinked());
    ShowAccount(*GooglePlayButton_KivButton, PlayerManager::IsConnectedWithPlatformAccount());
    SetIdLabel(*IdLabel_Label);
    SetVersionLabel(*VersionLabel_Label);
    const bool hasGameplay = !TutorialManager::InNewFTUE();
    SetGameplayButtonState(hasGameplay, *GameplayButton_KivButton, *GameplayButtonLabel_KivLabel,
                           eLabelStrokeType::DarkBlue);
    GameplayButtonIcon_Sprite->SetColor(hasGameplay ? Colors::NORMAL_COLOR : Colors::DISABLED_COLOR);
}

void PopupOptions::Toggle(bool& setting) {
    // The reference points into App::localSettings, so flipping it is enough for ApplySettings and
    // RefreshButtons to see the new value. Nothing is saved here; that waits for the loss of focus
    // or the closing.
    setting = !setting;
    App::localSettings->ApplySettings();
    RefreshButtons();
}

void PopupOptions::ToggleFacebook() {
    // exchange returns the old value, so a second tap while the first is still running ends here.
    if (std::exchange(linkingFacebookAccount, true)) return;
    ToggleSocialAccount([self = Ref(this)] {
        // The answer may come after the window is gone. If it is only hidden, the flag must still
        // be cleared, or the button would ignore taps at the next showing.
        if (!self) return;
        self->linkingFacebookAccount = false;
        self->RefreshButtons();
    });
}

static void SaveLinked(bool linked) {
    KivPlatform& platform = KivPlatform::Instance();
    if (!platform.saveData) return;
    platform.saveData->linked = linked;
    platform.SaveDataFileToDisk();
}

void PopupOptions::ToggleGooglePlay() {
    // The platform is tested first, so that elsewhere the flag is not raised with nothing to lower
    // it again.
    if (!KivPlatform::IsGoogle() || std::exchange(_linkingAccount, true)) return;
    ShowOverlay(true);
    if (!PlayerManager::IsConnectedWithPlatformAccount())
        return KivPlatform::Instance().LinkSocialAccount(
            [self = Ref(this)](bool success, bool platformIdInUse) {
                if (self) self->OnLinked(success, platformIdInUse);
            });
    KivPlatform::Instance().UnlinkSocialAccount([self = Ref(this)](bool) {
        // Stands before the test of self, so the file on disk is brought up to date even when the
        // window no longer exists.
        SaveLinked(false);
        if (self) self->EndLinking(false);
    });
}

void PopupOptions::OnLinked(bool success, bool platformIdInUse) {
    ShowOverlay(false);
    if (success) SaveLinked(true);
    // Success and plain failure end the linking at once. Only an id that is already in use goes on
    // to the dialogue, and _linkingAccount stays true until that is closed, so the button takes no
    // new tap meanwhile.
    if (success || !platformIdInUse) return EndLinking(success);
    WhenFreeOn(this, [this] {
        const auto message = KivUI::Show<PopupDialogue>(ErrorMessage("ui_link_platform_account_id_in_use"));
        message->closeCallback = [this] { EndLinking(false); };   // however it is closed
    });
}

void PopupOptions::EndLinking(bool isConnected) {
    // This overload stores the state that RefreshButtons reads below through the one without an
    // argument, so it has to come first.
    PlayerManager::IsConnectedWithPlatformAccount(isConnected);
    // Reached after an unlinking as well as after a link that failed.
    if (!isConnected) KivPlatform::Instance().ForceLogout();
    _linkingAccount = false;
    RefreshButtons();
    ShowOverlay(false);
}

void PopupOptions::ShowOverlay(bool show) {
    SetActiveTo(LinkOverlay_Transform, show);
    spinner->SetActiveTo(show);
}

static void SaveSettings() {
    App::SaveSettingsLocally();
    App::SaveSettingsToServer();
}

void PopupOptions::OnFocused(bool focused) {
    // A phone may end an app in the background without any further call, so waiting for TransOutCR
    // could lose the changes.
    if (!focused) SaveSettings();
}

Routine PopupOptions::TransOutCR() {
    // This method is no coroutine itself: the saving and the tutorial's return happen as soon as
    // it is called, and only the base's animation runs over later frames.
    SaveSettings();
    if (_content) _content->ResumeTutorial();
    return PopupWindow::TransOutCR();
}
