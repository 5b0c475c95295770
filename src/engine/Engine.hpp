#pragma once
#include "engine/device/Window.hpp"
#include <functional>

// The program around the frames: its window, how it is driven, and its end.
class Engine {
public:
    // Opens the window, calls `start`, and comes back after Quit.
    static void Run(const WindowOptions& options, const std::function<void()>& start);
    static void Quit(int status = 0);
    static int QuitStatus();
    static double SecondsSinceStart();              // of the program, in real time
    static inline double firstPictureSeconds = 0;   // when the first picture was complete
    static Window* MainWindow();                    // none in programs without one, such as tests

    // For those who drive the program: before the input of a frame is read, and when the frame is over.
    static inline std::function<void()> beforeInput, afterFrame;
    static inline std::function<void()> afterFirstPicture;   // what the player need not wait for

    static void TakeWindowEvents();   // called by the frame
};
