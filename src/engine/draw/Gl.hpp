#pragma once
#include <epoxy/gl.h>

// Included by source files only: it is large.
struct Gl {
    // Objects that outlive the window leave their cleaning to the driver.
    static inline bool hasContext = false;

    static void Start();   // called by the window, once its context is there
    static void End();
};
