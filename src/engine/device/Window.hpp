#pragma once
#include <string>
#include <vector>

struct Image;
struct SDL_Window;

struct ScreenMode {
    int width, height, refreshRate;
    bool operator==(const ScreenMode&) const = default;
};

struct WindowOptions {
    std::string title = "Morvane";
    int width = 1280, height = 720;
    bool offscreen = false;   // draws without any display
};

// The window and its drawing context. There is one, and it lives as long as anything is drawn.
class Window {
public:
    // Throws std::runtime_error when nothing can be drawn here.
    explicit Window(const WindowOptions& options);
    ~Window();
    // The first step of it, for who wants to take it early: it may start a process, which is slow once memory is in use.
    static void OpenDisplay(bool offscreen);
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    void Poll();   // what happened since the last call; input goes on to Input
    void Show();   // the last finished picture of Screen

    void Resize(int width, int height);
    void SetIcon(Image icon);
    void SetFocus(bool on);   // as if the player had switched to another program and back
    // Of the display it is on, the largest first. Setting one fills the screen.
    std::vector<ScreenMode> ScreenModes() const;
    ScreenMode CurrentScreenMode() const;
    void SetScreenMode(const ScreenMode& mode);

    bool focused = true;
    bool paused = false;   // minimised or put away: no frames are drawn
    bool quitAsked = false;
    bool lowMemory = false;   // since the last Poll

private:
    void ReadSize();
    void MovePointer(int x, int y) const;   // points from the top left

    SDL_Window* window = nullptr;
    void* context = nullptr;
    bool offscreen;
    float pixelsPerPoint = 1;   // above 1 on dense displays
    int barHeight = 0;          // pixels
};
