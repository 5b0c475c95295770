#pragma once
#include "core/RoutineHost.hpp"
#include "hub/MainSelection.hpp"

class KivButton;

// One of the hub's four ways to another page. The row slides away while such a page is shown.
class MainNavigationButton {
public:
    MainNavigationButton(const Ref<KivButton>& button, const Ref<SceneObject>& lock, eMainSelectionType type);

    const eMainSelectionType type;
    Ref<KivButton> button;
    Ref<SceneObject> lock;   // shown until the player may go there

    bool IsOpen() const;
    void Click();
    void RefreshLock();   // shakes it away when the page has opened since the last time
    RoutineHandle ShakeLockAway();
    void Select(bool select);
    void Tick();
    void Hide();
    Routine ShowCR();
    Routine HideCR();

private:
    Routine MoveCR(Vec3 from, Vec3 to, bool in);
    void ShowLocked(const std::string& text);
    void ShowLock(bool locked);

    Vec3 showingPos, hiddenPos;
    bool inTransition = false, selected = false, hidden = false;
};
