#pragma once
#include "engine/device/Window.hpp"

// One for all: what is drawn with stays with the first window.
inline void OpenWindow() {
    static Window& window = *new Window({.offscreen = true});
    (void)window;
}
