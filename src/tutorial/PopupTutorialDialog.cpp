/*
 * Shows tutorial lines spoken by a character: the backdrop fades in, the figure slides in, the
 * text box unfolds and the lines are typed out in turn. SetContent sets the shared instance and
 * Cleanup clears it, which is what WaitForDialogCR watches. SetNextDialog starts a line; its end
 * passes through TypewritterFinished to EndCR, which brings up a button, and ScreenTapped then
 * takes the next line or closes. finished marks a typed line, and buttonsFinishedShowing marks
 * that a tap may lead on.
 */
#include "tutorial/PopupTutorialDialog.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/effects/UIKivTypeWriter.hpp"

KV_RECORD(DialogData, void, token, text)
KV_RECORD(PopupTutorialDialogContent, void, dialog, showPreviousOverlayElements)
KV_RECORD(PopupTutorialDialog, UIBase, bgFadeInTime, fadeInWait, characterSlideInTime, characterSlideInPause,
          textScaleTime, finishTextWaitTime, buttonFadeInTime, Backdrop_TextureWidget, NextContainer_Widget,
          CloseContainer_Widget, Character_Transform, TextBox_Transform, ArenaMaster_SkeletonAnimation,
          DialogLabel_Label, DialogLabel_UIKivTypeWriter, TestButton_KivButton)

constexpr float OFF_SCREEN_X = 2000;
constexpr float CAN_SKIP_AFTER = 0.1f;   // seconds: the tap that brought a line does not cut it short
// No width at full height, so the box opens and folds sideways.
constexpr Vec3 FOLDED{0, 1, 1};

Routine TutorialManager::WaitForDialogCR(std::vector<DialogData> dialog, bool showPreviousOverlayElements,
                                         bool forceShow) {
    const PopupTutorialDialogContent content{std::move(dialog), showPreviousOverlayElements};
    if (forceShow)
        KivUI::Show<PopupTutorialDialog>(content);
    else
        KivUI::Queue<PopupTutorialDialog>(content);
    while (PopupTutorialDialog::instance) co_yield NextFrame{};
}

void PopupTutorialDialog::OnCreated() {
    // Alpha and position are noted here because the transitions change both and need the original
    // values to return to.
    initialBgAlpha = Backdrop_TextureWidget->Alpha();
    characterInitialPos = Character_Transform->LocalPosition();
    TestButton_KivButton->clickCallback = [this] { ScreenTapped(); };
}

void PopupTutorialDialog::SetContent(const UIContent& c) {
    content = c.As<PopupTutorialDialogContent>();
    finished = buttonsFinishedShowing = false;
    currentDialogIndex = 0;
    instance = this;
}

void PopupTutorialDialog::Tick(float dt) {
    UIBase::Tick(dt);
    if (canSkipTimer >= 0) canSkipTimer -= dt;
    // The same tap may also arrive through the button's callback. The first call consumes
    // buttonsFinishedShowing, and the fresh canSkipTimer keeps the second from cutting the new
    // line short.
    if (IsOpen() && hasFocus && App::input && (App::input->SystemClicked() || App::input->SystemBack()))
        ScreenTapped();
}

// Also when the stack is cleared, which knows no closing transition.
void PopupTutorialDialog::Cleanup() {
    // onFinished captures this popup and must not be called once it is cleaned up.
    DialogLabel_UIKivTypeWriter->onFinished = nullptr;
    DialogLabel_UIKivTypeWriter->OnChanged = nullptr;
    // Another dialog may have become the instance already, and its waiting routine must not be
    // released by this one.
    if (instance.Get() == this) instance = nullptr;
}

Vec3 PopupTutorialDialog::CharacterOffScreenPos() const {
    return {OFF_SCREEN_X, characterInitialPos.y, characterInitialPos.z};
}

void PopupTutorialDialog::HideButtons() {
    NextContainer_Widget->SetAlpha(0);
    CloseContainer_Widget->SetAlpha(0);
}

Routine PopupTutorialDialog::TransInCR() {
    // Must precede the next line, or the emptied overlay would be what TransOutCR restores.
    overlayBefore.Take();
    GAME::ShowOverlayBits(OverlayElementType::None);
    Character_Transform->SetLocalPosition(CharacterOffScreenPos());
    DialogLabel_Label->SetText("");
    HideButtons();
    TextBox_Transform->SetLocalScale(FOLDED);

    const Curve& curve = KivUI::curves().hugeOverShoot;
    co_yield KivCR::FadeCR(Backdrop_TextureWidget, 0, initialBgAlpha, bgFadeInTime);
    co_yield Seconds{fadeInWait};
    co_yield KivCR::Move(Character_Transform, CharacterOffScreenPos(), characterInitialPos,
                         characterSlideInTime, curve);
    co_yield Seconds{characterSlideInPause};
    KivAudio::PlaySound(eSoundFXType::StatContainerScrape);
    co_yield KivCR::Scale(TextBox_Transform, FOLDED, Vec3(1), textScaleTime, curve);
    SetNextDialog();
}

// Undoes TransInCR in reverse order. The overlay comes back last, and only if the content asks for
// it.
Routine PopupTutorialDialog::TransOutCR() {
    HideButtons();
    const Curve& curve = KivUI::curves().transOut;
    KivAudio::PlaySound(eSoundFXType::StatContainerScrape);
    co_yield KivCR::Scale(TextBox_Transform, Vec3(1), FOLDED, textScaleTime, curve);
    co_yield Seconds{characterSlideInPause};
    co_yield KivCR::Move(Character_Transform, characterInitialPos, CharacterOffScreenPos(),
                         characterSlideInTime, curve);
    co_yield Seconds{fadeInWait};
    co_yield KivCR::FadeCR(Backdrop_TextureWidget, initialBgAlpha, 0, bgFadeInTime);
    if (content && content->showPreviousOverlayElements) overlayBefore.Restore();
}

void PopupTutorialDialog::SetNextDialog() {
    HideButtons();
    finished = false;
    canSkipTimer = CAN_SKIP_AFTER;
    // With no line to show, this goes straight to the end step, so the close button still appears
    // and the popup can be left.
    if (!LinesRemain()) return TypewritterFinished();
    const DialogData& line = content->dialog[currentDialogIndex];
    KivAudio::PlayVoice(int(line.voiceCallout));
    ArenaMaster_SkeletonAnimation->State().Set(0, "Talk", true);

    UIKivTypeWriter& writer = *DialogLabel_UIKivTypeWriter;
    writer.Finish(false);   // before the new text, which it would replace with its old one
    // Ready text takes precedence; the token is looked up only when there is none.
    DialogLabel_Label->SetText(line.text.empty() ? KivLoc::GetText(line.token) : line.text);
    writer.onFinished = [this] { TypewritterFinished(); };
    writer.OnChanged = [](std::string_view) { KivAudio::PlaySound(eSoundFXType::TextTypeSound); };
    writer.ResetToBeginning();
}

void PopupTutorialDialog::TypewritterFinished() {
    // A second call for the same line would start EndCR twice and so skip a line.
    if (std::exchange(finished, true)) return;
    ArenaMaster_SkeletonAnimation->State().Set(0, "Idle", true);
    StartRoutine(EndCR());
}

Routine PopupTutorialDialog::EndCR() {
    co_yield Seconds{finishTextWaitTime};
    // The index moves on first, so LinesRemain speaks of the line to come. With two lines, the
    // first ends at index 1 and shows the next button, the second at index 2 and shows the close
    // button.
    ++currentDialogIndex;
    const Ref<Widget> button = LinesRemain() ? NextContainer_Widget : CloseContainer_Widget;
    co_yield KivCR::FadeCR(button, 0, 1, buttonFadeInTime);
    buttonsFinishedShowing = true;
}

void PopupTutorialDialog::ScreenTapped() {
    // This tap only completes the line. It cannot lead on as well, because the flag below is set
    // after the pause and the fade in EndCR.
    if (!finished && canSkipTimer <= 0) DialogLabel_UIKivTypeWriter->Finish();
    if (!std::exchange(buttonsFinishedShowing, false)) return;
    KivAudio::PlaySound(LinesRemain() ? eSoundFXType::UI_Click : eSoundFXType::UI_ButtonPositive);
    LinesRemain() ? SetNextDialog() : Close();
}
