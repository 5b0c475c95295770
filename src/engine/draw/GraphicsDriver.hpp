#pragma once

// What is known of the driver once the window is open.
struct GraphicsDriver {
    // There is no graphics card: the processor draws, and every pixel counts. The setting graphics=card denies it.
    static inline bool isSoftware = false;
};
