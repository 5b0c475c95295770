/*
 * Turns touch events into button behaviour. A press shrinks the button and lowers its face;
 * release, dragging out or disabling undoes both through CancelPress. The action runs in
 * RunButtonCode, called on the press or on the click depending on activeOnPress. holdingDown and
 * isLow record what is applied at the moment, so that repeated events do not apply it twice.
 * OnCreated has to come first, since it takes the scale that presses are measured from.
 */
#include "ui/KivButton.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivCR.hpp"
#include "engine/core/Record.hpp"
#include "engine/query/Collider2D.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/UICamera.hpp"
#include "ui/WidgetEffects.hpp"

KV_RECORD(KivButton, Component, clickSoundId, activeOnPress, bulgeOnClick, bulgeParent, highlightOnClick,
          playSoundDirectFromCode, ignoreOnPressFeedback, alternateBulgeTransform, additionalBulgeTransforms,
          isEnabled)

constexpr float PRESS_IN_AMOUNT = 0.95f;   // of its size while held
constexpr float PRESS_DOWN_UNITS = 5;      // that the face of its picture goes down
constexpr float POP_SECONDS = 0.1f, POP_GROWTH = 0.1f;

void KivButton::OnCreated() {
    widget = GetComponent<Widget>();
    if (highlightOnClick) kivSprites = object->GetComponentsInChildren<Widget>();
    boxCollider = GetComponent<BoxCollider2D>();
    restScale = OwnTransform()->LocalScale();   // later it may be growing
}

void KivButton::Subscribe(std::function<void()> callback, int soundId) {
    clickCallback = std::move(callback);
    clickSoundId = soundId;
}

void KivButton::Subscribe(int param, std::function<void(int)> callback, int soundId) {
    Subscribe([param, callback = std::move(callback)] { SafeInvoke(callback, param); }, soundId);
}

void KivButton::EnableButton(bool on) {
    isEnabled = on;
    SetEnabled(on);
    // Looked up here as well, for a call that comes before OnCreated.
    if (!boxCollider) boxCollider = GetComponent<BoxCollider2D>();
    if (boxCollider) boxCollider->SetEnabled(on);
}

Ref<Transform> KivButton::OwnTransform() const { return bulgeParent ? transform->Parent() : transform; }
Ref<Transform> KivButton::BulgeTransform() const {
    return alternateBulgeTransform ? alternateBulgeTransform : OwnTransform();
}

void KivButton::SetScales(float share) {
    const auto set = [&](const Ref<Transform>& t) {
        // Works from the resting scale, not the present one, so repeated presses do not add up:
        // 1.2 at a share of 0.95 is 1.14 each time. Other targets get the button's own x and y
        // too, and should therefore rest at that scale.
        if (t) t->SetLocalScale({restScale * share, t->LocalScale().z});
    };
    for (const auto& t : additionalBulgeTransforms) set(t);
    set(BulgeTransform());
}

// With everything that stands on it.
void KivButton::LowerFace(bool down) {
    const auto sprite = GetComponent<Sprite>();
    const bool hasTwin = sprite && sprite->SetVariant(down ? "_Pressed" : "");
    // Children move only when the state changes. Without this, a second press would take them down
    // 10 units, and one release would bring back just 5.
    if (std::exchange(isLow, down && hasTwin) == (down && hasTwin)) return;
    for (Transform* child : transform->Children())
        child->SetLocalPosition(child->LocalPosition() +
                                Vec3(0, isLow ? -PRESS_DOWN_UNITS : PRESS_DOWN_UNITS, 0));
}

void KivButton::OnPressed(bool down) {
    if (down) {
        if (activeOnPress) RunButtonCode();
        SafeInvoke(pressCallback);
    }
    // The exchange stands last so that holdingDown stays untouched when feedback is off or the
    // button is disabled. isEnabled is read after the action, which may have changed it.
    if (ignoreOnPressFeedback || !isEnabled || std::exchange(holdingDown, down) == down) return;
    if (!down)
        CancelPress();
    else
        ShowVisuallyPressed(true);
}

void KivButton::CancelPress() {
    holdingDown = false;
    SetScales(1);
    LowerFace(false);
}

// What is held down was meant for what the button has been until now.
void KivButton::OnDisabled() {
    if (UICamera::Touch().pressed == object) UICamera::UseTouch();
    if (holdingDown) CancelPress();
}

void KivButton::ShowVisuallyPressed(bool pressed) {
    if (!pressed) return CancelPress();
    if (!object || !object->IsActiveInHierarchy()) return;
    SetScales(PRESS_IN_AMOUNT);
    LowerFace(true);
}

void KivButton::OnClicked() {
    if (!activeOnPress) RunButtonCode();
}

void KivButton::OnDraggedOut(SceneObject&) {
    if (holdingDown) CancelPress();
}

void KivButton::OnLongPressed() { SafeInvoke(longPressCallback); }

void KivButton::RunButtonCode() {
    if (!isEnabled) return;
    if (!playSoundDirectFromCode) PlayButtonSound();
    SafeInvoke(clickCallback);
    if (!object || !object->IsActiveInHierarchy()) return;   // the action closed its screen
    if (bulgeOnClick) ButtonBulge();
    if (highlightOnClick) TryHighlight(WidgetEffects::ClickHighlightArgs, false);
}

void KivButton::PlayButtonSound() { KivAudio::PlaySound(clickSoundId); }

void KivButton::ButtonBulge() {
    if (!widget) return;
    if (const auto t = BulgeTransform()) KivCR::Pop(t, POP_SECONDS, POP_GROWTH);
}

void KivButton::TryHighlight(const UIHighlightArgs& args, bool force) {
    // Without highlightOnClick the list stays empty, and nothing flashes unless force fills it.
    // Once filled it is kept, so widgets added later do not flash.
    if (kivSprites.empty() && force) kivSprites = object->GetComponentsInChildren<Widget>();
    for (const auto& w : kivSprites)
        if (w) WidgetEffects::Highlight(w, args);
}
