#pragma once
#include "core/Event.hpp"
#include "engine/core/Ptr.hpp"
#include "engine/core/Type.hpp"
#include "engine/scene/Component.hpp"
#include "ui/UIContent.hpp"
#include <memory>

class Camera;
class KivUISettings;
class UIBase;
class UICamera;
class UIRoot;
struct KivUICurves;
struct KivUIStyle;
enum class eKivLocLanguage : int;

struct UIShowOptions {
    bool clearStack = false;      // what is shown or waits goes at once; what must be seen waits again
    bool disableUiBelow = true;   // what stays loses the focus
};

struct UIQueueOptions {
    bool disableUiBelow = true;
    std::function<void()> onGone = nullptr;   // closed, or taken out of the queue
};

// Shows every screen and popup. They lie on a stack, the last one on top; popups that must wait stand in a queue
// and come one at a time; one overlay lies above all of them. Their instances belong to the object pool.
class KivUI {
public:
    static Ref<Transform> uiCameraT;   // parent of every screen and popup
    static Ref<UIRoot> uiRoot;
    static Ref<Camera> camera, cameraWorld;
    static Ref<UICamera> uiCamera;
    static uint32_t mask;   // of the layer "UI"
    static int layer;
    static Ref<UIBase> uiOverlay;
    static std::vector<Ref<UIBase>> uiStack;   // the bottom first
    static Vec2 cachedSize;                    // of the screen, in units of the interface
    static Event<> OnScreenResize;

    static void Init(const Ptr<KivUISettings>& settings, const Ref<Camera>& worldCamera);
    static void SetSettings(const Ptr<KivUISettings>& settings);
    static bool IsInitialized();
    static void Tick(float dt);

    // None when one of that class is shown already, or has no template.
    template <class T> static Ref<T> Show(UIContent content = {}, UIShowOptions options = {}) {
        return static_cast<T*>(Show(TypeOf<T>(), std::move(content), options).Get());
    }
    // Shown when no other one from the queue is.
    template <class T> static void Queue(UIContent content = {}, UIQueueOptions options = {}) {
        Queue(TypeOf<T>(), std::move(content), options);
    }
    template <class T> static void ForceShowUI() {
        if (IsShowingUI<T>())
            CloseAllExceptUI<T>();
        else
            Show<T>({}, {.clearStack = true});
    }
    template <class T> static void CloseIfShowing() { CloseAll(TypeOf<T>(), true); }
    template <class T> static void CloseAllExceptUI() { CloseAll(TypeOf<T>(), false); }
    template <class T> static Ref<T> CreateUI(UIContent content = {}) {
        return static_cast<T*>(CreateUI(TypeOf<T>(), std::move(content)).Get());
    }
    template <class T> static void AddOverlayUI() { AddOverlayUI(TypeOf<T>()); }

    static void OnUISpawned(const Ref<UIBase>& ui, const TypeInfo& type, UIContent content);
    static void ShowUI(const Ref<UIBase>& ui, bool disableUiBelow);
    static Ref<UIBase> Pop(const Ref<UIBase>& ui = {}, bool instaDestroy = false);   // none: the top one
    static void CheckQueue();
    static void UpdateUIOverlaySortOrder();
    static void LocalizationChanged(eKivLocLanguage newLanguage);

    static Ref<UIBase> GetTopElement();
    template <class T> static bool IsShowingUI() { return IsShowing(TypeOf<T>()); }
    template <class T> static bool IsTopUI() { return IsTop(TypeOf<T>()); }
    template <class T> static bool IsUIActive() { return IsActive(TypeOf<T>()); }
    static bool IsShowingPopup();
    static bool DoesStackContainPopups() { return IsShowingPopup(); }
    static bool IsShowingOtherPopup(const TypeInfo& type);
    template <class T> static bool IsShowingOtherPopupBesidesThis() {
        return IsShowingOtherPopup(TypeOf<T>());
    }
    static bool TransitionInProgress();

    // Flows that end once it is so.
    template <class T> static Routine WaitUntilUIIsActive() {
        return WaitWhile([] { return !IsUIActive<T>(); });
    }
    template <class T> static Routine WaitUntilUIIsClosed() {
        return WaitWhile([] { return IsUIActive<T>(); });
    }
    static Routine WaitUntilPopupsAreClosed() { return WaitWhile(&DoesStackContainPopups); }

    static const Ptr<KivUISettings>& CurrentSettings();   // loaded at the first question when none was set
    static const KivUICurves& curves();
    static const KivUIStyle& Styles();
    static Vec2 FinalSize();

private:
    static Ref<UIBase> Show(const TypeInfo& type, UIContent content, UIShowOptions options);
    static void ClearStack();
    static void Queue(const TypeInfo& type, UIContent content, UIQueueOptions options);
    static Ref<UIBase> CreateUI(const TypeInfo& type, UIContent content);
    static void AddOverlayUI(const TypeInfo& type);
    static void CloseAll(const TypeInfo& type, bool thatClass);
    static bool IsShowing(const TypeInfo& type);
    static bool IsTop(const TypeInfo& type);
    static bool IsActive(const TypeInfo& type);
    static Routine WaitWhile(std::function<bool()> condition);
};
