/*
 * Drives a window through opening, activity and closing, and offers the movements, fades and
 * positions that transitions are made of. OpenCR and CloseCR step the state and wait for the
 * virtual transition routines, which last one frame unless overridden. Touches follow the focus:
 * SetFocus switches the panel, and Tick heeds the back action only in the active state. Instances
 * are reused, so Setup and Init must bear repeated calls, and ReturnToPool resets what belonged to
 * one showing.
 */
#include "ui/UIBase.hpp"
#include "content/KivLoc.hpp"
#include "content/KivObjectPooling.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "core/RoutineHost.hpp"
#include "engine/core/Record.hpp"
#include "engine/device/Input.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Panel.hpp"
#include "engine/ui/Widget.hpp"
#include "ui/CmpBlur.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/KivUISettings.hpp"

KV_ENUM(eUIPosition, None, BottomRight, BottomLeft, BottomCenter, TopRight, TopLeft, TopCenter, MidLeft,
        MidRight, Center, COUNT)
KV_RECORD(BaseRefs, Component, T)
KV_RECORD(UIBase, BaseRefs, transInPos, transOutPos, dimensions, isPopup, useBlur, closeWithEscape)

bool (*UIBase::CustomBackPressFN)() = nullptr;

void UIBase::SetContent(const UIContent&) {}

void UIBase::Setup() {
    // A reused instance that has its panel skips the lookup, while the anchors below are set at
    // each call.
    if (!panel) {
        panel = GetComponent<Panel>();
        cachedTransform = transform;
        if (panel) panel->isOrderBase = true;
    }
    SetTopAndBottomAnchors();
}

void UIBase::SetPanelSortOrder(int offset) {
    if (panel) panel->SetOrder(offset);
}

void UIBase::Init() {
    mainPosition = Vec3(0);
    transform->SetLocalPosition(Vec3(0));
    // Init runs for each showing, but the listener is added once and stays until OnDestroyed, so a
    // window resting in the pool still hears of a language change.
    if (!std::exchange(addedToLocalizationChanged, true))
        KivLoc::OnLocalizationChanged.Add(this, &UIBase::LocalizationChanged);
    if (CanUseBlur() && !blur) blur = CmpBlur::Spawn(transform, -1);
}

void UIBase::OnDestroyed() {
    if (addedToLocalizationChanged) KivLoc::OnLocalizationChanged.Remove(this, &UIBase::LocalizationChanged);
}

Routine UIBase::TransInCR() { co_yield NextFrame{}; }
Routine UIBase::TransOutCR() { co_yield NextFrame{}; }

Routine UIBase::OpenCR() {
    state = State::TransIn;
    SetFocus(false);
    // SetFocus returns early when the focus was already absent, so the touches have to be switched
    // off here too.
    EnableColliders(false);   // nothing answers a touch before it is open
    OpenSound();
    BlurTrans(true);
    co_yield StartRoutine(TransInCR());
    state = State::Active;
    SetFocus(!isCovered);
    canClick = true;
}

void UIBase::Close() {
    if (IsTransOut() && object->IsActiveInHierarchy()) return;
    canClick = false;
    CloseSound();
    if (IsTransIn()) StopRoutines();   // or its end would bring the focus back to a popup that leaves
    if (object->IsActiveInHierarchy()) StartRoutine(CloseCR());
    // The field is emptied before the call, so a callback that closes the window again cannot run
    // itself twice.
    SafeInvoke(std::exchange(closeCallback, nullptr));
}

void UIBase::TryClose() {
    if (!inServerRequest) Close();
}

Routine UIBase::CloseCR() {
    SetFocus(false);
    state = State::TransOut;
    BlurTrans(false);
    co_yield StartRoutine(TransOutCR());
    KivUI::Pop(this);
    ReturnToPool();
    OnClosed();
}

void UIBase::ReturnToPool() {
    state = State::NotActive;
    inServerRequest = isFromQueue = false;
    closeCallback = nullptr;
    shownContent = {};
    Cleanup();
    // Runs after Cleanup and before the object goes to the pool. A closeCallback still set on
    // entry was dropped above without being called.
    SafeInvoke(std::exchange(onGone, nullptr));
    KivObjectPooling::Despawn(Ref<Component>(this));
}

void UIBase::SetFocus(bool focus) {
    // Repeated calls with the same value end here, so OnGainFocus runs only on a change from no
    // focus to focus.
    if (focus == hasFocus) return;
    hasFocus = focus;
    EnableColliders(focus);
    if (focus) OnGainFocus();
}

void UIBase::EnableColliders(bool enabled) {
    if (panel) panel->takesTouches = enabled;
}

bool UIBase::CanClick() const { return canClick && !KivUI::TransitionInProgress(); }
bool UIBase::IsBackPressed() {
    return CustomBackPressFN ? CustomBackPressFN() : Input::IsKeyDown(eKey::Escape);
}

void UIBase::Tick(float) {
    if (state == State::Active && IsBackPressed() && CanCloseWithEscape() && hasFocus) TryClose();
}

void UIBase::LocalizationChanged(eKivLocLanguage) {
    for (const auto& label : object->GetComponentsInChildren<KivLabel>(true)) label->LanguageChanged();
}

bool UIBase::CanUseBlur() const { return useBlur && KivUI::CurrentSettings()->useBlur; }

void UIBase::BlurTrans(bool in) {
    if (!blur) return;
    // The setting may have been switched off since the blur was made; then the blur is disabled
    // without its transition.
    if (CanUseBlur())
        StartRoutine(blur->BlurCR(in));
    else
        blur->Enable(false);
}

Vec2 UIBase::WorldSize() const { return KivUICoordinates::RootScale() * dimensions; }
Bounds UIBase::WorldBounds() const { return {transform->Position(), {WorldSize() / 2.0f, 0}}; }
Bounds UIBase::LocalBounds() const { return {Vec3(0), {dimensions / 2.0f, 0}}; }

// Just outside the rectangle on that side; in its middle for any other position.
static Vec2 OutsideOf(Vec2 min, Vec2 max, eUIPosition position, Vec2 e) {
    // Here e is half the window's size, which puts its centre that far beyond the edge: for a
    // rectangle from (-960, -540) to (960, 540) and e of (200, 150), BottomRight gives (1160,
    // -690).
    const Vec2 middle = (min + max) / 2.0f;
    switch (position) {
    case eUIPosition::BottomRight: return {max.x + e.x, min.y - e.y};
    case eUIPosition::BottomLeft: return {min.x - e.x, min.y - e.y};
    case eUIPosition::BottomCenter: return {middle.x, min.y - e.y};
    case eUIPosition::TopRight: return {max.x + e.x, max.y + e.y};
    case eUIPosition::TopLeft: return {min.x - e.x, max.y + e.y};
    case eUIPosition::TopCenter: return {middle.x, max.y + e.y};
    case eUIPosition::MidLeft: return {min.x - e.x, middle.y};
    case eUIPosition::MidRight: return {max.x + e.x, middle.y};
    default: return Vec2(0);
    }
}

Vec2 UIBase::GetTransPosition(eUIPosition position, const Bounds& bounds) {
    const Vec2 half = KivUI::FinalSize() / 2.0f;
    return OutsideOf(-half, half, position, bounds.extents);
}

Vec2 UIBase::GetWorldTransPosition(eUIPosition position, const Bounds& bounds) {
    const Vec2 min{KivUICoordinates::MinX(), KivUICoordinates::MinY()};
    return OutsideOf(min, min + Vec2(KivUICoordinates::Width(), KivUICoordinates::Height()), position,
                     bounds.extents);
}

void UIBase::OffsetTopAndBottomAnchors(const Ref<Widget>& widget, int offset) {
    auto known = std::ranges::find(_originalAnchors, widget, &OriginalAnchors::widget);
    if (known == _originalAnchors.end())
        known = _originalAnchors.insert(known,
                                        {widget, widget->topAnchor.absolute, widget->bottomAnchor.absolute});
    // Counted from the remembered values, so offsets do not add up: a top of 10 becomes 60 with an
    // offset of 50, then 30 with an offset of 20, and 0 restores it.
    widget->topAnchor.absolute = known->top + offset;
    widget->bottomAnchor.absolute = known->bottom + offset;
    widget->ResetAnchors();
}

float UIBase::windowTransSpeed() { return KivUI::CurrentSettings()->windowTransSpeed; }

Routine UIBase::MoveInCR(Ref<Transform> trans) {
    // With transInPos at None the start is (0, 0), which is also where Init puts mainPosition, so
    // such a window does not travel.
    co_yield StartRoutine(
        KivCR::Move(trans, Vec3(TransInPos(), 0), mainPosition, windowTransSpeed(), KivUI::curves().transIn));
}

Routine UIBase::MoveOutCR(Ref<Transform> trans) {
    // Starts from where the window is now, not from mainPosition, so closing it in mid-opening
    // causes no jump.
    co_yield StartRoutine(KivCR::Move(trans, trans->LocalPosition(), Vec3(TransOutPos(), 0),
                                      windowTransSpeed(), KivUI::curves().transOut));
}

static std::function<void(float)> AlphaOf(const Ref<UIRect>& target) {
    return [target](float alpha) {
        if (target) target->SetAlpha(alpha);
    };
}

Routine UIBase::FadeInCR(Ref<UIRect> target, float finalAlpha, float speed, float startAlpha,
                         std::function<void()> onFinished) {
    co_yield KivCR::Fade(AlphaOf(target), startAlpha, finalAlpha, speed == 0 ? windowTransSpeed() : speed, {},
                         0, std::move(onFinished));
}

Routine UIBase::FadeOutCR(Ref<UIRect> target, float speed, std::function<void()> onFinished) {
    // Begins at the present alpha, so a half-faded target does not flash. The target must exist
    // when this starts.
    co_yield KivCR::Fade(AlphaOf(target), target->Alpha(), 0, speed == 0 ? windowTransSpeed() : speed, {}, 0,
                         std::move(onFinished));
}

Routine UIBase::TransPopCR(Ref<UIRect> target, bool in, std::function<void()> onFinished) {
    // The fade runs beside the scaling and is not waited for. Coming in, the scale goes from 0.15
    // over 1.075 to 1; going out, from 1 over 1.075 to 0.1.
    RoutineHost::StartCR(in ? FadeInCR(target, 1, 0.15f) : FadeOutCR(target, 0.25f));
    co_yield RoutineHost::StartCR(
        KivCR::Scale(target->transform, Vec3(in ? 0.15f : 1), Vec3(1.075f), in ? 0.15f : 0.1f));
    // A target destroyed meanwhile ends the routine here, and onFinished is not called.
    if (!target) co_return;
    co_yield RoutineHost::StartCR(KivCR::Scale(target->transform, Vec3(1.075f), Vec3(in ? 1 : 0.1f), 0.25f,
                                               KivUI::curves().fastToSlow));
    SafeInvoke(onFinished);
}
