#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/draw/Image.hpp"

class RenderTarget;
class Texture;

// The game's picture. All cameras draw into one of two, and the window shows the one that was finished last.
struct Screen {
    static int Width();   // pixels
    static int Height();
    static float Aspect() { return float(Width()) / float(Height()); }
    static void Resize(int width, int height);   // called by the window

    static RenderTarget& Begin();   // the picture to draw now, black
    static void Finish();

    // Without a window nobody sees the pictures: one is drawn when it is asked for, and a match that is played by
    // a script takes seconds.
    static inline bool drawsOnDemand = false;
    static void Postpone(void (*draw)()) { postponed = draw; }

    // Copies of the last finished picture, at any moment.
    static Image Capture();
    static Ptr<Texture> CaptureTexture();
    static RenderTarget* Finished();
    static void Release();   // before the window goes

private:
    static void DrawPostponed();
    static inline void (*postponed)() = nullptr;
};
