#pragma once
#include <string>

// What frames cost: the processor time of the game's own thread, apart from that of drawing, and the draw calls.
// `--set statistics=1` shows it on the screen, and scripts print it.
struct Statistics {
    static void EndFrame();          // called after each frame
    static std::string Describe();   // means since it was asked last
};
