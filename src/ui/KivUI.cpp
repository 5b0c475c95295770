/*
 * Builds the root and camera of the interface and decides which screens are visible, in which
 * order and with which focus. Show and Queue both get an instance through CreateUI, which spawns
 * it from the pool and fills it while inactive; ShowUI then puts it on the stack, at once or when
 * CheckQueue lets it in. Pop takes it off again, uncovers the new top and gives the queue its
 * turn. All state is static, so Init has to come before screens are made, and Tick then drives the
 * stack, the overlay, size changes and the queue.
 */
#include "ui/KivUI.hpp"
#include "content/KivLoc.hpp"
#include "content/KivObjectPooling.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Log.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/UICamera.hpp"
#include "engine/ui/UIRoot.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/UIBase.hpp"

Ref<Transform> KivUI::uiCameraT;
Ref<UIRoot> KivUI::uiRoot;
Ref<Camera> KivUI::camera, KivUI::cameraWorld;
Ref<UICamera> KivUI::uiCamera;
uint32_t KivUI::mask = 0;
int KivUI::layer = 0;
Ref<UIBase> KivUI::uiOverlay;
std::vector<Ref<UIBase>> KivUI::uiStack;
Vec2 KivUI::cachedSize{0};
Event<> KivUI::OnScreenResize;

constexpr const char* SETTINGS_PATH = "Data/KivUISettings";
constexpr int ORDERS_PER_UI = 100;   // between two neighbours of the stack

// The instance is already spawned and filled, but stays inactive until ShowUI.
struct KivQueuedUI {
    Ref<UIBase> ui;
    bool disableUiBelow;
};

static std::vector<KivQueuedUI> queuedUi;
static std::unordered_map<const TypeInfo*, Ptr<Template>> uiPrefabCache;
static Ptr<KivUISettings> currentSettings;
static bool initialized = false;
static int curScreenWidth = 0, curScreenHeight = 0;

// The lists are simply emptied: a second call neither closes what they held nor calls its onGone.
void KivUI::Init(const Ptr<KivUISettings>& settings, const Ref<Camera>& worldCamera) {
    uiPrefabCache.clear();
    uiStack.clear();
    queuedUi.clear();
    uiOverlay = nullptr;
    cameraWorld = worldCamera;
    initialized = true;

    const auto root = SceneObject::Make("UIRoot");
    root->transform->SetPosition(settings->defaultPos);
    uiRoot = root->AddComponent<UIRoot>();
    const auto eye = SceneObject::Make("UICamera", root->transform);
    uiCameraT = eye->transform;
    camera = eye->AddComponent<Camera>();
    uiCamera = eye->AddComponent<UICamera>();
    layer = LayerNamed("UI");
    mask = 1u << layer;
    root->layer = eye->layer = layer;
    // Root and cameras must exist by now, since SetSettings writes to them. FinalSize comes after
    // it because it measures the root.
    SetSettings(settings);
    cachedSize = FinalSize();
    // Remembered so that the first Tick doesn't take the starting size for a change.
    curScreenWidth = Screen::Width();
    curScreenHeight = Screen::Height();
}

// May be called again after Init to switch settings. It doesn't renew cachedSize; Init does that
// itself.
void KivUI::SetSettings(const Ptr<KivUISettings>& settings) {
    currentSettings = settings;
    uiRoot->manualWidth = settings->Width;
    uiRoot->manualHeight = settings->Height;
    uiRoot->fitWidth = settings->FitWidth;
    uiRoot->fitHeight = settings->FitHeight;
    uiRoot->Update();

    camera->clear = eClear::Depth;
    camera->isOrthographic = true;
    // Half the height of the view, which makes the interface 2 world units high;
    // KivUICoordinates::Height derives from it.
    camera->orthographicSize = 1;
    camera->nearPlane = -10;
    camera->farPlane = 10;
    camera->cullingMask = mask;
    camera->depth = 0;

    uiCamera->eventMask = mask;
    uiCamera->dragThreshold = settings->touchDragThreshold;
    uiCamera->tooltipDelay = KivPlatform::IsTooltipON() ? settings->tooltipDelay : 0;
}

bool KivUI::IsInitialized() { return initialized; }

const Ptr<KivUISettings>& KivUI::CurrentSettings() {
    if (!currentSettings) currentSettings = Assets::Load<KivUISettings>(SETTINGS_PATH);
    return currentSettings;
}

const KivUICurves& KivUI::curves() { return CurrentSettings()->curves; }
const KivUIStyle& KivUI::Styles() { return CurrentSettings()->styles; }

// The height comes from the root and the width follows the shape of the screen. An active height
// of 1000 on 1920 x 1080 pixels gives 1777.8, rounded up to 1778.
Vec2 KivUI::FinalSize() {
    const float height = uiRoot->ActiveHeight();
    return glm::ceil(Vec2(height / float(Screen::Height()) * float(Screen::Width()), height));
}

void KivUI::Tick(float dt) {
    // Hence the index, the size read anew and the copy of the reference. When a tick takes its own
    // screen off the stack, the one that moves into its place waits for the next frame.
    for (size_t i = 0; i < uiStack.size(); ++i)   // a tick may close or open others
        if (const auto ui = uiStack[i]) Guarded("UIBase::Tick", [&] { ui->Tick(dt); });
    if (uiOverlay) Guarded("UIBase::Tick", [&] { uiOverlay->Tick(dt); });
    if (curScreenWidth != Screen::Width() || curScreenHeight != Screen::Height()) {
        uiRoot->Update();   // screens measure themselves in the world, at the new scale
        cachedSize = FinalSize();
        for (size_t i = 0; i < uiStack.size(); ++i)
            Guarded("UIBase::OnScreenSizeChange", [&] { uiStack[i]->OnScreenSizeChange(); });
        curScreenWidth = Screen::Width();
        curScreenHeight = Screen::Height();
        OnScreenResize();
    }
    // Queue only appends, so a waiting popup gets in here or at a Pop.
    CheckQueue();
}

Ref<UIBase> KivUI::CreateUI(const TypeInfo& type, UIContent content) {
    // A failed load leaves the cached entry empty, so the next call tries again.
    Ptr<Template>& prefab = uiPrefabCache[&type];
    if (!prefab) {
        std::string path = CurrentSettings()->uiPrefabPath + "/" + std::string(type.name);
        // Asset paths are given without this folder: "Resources/UI/Foo" is loaded as "UI/Foo". 10
        // is the length of the erased part.
        for (size_t at; (at = path.find("Resources/")) != path.npos;) path.erase(at, 10);
        prefab = Assets::Load<Template>(path);
        if (!prefab) Log::Error("[UI] -- Couldn't load prefab for ui element: " + std::string(type.name));
    }
    const Ref<UIBase> ui =
        static_cast<UIBase*>(KivObjectPooling::Spawn(type, prefab, Vec3(0), Quat(1, 0, 0, 0)).Get());
    if (ui) OnUISpawned(ui, type, std::move(content));
    return ui;
}

// Prepares a spawned instance, new or reused. It is hidden before it is moved under the camera,
// and Setup runs before SetContent. The content is also kept in shownContent, from which
// LocalizationChanged fills a waiting screen again.
void KivUI::OnUISpawned(const Ref<UIBase>& ui, const TypeInfo& type, UIContent content) {
    ui->finalType = &type;
    ui->shownContent = content;
    ui->object->SetActive(false);
    ui->transform->SetParent(uiCameraT, false);
    Reset(ui->transform);
    ui->Setup();
    ui->SetContent(content);
}

Ref<UIBase> KivUI::Show(const TypeInfo& type, UIContent content, UIShowOptions options) {
    // Comes before ClearStack, so a refused call leaves the stack alone. Only the stack is
    // searched: one of the same class in the queue doesn't count.
    if (IsShowing(type)) return {};
    if (options.clearStack) ClearStack();
    const auto ui = CreateUI(type, std::move(content));
    if (ui) ShowUI(ui, options.disableUiBelow);
    return ui;
}

// Each one that leaves lets the next of the queue in, so this empties the queue, too.
void KivUI::ClearStack() {
    // Kept apart until the loop ends. Put straight back into the queue, they would be shown again
    // by the next Pop and the loop would not end.
    std::vector<KivQueuedUI> kept;
    while (const auto ui = Pop()) {
        if (ui->mustBeSeen && !ui->IsTransOut()) {
            ui->object->SetActive(false);
            kept.push_back({ui, true});
        } else {
            ui->ReturnToPool();
        }
    }
    queuedUi.insert(queuedUi.begin(), kept.begin(), kept.end());
}

// Not by their number: one from the middle may have closed.
static int TopOrder() { return KivUI::uiStack.empty() ? 0 : KivUI::uiStack.back()->stackOrder; }

void KivUI::ShowUI(const Ref<UIBase>& ui, bool disableUiBelow) {
    // A screen opened on top of a queued one counts as queued too, so the queue goes on waiting
    // until both are gone.
    if (!uiStack.empty() && uiStack.back()->isFromQueue) ui->isFromQueue = true;
    for (size_t i = 0; disableUiBelow && i < uiStack.size(); ++i) {
        uiStack[i]->isCovered = true;
        uiStack[i]->SetFocus(false);
    }
    ui->isCovered = false;
    // With 100 and 300 left after the middle one closed, the new one gets 400; counting the
    // entries would give 300 a second time.
    ui->stackOrder = TopOrder() + ORDERS_PER_UI;
    // On the stack before Init runs, so that code called from there already finds it as the top
    // element.
    uiStack.push_back(ui);
    ui->object->SetActive(true);
    ui->SetPanelSortOrder(ui->stackOrder);
    ui->Init();
    ui->StartRoutine(ui->OpenCR());
    UpdateUIOverlaySortOrder();
}

// An entry without a screen would never be shown and would hold up all others: it is left out.
void KivUI::Queue(const TypeInfo& type, UIContent content, UIQueueOptions options) {
    // Spawned now rather than when its turn comes. Unlike Show, this doesn't refuse a class that
    // is already shown.
    const auto ui = CreateUI(type, std::move(content));
    if (!ui) return SafeInvoke(options.onGone);
    ui->onGone = std::move(options.onGone);
    queuedUi.push_back({ui, options.disableUiBelow});
}

void KivUI::CheckQueue() {
    // Only a top element from the queue holds back the next one; over an ordinary screen the popup
    // is shown at once.
    if (queuedUi.empty() || (!uiStack.empty() && uiStack.back()->isFromQueue)) return;
    const KivQueuedUI next = Dequeue(queuedUi);
    // An instance that is gone is dropped from the queue, and the next call tries the one after
    // it.
    if (!next.ui) return;
    next.ui->isFromQueue = true;
    ShowUI(next.ui, next.disableUiBelow);
}

// Takes `wanted`, or else the top one, off the stack; one that isn't there changes nothing.
// Without instaDestroy the caller has to see that the instance returns to the pool, as ClearStack
// does.
Ref<UIBase> KivUI::Pop(const Ref<UIBase>& wanted, bool instaDestroy) {
    if (uiStack.empty()) return {};
    const auto place = wanted ? std::ranges::find(uiStack, wanted) : std::prev(uiStack.end());
    if (place == uiStack.end()) return {};
    const Ref<UIBase> ui = *place;
    uiStack.erase(place);
    if (const auto top = GetTopElement()) {
        top->isCovered = false;
        if (top->IsOpen()) top->SetFocus(true);   // one that still opens takes it at its end
    }
    // Runs after the removal, since a queued element still on top would hold the queue back. It
    // may put a new screen over the one just uncovered.
    CheckQueue();
    UpdateUIOverlaySortOrder();
    if (instaDestroy) ui->ReturnToPool();
    return ui;
}

// The overlay stays out of uiStack, so Pop, CloseAll and the questions about shown screens don't
// see it.
void KivUI::AddOverlayUI(const TypeInfo& type) {
    uiOverlay = CreateUI(type, {});
    if (!uiOverlay) return;
    uiOverlay->Init();
    uiOverlay->object->SetActive(true);
}

void KivUI::UpdateUIOverlaySortOrder() {
    // With a top order of 200 the overlay lies at 400, with an empty stack at 200.
    if (uiOverlay) uiOverlay->SetPanelSortOrder(TopOrder() + 2 * ORDERS_PER_UI);
}

void KivUI::CloseAll(const TypeInfo& type, bool thatClass) {
    // Goes from the top down and checks the index again, because a Close may take one or more
    // entries off the stack.
    for (size_t i = uiStack.size(); i-- > 0;)
        if (i < uiStack.size() && (uiStack[i]->finalType == &type) == thatClass) uiStack[i]->Close();
}

void KivUI::LocalizationChanged(eKivLocLanguage newLanguage) {
    // Loops over copies, as the calls may change the stack or the queue. Shown screens only renew
    // their texts and keep their state.
    for (const auto& ui : std::vector(uiStack)) ui->object->Broadcast("LocalizeNow");
    for (const auto& [ui, disableUiBelow] : std::vector(queuedUi)) {
        ui->LocalizationChanged(newLanguage);
        ui->Cleanup();
        ui->SetContent(ui->shownContent);   // nobody has seen it yet: its texts are made anew
    }
    if (uiOverlay) uiOverlay->object->Broadcast("LocalizeNow");
}

template <class F> static bool AnyShown(F&& test) { return std::ranges::any_of(KivUI::uiStack, test); }

Ref<UIBase> KivUI::GetTopElement() { return uiStack.empty() ? Ref<UIBase>() : uiStack.back(); }
bool KivUI::IsShowing(const TypeInfo& type) {
    return AnyShown([&](const Ref<UIBase>& ui) { return ui->finalType == &type; });
}
bool KivUI::IsTop(const TypeInfo& type) {
    const auto top = GetTopElement();   // gone together with its scene, when the game loads itself again
    return top && top->finalType == &type;
}
// Compares the instance's own type, whereas IsShowing compares the type that CreateUI was asked
// for.
bool KivUI::IsActive(const TypeInfo& type) {
    return AnyShown([&](const Ref<UIBase>& ui) { return &ui->Type() == &type; });
}
bool KivUI::IsShowingPopup() {
    return AnyShown([](const Ref<UIBase>& ui) { return ui->isPopup; });
}
bool KivUI::IsShowingOtherPopup(const TypeInfo& type) {
    return AnyShown([&](const Ref<UIBase>& ui) { return ui->isPopup && ui->finalType != &type; });
}
bool KivUI::TransitionInProgress() {
    return AnyShown([](const Ref<UIBase>& ui) { return ui->IsTransIn() || ui->IsTransOut(); });
}

// The condition is taken by value: the routine lives on after the call, and a reference to a
// temporary would dangle after the first wait.
Routine KivUI::WaitWhile(std::function<bool()> condition) {
    while (condition()) co_yield NextFrame{};
}
