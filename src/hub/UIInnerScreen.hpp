#pragma once
#include "engine/core/Type.hpp"
#include "hub/MainSelection.hpp"
#include "ui/UIBase.hpp"

enum class OverlayElementType : int;

// A page of the hub. The hub wakes it once, shows and hides it as the strip of pages moves, and ticks the one that is
// selected.
class UIInnerScreen : public BaseRefs {
public:
    bool initialized = false;           // set by the page at the end of its first Init
    bool isVisible = false;             // at the last test
    bool inTransition = false;          // on its way to the middle
    std::function<void()> onCentered;   // once
    bool useDim = false;                // darkens what lies behind the page
    Color dimColorTop, dimColorBottom;

    virtual eMainSelectionType ScreenType() const = 0;
    virtual void OnAwake() {}
    virtual void Init(bool /*initialInit*/) {}
    virtual void CenteringTo();
    virtual void OnCentered();
    virtual void ShowAnew() {}   // the language or the account has changed while the page stands there
    virtual void Tick(float /*dt*/) {}
    virtual void OnGainFocus() {}
    // The chest screen has returned to this page.
    virtual void OnBackFromChests(eStoreTabType /*storeTab*/) {}
    virtual bool IsVisibleFinal();
    // Asks the overlay for what goes with this page: when it is selected, and when the hub gets the focus back.
    virtual void ShowElementBits();
    virtual void OnLeft() {}   // another page is selected, or the hub goes; Init(false) tells of the return
    // Waits for the server: tabs, back and overlay refuse to act.
    virtual bool IsBusy() const { return false; }
    virtual bool IsHandFull() const { return false; }   // what the player holds has yet to find its place

    void OnCreated() override { Awake(); }
    void Awake();
    void SetVisibility();   // a page that lies outside the screen costs nothing

protected:
    static void ShowBitsAndWayHome(OverlayElementType mask);   // with a back button that leads to Home

private:
    bool isAwoken = false;
};
