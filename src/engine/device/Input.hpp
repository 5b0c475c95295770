#pragma once
#include "engine/core/Math.hpp"
#include <string>
#include <string_view>

enum class eKey { Escape, Enter, Backspace, Delete, Tab, Left, Right, Up, Down, Home, End, Count };

// What the player did, as of this frame. A touch is the left button; the back key of phones is Escape.
struct Input {
    static Vec2 Pointer();                  // pixels from the bottom left
    static bool IsButtonDown(int button);   // went down in this frame; 0 left, 1 right, 2 middle
    static bool IsButtonUp(int button);
    static bool IsButtonHeld(int button);
    static bool IsKeyDown(eKey key);
    static bool IsKeyHeld(eKey key);
    static bool IsKeyTyped(eKey key);           // down, or repeated because it is held: for editing text
    static float Axis(std::string_view name);   // "Horizontal", "Vertical": -1 to 1; "Scroll": 0.1 a notch
    static const std::string& Text();           // typed or pasted in this frame

    // Scripts and the window report here. A change that would hide an earlier one of the same frame (a press after a
    // release, a move after a press) waits for the next frame.
    static void MovePointer(Vec2 pixels);
    static void SetButton(int button, bool down);
    static void SetKey(eKey key, bool down);
    static void RepeatKey(eKey key);
    static void TurnWheel(float notches);
    static void Type(std::string_view text);
    static void ReleaseAll();   // the window lost the focus and will not hear of releases

    static void BeginFrame();   // called by the frame loop alone
};
