#pragma once
#include "tutorial/DialogData.hpp"
#include "ui/OverlayView.hpp"
#include "ui/UIBase.hpp"

class KivButton;
class Label;
class SkeletonAnimation;
class TextureWidget;
class UIKivTypeWriter;

// The arena master slides in and says the lines of a PopupTutorialDialogContent. It hears taps through the input itself,
// so the click shield does not keep them from it.
class PopupTutorialDialog : public UIBase {
public:
    static inline Ref<PopupTutorialDialog>
        instance;   // from its making, also in the queue, until it has closed

    // Seconds.
    float bgFadeInTime = 0.2f, fadeInWait = 0.5f, characterSlideInTime = 0.5f, characterSlideInPause = 0.5f;
    float textScaleTime = 0.5f, finishTextWaitTime = 0.5f, buttonFadeInTime = 0.1f;

    void OnCreated() override;
    void SetContent(const UIContent& content) override;
    void Tick(float dt) override;
    void Cleanup() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;

private:
    bool LinesRemain() const { return content && currentDialogIndex < content->dialog.size(); }
    Vec3 CharacterOffScreenPos() const;
    void HideButtons();
    void SetNextDialog();
    void TypewritterFinished();
    Routine EndCR();
    void ScreenTapped();

    Ref<TextureWidget> Backdrop_TextureWidget;
    Ref<Widget> NextContainer_Widget, CloseContainer_Widget;
    Ref<Transform> Character_Transform, TextBox_Transform;
    Ref<SkeletonAnimation> ArenaMaster_SkeletonAnimation;
    Ref<Label> DialogLabel_Label;
    Ref<UIKivTypeWriter> DialogLabel_UIKivTypeWriter;
    Ref<KivButton> TestButton_KivButton;   // outside the screen

    Ptr<PopupTutorialDialogContent> content;
    float initialBgAlpha = 0;
    Vec3 characterInitialPos{0};
    size_t currentDialogIndex = 0;   // moves on when the line's button comes
    bool finished = false, buttonsFinishedShowing = false;
    float canSkipTimer = 0;
    OverlayView overlayBefore;
};
