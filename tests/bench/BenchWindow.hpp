#pragma once
#include "engine/device/Window.hpp"
#include "engine/draw/Screen.hpp"

// One for all: what is drawn with stays with the first window. Pictures are drawn when they are asked for.
inline void OpenWindow() {
    static Window& window = *new Window({.offscreen = true});
    (void)window;
    Screen::drawsOnDemand = true;
}
