/*
 * Tells the player which key or pad button triggers an action, as text for the keyboard and as a
 * picture for a pad. SetContent looks up the action, Tick checks the device every tenth of a
 * second, and SetInputTip redraws when it has changed.
 */
#include "battle_hud/CmpInputImage.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/App.hpp"
#include "platform/InputManager.hpp"
#include "platform/KivPlatform.hpp"
#include "ui/KivUITools.hpp"

constexpr float CHECK_SECONDS = 0.1f;

static bool HasHints() { return App::input && KivPlatform::Instance().SupportsGamepads(); }

void CmpInputImage::SetContent(std::string_view actionName, const Ref<Sprite>& newIcon,
                               const Ref<Label>& newLabel) {
    icon = newIcon;
    label = newLabel;
    actionId = App::input ? App::input->GetActionId(actionName) : 0;
    shownDevice.reset();
}

void CmpInputImage::SetInputTip() {
    if (!HasHints()) {
        Hide(icon);
        Hide(label);
        return;
    }
    const InputManager& input = *App::input;
    const auto before = std::exchange(shownDevice, input.CurrentDevice);
    // After SetContent nothing is stored, so the first tip is drawn whatever the device is.
    if (before == shownDevice) return;
    const bool isPad = input.IsCurrentDeviceGamepad();
    const std::string hint =
        isPad ? input.GetActionGamepadIcon(actionId) : input.GetActionKeyboardName(actionId);
    SetActiveTo(icon, isPad && !hint.empty());
    SetActiveTo(label, !isPad && !hint.empty());
    isPad ? icon->SetSprite(hint) : label->SetText(hint);
    // The first tip does not flash, nor does a change between keyboard and mouse; only one to or
    // from a pad does.
    if (!before || (*before > eInputDevice::Mouse) == isPad) return;
    KivUITools::FlashAndPop(isPad ? icon->transform : label->transform, 0.15f, 0.15f);
}

void CmpInputImage::Tick(float dt) {
    if (!icon || !HasHints()) return;
    inputCheckTimer -= dt;
    if (inputCheckTimer >= 0) return;
    inputCheckTimer = CHECK_SECONDS;
    SetInputTip();
}
