#pragma once
#include "ui/Colors.hpp"
#include "ui/OverlayElement.hpp"
#include "ui/OverlayView.hpp"
#include "ui/UIBase.hpp"

class KivButton;
class Sprite;

enum class ePopupTransition {
    Slide,   // from transInPos to transOutPos
    Pop,     // grows out of the middle; the window needs a panel
    Fade,
};

// Marks the button that closes the popup it lies in. The snippets PopupFrame and CloseButton bring it.
class ClosesPopup : public Component {};

// Marks what a popup shows only while it waits for the server, such as a spinner, or what it hides meanwhile.
class WhileWaiting : public Component {
public:
    bool hides = false;
};

// Base of popups: a child "Window" comes in over the darkened screen, the snippet Dim. The overlay shows what the popup
// wants, and afterwards what it showed before. A tap on the dim, the close button and the back action close it, unless
// what it waits for may cost something.
class PopupWindow : public UIBase {
public:
    ePopupTransition transition = ePopupTransition::Slide;
    OverlayElementType showMask = OverlayElementType::None;   // its back button acts like the close button
    bool keepsOverlay = false;                                // leaves the overlay alone
    bool closeWithDim = true;
    bool canBeLeft = false;   // also while it waits for the server: what it asks for costs nothing
    float dimAlpha = Colors::BG_DIM_ALPHA;

    void Setup() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void FindFaults(std::vector<std::string>& faults) const override;
    virtual void SetWaiting(bool waits);   // for the server; each showing begins without
    // Asks the server, and shows that it waits. Until it hears how that has ended, and once it closes, this asks nothing.
    // `send` gets what to call with the answer, and what to call without one: then the popup says that it failed, or
    // calls `otherwise`.
    template <class Send, class Then>
    void AskOnce(Send send, Then then, std::function<void()> otherwise = nullptr) {
        if (isWaiting || IsTransOut() || IsClosed()) return;
        SetWaiting(true);
        const int question = ++lastQuestion;
        send(
            [this, question, then](auto&&... answer) {
                if (EndWaiting(question)) then(answer...);
            },
            WhenRefused(question, std::move(otherwise)));
    }

    Ref<Sprite> Dim_Sprite;
    Ref<KivButton> Dim_KivButton;
    Ref<Transform> Window_Transform;

protected:
    // Neither is called while inServerRequest is set.
    virtual void OnCloseClicked() { Close(); }
    virtual void OnDimClicked() { OnCloseClicked(); }
    void TakeOverlay();
    virtual void RestoreOverlay() { overlayBefore.Restore(); }
    void ShowCloseButton(bool show);

    OverlayView overlayBefore;

private:
    std::function<void()> CloseClick();
    bool EndWaiting(int question);   // false when something else has taken the screen meanwhile
    std::function<void()> WhenRefused(int question, std::function<void()> otherwise);

    Ref<KivButton> markedCloseButton;
    int lastQuestion = 0;   // tells the answers to an earlier showing apart
    bool isWired = false, isWaiting = false;
};
