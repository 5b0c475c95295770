#pragma once
#include "engine/core/Type.hpp"
#include "engine/scene/Component.hpp"
#include "ui/UIContent.hpp"

class CmpBlur;
class Panel;
class UIRect;
class Widget;
enum class eKivLocLanguage : int;

enum class eUIPosition {
    None = -1,
    BottomRight,
    BottomLeft,
    BottomCenter,
    TopRight,
    TopLeft,
    TopCenter,
    MidLeft,
    MidRight,
    Center,
    COUNT
};

// Components whose template hands them their own transform.
class BaseRefs : public Component {
public:
    Ref<Transform> T;
};

// Base of every screen and popup.
//
// One showing: taken from the pool, Setup, SetContent, put on the stack, Init, opening transition, active with focus,
// ticks, Close, closing transition, off the stack, Cleanup, back in the pool, OnClosed.
class UIBase : public BaseRefs {
public:
    enum class State { Active, NotActive, TransIn, TransOut };

    const TypeInfo* finalType = nullptr;   // the class it was made as
    Ref<Transform> cachedTransform;
    State state = State::Active;
    bool canClick = true;
    Ref<Panel> panel;
    std::function<void()> closeCallback;   // once, when closing begins
    std::function<void()> onGone;          // once, when this showing is over, were it only in the queue
    eUIPosition transInPos = eUIPosition::None, transOutPos = eUIPosition::None;
    Vec2 dimensions{0};   // of the window, in units of the interface
    bool isPopup = false, useBlur = false;
    Ref<CmpBlur> blur;
    bool closeWithEscape = true;
    bool inServerRequest = false;   // the player cannot close it before the server has answered
    bool hasFocus = false;          // without it nothing of it answers a touch
    bool isCovered = false;         // by one that keeps the focus from it
    int stackOrder = 0;             // of its panel, unless it takes another one
    UIContent shownContent;         // what this showing was given
    bool mustBeSeen = false;        // goes back to the queue when the stack is cleared
    bool isFromQueue = false;       // holds the queue while it is the top
    Vec3 mainPosition{0};           // where the window comes to rest
    static bool (*CustomBackPressFN)();

    virtual void SetContent(const UIContent& content);
    // The main screen then leaves the back action alone.
    virtual bool HandlesEscapeManually() { return false; }
    virtual void Init();
    virtual void OnGainFocus() {}
    virtual void SetTopAndBottomAnchors() {}
    virtual bool CanCloseWithEscape() { return closeWithEscape && !inServerRequest; }
    virtual void Tick(float dt);
    virtual void Preload() {}
    virtual void Cleanup() {}   // release what this showing spawned
    virtual void LocalizationChanged(eKivLocLanguage newLanguage);
    virtual bool SceneCanBeClicked() { return true; }
    virtual void OpenSound() {}
    virtual void CloseSound() {}
    virtual Routine TransInCR();
    virtual Routine TransOutCR();
    virtual void OnClosed() {}
    virtual void OnScreenSizeChange() {}

    bool IsOpen() const { return state == State::Active; }
    bool IsClosed() const { return state == State::NotActive; }
    bool IsTransIn() const { return state == State::TransIn; }
    bool IsTransOut() const { return state == State::TransOut; }
    bool CanClick() const;

    virtual void Setup();
    void SetPanelSortOrder(int sortOrderOffset);
    Routine OpenCR();
    Routine CloseCR();
    void Close();
    void TryClose();       // as the player asks: not while it waits for the server
    void ReturnToPool();   // cleans up first
    void SetFocus(bool focus);
    void EnableColliders(bool enabled);   // all at once; the switch of each stays as it is
    static bool IsBackPressed();

    bool CanUseBlur() const;
    void BlurTrans(bool in);

    Vec2 WorldSize() const;
    Bounds WorldBounds() const;
    Bounds LocalBounds() const;
    static Vec2 GetTransPosition(eUIPosition position, const Bounds& bounds);
    static Vec2 GetWorldTransPosition(eUIPosition position, const Bounds& bounds);
    Vec2 TransInPos() const { return GetTransPosition(transInPos, LocalBounds()); }
    Vec2 TransOutPos() const { return GetTransPosition(transOutPos, LocalBounds()); }
    void OffsetTopAndBottomAnchors(const Ref<Widget>& widget, int offset);

    // Building blocks of transitions; a speed of 0 means that of windows.
    static float windowTransSpeed();
    static float SpeedMul(float factor) { return windowTransSpeed() * factor; }
    Routine MoveInCR(Ref<Transform> trans);
    Routine MoveOutCR(Ref<Transform> trans);
    static Routine FadeInCR(Ref<UIRect> target, float finalAlpha = 1, float speed = 0, float startAlpha = 0,
                            std::function<void()> onFinished = nullptr);
    static Routine FadeOutCR(Ref<UIRect> target, float speed = 0, std::function<void()> onFinished = nullptr);
    static Routine TransPopCR(Ref<UIRect> target, bool in, std::function<void()> onFinished = nullptr);

    void OnDestroyed() override;

private:
    struct OriginalAnchors {
        Ref<Widget> widget;
        int top, bottom;
    };
    std::vector<OriginalAnchors> _originalAnchors;
    bool addedToLocalizationChanged = false;
};
