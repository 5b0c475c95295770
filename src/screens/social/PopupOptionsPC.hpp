#pragma once
#include "engine/core/Ptr.hpp"
#include "ui/KivHotGrid.hpp"
#include "ui/popups/PopupWindow.hpp"

class CmpDropDown;
class CmpSlider;
class Grid;
class KivLabel;
class Label;
enum class eInputAction;
struct PopupOptionsContent;

// The options of an edition for PCs, with the screen's resolution and volumes. This one shows PopupOptions.
class PopupOptionsPC : public PopupWindow {
public:
    static void ApplyResolution();   // that of the settings

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Init() override;
    void LocalizationChanged(eKivLocLanguage newLanguage) override;
    void OpenSound() override;
    void CloseSound() override;
    Routine TransOutCR() override;

private:
    void SetSettingsContent();

    Ref<Grid> List_Grid, Buttons_Grid;
    Ref<KivButton> GameplayButton_KivButton, HelpButton_KivButton, AboutButton_KivButton,
        TermsButton_KivButton, PrivacyButton_KivButton, NewsButton_KivButton, ExitButton_KivButton;
    Ref<KivLabel> GameplayLabel_KivLabel;
    Ref<Label> IdLabel_Label, VersionLabel_Label;
    Ref<CmpDropDown> language, display;
    Ref<CmpSlider> SfxSlider, musicSlider;
    Ptr<PopupOptionsContent> _content;
};

// One action, and what sets it off on each device. No list has such rows yet.
class UIInputItemRefs : public BaseRefs, public ISvItem {
public:
    Ref<class Widget> Widget;
    Ref<Label> InputName, KBValue, PadValue, MouseValue;
    Ref<KivButton> KBButton, PadButton, MouseButton;
    eInputAction Action{};

    Ref<Transform> SvTrans() const override { return transform; }
    void SvReset() override {}
};
