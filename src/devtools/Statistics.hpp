#pragma once
#include <string>

// What frames cost: how many come in a real second, the processor time of the whole process with the graphics driver's
// threads, the game's own share of it, and the draw calls.
// `--set statistics=1` shows it on the screen, and scripts print it.
struct Statistics {
    static void EndFrame();          // called after each frame
    static std::string Describe();   // means since it was asked last
};
