#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/popups/PopupWindow.hpp"

class CmpSpinner;
class KivLabel;
class Label;
enum class eLabelStrokeType;

// The first-time flow lets only its own taps through. What it has put up for that is down while the options are open.
struct PopupOptionsContent {
    bool showTutorialPointerOnClose = false;
    bool tookClickShield = false;

    static PopupOptionsContent PauseTutorial();
    void ResumeTutorial() const;
};

// Everything that the player can set outside a battle. Sound, music and language are saved when it closes.
class PopupOptions : public PopupWindow {
public:
    static inline Ref<PopupOptions> instance;

    // Shared with the options of the PC.
    static void ShowGameplaySettings();
    static void ShowNews();
    static void HelpAndSupport();
    static void ShowAboutUs();
    static void ShowPrivacyPolicy();
    static void TermsOfService();
    static void SetIdLabel(Label& label);
    static void SetVersionLabel(Label& label);
    static void SetGameplayButtonState(bool on, KivButton& button, KivLabel& label, eLabelStrokeType stroke);

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void LocalizationChanged(eKivLocLanguage newLanguage) override;
    void OnFocused(bool focused) override;   // the window may be closing
    Routine TransOutCR() override;

private:
    void RefreshButtons();
    void Toggle(bool& setting);
    void ToggleFacebook();
    void ToggleGooglePlay();
    void OnLinked(bool success, bool platformIdInUse);
    void EndLinking(bool isConnected);
    void ShowOverlay(bool show);

    Ref<KivButton> SoundButton_KivButton, MusicButton_KivButton, LanguageButton_KivButton,
        GameplayButton_KivButton, NotificationsButton_KivButton, NewsButton_KivButton, HelpButton_KivButton,
        AboutButton_KivButton, PrivacyButton_KivButton, TermsButton_KivButton, FacebookButton_KivButton,
        GooglePlayButton_KivButton;
    Ref<KivLabel> LanguageLabel_KivLabel, GameplayButtonLabel_KivLabel;
    Ref<Sprite> GameplayButtonIcon_Sprite;
    Ref<Label> IdLabel_Label, VersionLabel_Label;
    Ref<Transform> LinkOverlay_Transform;
    Ref<CmpSpinner> spinner;
    Ptr<PopupOptionsContent> _content;
    bool linkingFacebookAccount = false, _linkingAccount = false;   // either may outlast a showing
};
