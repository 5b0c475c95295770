#pragma once
#include "engine/core/Math.hpp"

class InputManager;

// The first thing in every frame: polls the input, moves the virtual cursor, and sends emotes that have a key.
class InputStep {
public:
    void TickInput(InputManager& input, bool inBattle, float unscaledDt);

private:
    void MoveCursor(InputManager& input, bool pointerMoved, float dt);

    Vec2 cursorPosition{0};   // shares of the screen
    Vec2 previousMousePosition{0};
    bool lastInputWasMouse = false;
};
