#include "platform/InputManager.hpp"
#include "engine/device/Input.hpp"

void InputManager::PollInput() {
    constexpr int CLICK = int(eInputAction::SystemClick | eInputAction::GameClick);
    const auto either = [](bool (*test)(int)) { return test(0) || test(1); };   // a touch is the left button
    player = {};
    if (either(&Input::IsButtonDown))
        player.downActions |= CLICK;
    else if (either(&Input::IsButtonUp))
        player.upActions |= CLICK;
    if (either(&Input::IsButtonHeld)) player.heldActions |= CLICK;
    if (Input::IsKeyDown(eKey::Escape)) player.downActions |= int(eInputAction::SystemBack);
}

void InputManager::ConsumeAction(eInputAction action) {
    for (int* actions : {&player.downActions, &player.upActions, &player.heldActions})
        *actions &= ~int(action);
}
