/*
 * Turns mouse buttons, touches and the Escape key into three masks of actions, rebuilt from zero
 * by each poll.
 */
#include "app/InputManager.hpp"
#include "engine/device/Input.hpp"

void InputManager::PollInput() {
    constexpr int CLICK = int(eInputAction::SystemClick | eInputAction::GameClick);
    const auto either = [](bool (*test)(int)) { return test(0) || test(1); };   // a touch is the left button
    down = up = held = 0;
    // If one button goes down while the other comes up, only the press is noted.
    if (either(&Input::IsButtonDown))
        down |= CLICK;
    else if (either(&Input::IsButtonUp))
        up |= CLICK;
    if (either(&Input::IsButtonHeld)) held |= CLICK;
    if (Input::IsKeyDown(eKey::Escape)) down |= int(eInputAction::SystemBack);
}

void InputManager::ConsumeAction(eInputAction action) {
    for (int* actions : {&down, &up, &held}) *actions &= ~int(action);
}
