#pragma once
#include <cstddef>

// One frame of the engine: input and results first, then updates, routines, animation, pictures, and last
// what was destroyed.
void RunFrame();

// Processor time that the last frame took on its own thread. Drawing includes the graphics library's share of it.
struct FrameCost {
    static inline double gameMs = 0, pictureMs = 0;
    static inline double longestGameMs = 0;   // of all frames since somebody cleared it
    static inline int allocations = 0;
    static inline size_t (*countAllocations)() = nullptr;   // only programs for developers can
};
