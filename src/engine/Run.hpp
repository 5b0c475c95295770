#pragma once

// One frame of the engine: input and results first, then updates, routines, animation, pictures, and last
// what was destroyed.
void RunFrame();

// Processor time that the last frame took on its own thread. Drawing includes the graphics library's share of it.
struct FrameCost {
    static inline double gameMs = 0, pictureMs = 0;
};
