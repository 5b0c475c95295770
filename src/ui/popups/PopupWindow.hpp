#pragma once
#include "ui/Colors.hpp"
#include "ui/OverlayElement.hpp"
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
// wants, and afterwards what it showed before. A tap on the dim, the close button and the back action close it,
// unless it waits for the server.
class PopupWindow : public UIBase {
public:
    ePopupTransition transition = ePopupTransition::Slide;
    OverlayElementType showMask = OverlayElementType::None;   // its back button acts like the close button
    bool keepsOverlay = false;                                // leaves the overlay alone
    bool closeWithDim = true;
    float dimAlpha = Colors::BG_DIM_ALPHA;

    void Setup() override;
    Routine TransInCR() override;
    Routine TransOutCR() override;
    void FindFaults(std::vector<std::string>& faults) const override;
    virtual void SetWaiting(bool waits);   // for the server; each showing begins without

    Ref<Sprite> Dim_Sprite;
    Ref<KivButton> Dim_KivButton;
    Ref<Transform> Window_Transform;

protected:
    // Neither is called while inServerRequest is set.
    virtual void OnCloseClicked() { Close(); }
    virtual void OnDimClicked() { OnCloseClicked(); }
    std::function<void()> WhenRefused();   // ends the waiting, and says so
    void TakeOverlay();
    virtual void RestoreOverlay();
    void ShowCloseButton(bool show);

    OverlayElementType previousMask = OverlayElementType::None;

private:
    std::function<void()> CloseClick();

    Ref<KivButton> markedCloseButton;
    std::function<void()> previousBackAction;
    bool isWired = false;
};
