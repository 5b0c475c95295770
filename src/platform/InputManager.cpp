/*
 * Collects one frame of mouse, touch and back key input into sets of action bits, which the rest
 * of the game queries instead of the devices. PollInput builds the sets anew, and ConsumeAction
 * removes bits from them for whoever asks later in the frame. The virtual cursor and the saved
 * input settings are reached through here too.
 */
#include "platform/InputManager.hpp"
#include "account/DevicePersistentData.hpp"
#include "account/PlayerManager.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/ui/Sprite.hpp"
#include "ui/KivUI.hpp"

void InputVirtualCursor::Show() {
    if (T) SetActiveTo(T, true);
}
void InputVirtualCursor::Hide() {
    if (T) SetActiveTo(T, false);
}
bool InputVirtualCursor::IsVisible() const { return IsActive(T); }
void InputVirtualCursor::SetFrame(int frame) {
    if (Anim) Anim->SetFrame(frame);
}

void InputManager::Initialize() {
    // Only the first four names depend on the pad, so element 7 is \"Controller_XBox_1\" for one
    // and \"Controller_Steam_1\" for another, while the arrows are shared.
    const auto iconsOf = [](const std::string& pad) {
        return std::map<int, std::string>{{7, pad + "_1"},         {8, pad + "_2"},
                                          {5, pad + "_3"},         {4, pad + "_4"},
                                          {22, "Controller_Left"}, {20, "Controller_Right"},
                                          {19, "Controller_Up"},   {21, "Controller_Down"}};
    };
    XBoxIcons = iconsOf("Controller_XBox");
    DualShockIcons = iconsOf("Controller_Playstation");
    SteamIcons = iconsOf("Controller_Steam");
}

void InputManager::PollInput(PlayerInput& input) {
    constexpr int CLICK = int(eInputAction::SystemClick | eInputAction::GameClick);
    const auto either = [](bool (*test)(int)) { return test(0) || test(1); };   // a touch is the left button
    // Everything from the last frame goes, stick movement included, so an action that was consumed
    // stays away only until the next poll.
    input.Clear();
    if (either(&Input::IsButtonDown)) input.downActions |= CLICK;
    if (either(&Input::IsButtonUp)) input.upActions |= CLICK;   // a quick tap is both
    if (either(&Input::IsButtonHeld)) input.heldActions |= CLICK;
    if (Input::IsKeyDown(eKey::Escape)) input.downActions |= int(eInputAction::SystemBack);
}

float InputManager::GetAxis(std::string_view name) const { return Input::Axis(name); }
Vec2 InputManager::GetMousePosition() const { return Input::Pointer(); }

// Clears the action in all three sets but leaves other bits alone: a click sets 4096 + 1 = 4097,
// and consuming SystemClick leaves 4096, so GameClick still reports it.
void InputManager::ConsumeAction(eInputAction action) {
    for (int* actions : {&player.downActions, &player.upActions, &player.heldActions})
        *actions &= ~int(action);
}

// The pointer is in pixels and has to go through the interface's camera, which must exist by then;
// the cursor's transform already has a world position.
Vec3 InputManager::GetVirtualCursorPosition() {
    const InputVirtualCursor* cursor = IsCursorVisible() ? GetVirtualCursor() : nullptr;
    return cursor && cursor->T ? cursor->T->Position()
                               : KivUI::camera->ScreenToWorld({GetMousePosition(), 0});
}

SavedInputData InputManager::GetSaveData() {
    const auto& device = PlayerManager::persistentDeviceData;
    return device ? device->Input : SavedInputData();
}

void InputManager::SetSaveData(const SavedInputData& value) {
    if (const auto& device = PlayerManager::persistentDeviceData) device->Input = value;
}

NullInputManager& NullInputManager::Instance() {
    static NullInputManager instance;
    return instance;
}

PCInputManager& PCInputManager::Instance() {
    static PCInputManager instance;
    return instance;
}
