#pragma once
#include <epoxy/gl.h>

// Included by source files only: it is large.
struct Gl {
    static inline bool hasContext =
        false;   // objects that outlive the window leave their cleaning to the driver

    static void Start();   // called by the window, once its context is there
    static void End();
};
