/*
 * Opens an SDL window with an OpenGL ES 3 context, turns SDL's events into calls on Input, and
 * puts the finished picture of Screen into the window. The constructor opens the display first,
 * then the window and the context, and only then starts Gl and gives Screen its size; the
 * destructor goes the other way round. Poll updates the public flags and the size, and Show skips
 * its work while paused. ReadSize sets pixelsPerPoint and barHeight, so that pointer and picture
 * agree about where the bars are.
 */
#include "engine/device/Window.hpp"
#include "engine/device/Input.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Screen.hpp"
#include <SDL.h>
#include <stdexcept>

constexpr int LEAST_WIDTH = 640, LEAST_HEIGHT = 360;   // points
constexpr float NARROWEST = 4 / 3.0f;   // width by height; a higher window has bars above and below

struct KeyName {
    SDL_Keycode code;
    eKey key;
};
// Several codes may give one key, as both Enter keys do. Letters are not listed: they arrive as
// text through SDL_TEXTINPUT.
constexpr KeyName KEYS[] = {
    {SDLK_ESCAPE, eKey::Escape},  {SDLK_AC_BACK, eKey::Escape},      {SDLK_RETURN, eKey::Enter},
    {SDLK_KP_ENTER, eKey::Enter}, {SDLK_BACKSPACE, eKey::Backspace}, {SDLK_DELETE, eKey::Delete},
    {SDLK_TAB, eKey::Tab},        {SDLK_LEFT, eKey::Left},           {SDLK_RIGHT, eKey::Right},
    {SDLK_UP, eKey::Up},          {SDLK_DOWN, eKey::Down},           {SDLK_HOME, eKey::Home},
    {SDLK_END, eKey::End},
};

static void Fail(const std::string& what) {
    // Copied before SDL_Quit, because SDL_GetError points into memory of the library. A
    // constructor that throws gets no destructor call, so the library is shut down here.
    const std::string reason = SDL_GetError();
    SDL_Quit();
    throw std::runtime_error(what + " (" + reason + ")");
}

void Window::OpenDisplay(bool offscreen) {
    // With the display open already, a further call does nothing, so the constructor may follow an
    // early call. The driver hint has to be set before SDL_Init, which chooses the driver.
    if (SDL_WasInit(SDL_INIT_VIDEO)) return;
    if (offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "1");   // a touch is the left button
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH,
                "1");   // the click that brings the window to the front counts
    const bool isOpen = SDL_Init(SDL_INIT_VIDEO) == 0;
    // Without a display the library falls back to a window that nobody sees.
    if (isOpen && (offscreen || std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen")) return;
    SDL_Quit();
    throw std::runtime_error(
        "There is no display here, and the game needs one. (--offscreen is for scripts.)");
}

Window::Window(const WindowOptions& options) : offscreen(options.offscreen) {
    OpenDisplay(offscreen);
    // Held until the process ends: unloading a driver loses track of its memory.
    SDL_GL_LoadLibrary(nullptr);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);   // the depth belongs to the picture that Screen keeps
    window =
        SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options.width,
                         options.height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window) Fail("The window could not be opened");
    if (!offscreen) SDL_SetWindowMinimumSize(window, LEAST_WIDTH, LEAST_HEIGHT);
    context = SDL_GL_CreateContext(window);
    if (!context) Fail("The graphics driver offers no OpenGL ES 3");
    SDL_GL_SetSwapInterval(offscreen ? 0 : 1);
    SDL_DisableScreenSaver();
    Gl::Start();
    Screen::drawsOnDemand = offscreen;
    // Offscreen the size asked for is taken as pixels. A real window may get another size, or more
    // pixels than points, so it is measured.
    if (offscreen) {
        Screen::Resize(options.width, options.height);
    } else {
        ReadSize();
    }
}

Window::~Window() {
    // Screen and Gl let go while the context still exists, since OpenGL calls need a current one.
    Screen::Release();
    Gl::End();
    SDL_GL_DeleteContext(context);
    SDL_DestroyWindow(window);
}

void Window::ReadSize() {
    int width, height, points;
    SDL_GL_GetDrawableSize(window, &width, &height);
    SDL_GetWindowSize(window, &points, nullptr);
    // A window 1280 points wide with 2560 pixels gives 2. The max keeps a width of zero from
    // dividing.
    pixelsPerPoint = float(width) / float(std::max(points, 1));
    // A window of 1000 by 1000 pixels has room for 750 rows at 4:3, so each bar gets 125. At 1280
    // by 720 the difference is negative and there are no bars. An odd row left over goes to the
    // picture, as its height is what two equal bars leave.
    barHeight = std::max(height - int(float(width) / NARROWEST), 0) / 2;
    Screen::Resize(width, height - 2 * barHeight);
}

// SDL counts y downwards from the window's top, Input gets it upwards from the picture's lower
// edge. With 750 rows, bars of 125 and one pixel per point, y = 875 gives 0 and y = 125 gives 750.
// Within the bars the result lies below 0 or above the picture's height.
void Window::MovePointer(int x, int y) const {
    Input::MovePointer(
        {float(x) * pixelsPerPoint, float(barHeight + Screen::Height()) - float(y) * pixelsPerPoint});
}

static void PollKey(const SDL_KeyboardEvent& event) {
    const bool down = event.type == SDL_KEYDOWN;
    if (down && event.keysym.sym == SDLK_v && (event.keysym.mod & KMOD_CTRL)) {
        // The text is a copy that the caller has to free; SDL_free accepts null too.
        char* pasted = SDL_GetClipboardText();
        if (pasted) Input::Type(pasted);
        SDL_free(pasted);
    }
    for (const KeyName& name : KEYS) {
        if (name.code != event.keysym.sym) continue;
        // A held key sends further SDL_KEYDOWN events marked as repeats. They go to RepeatKey, so
        // that SetKey hears just the first press and the release.
        event.repeat ? Input::RepeatKey(name.key) : Input::SetKey(name.key, down);
    }
}

void Window::Poll() {
    // Holds for one call only, whereas quitAsked stays set once it is true.
    lowMemory = false;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
        case SDL_QUIT: quitAsked = true; break;
        case SDL_APP_LOWMEMORY: lowMemory = true; break;
        case SDL_MOUSEMOTION: MovePointer(event.motion.x, event.motion.y); break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: {
            const int button = event.button.button;
            // The pointer moves first, so that the press counts where it happened even if no
            // motion event came before it, as with a touch.
            MovePointer(event.button.x, event.button.y);
            Input::SetButton(button == SDL_BUTTON_LEFT    ? 0
                             : button == SDL_BUTTON_RIGHT ? 1
                                                          : 2,
                             event.type == SDL_MOUSEBUTTONDOWN);
            break;
        }
        case SDL_MOUSEWHEEL: Input::TurnWheel(event.wheel.preciseY); break;
        case SDL_KEYDOWN:
        case SDL_KEYUP: PollKey(event.key); break;
        case SDL_TEXTINPUT: Input::Type(event.text.text); break;
        case SDL_WINDOWEVENT:
            switch (event.window.event) {
            case SDL_WINDOWEVENT_SIZE_CHANGED:
                // Offscreen the size changes through Resize alone.
                if (!offscreen) ReadSize();
                break;
            case SDL_WINDOWEVENT_FOCUS_GAINED: focused = true; break;
            case SDL_WINDOWEVENT_FOCUS_LOST:
                focused = false;
                // The releases of keys still held go to the other program, so without this they
                // would stay down.
                Input::ReleaseAll();
                break;
            case SDL_WINDOWEVENT_MINIMIZED: paused = true; break;
            case SDL_WINDOWEVENT_MAXIMIZED:
            case SDL_WINDOWEVENT_RESTORED: paused = false; break;
            }
            break;
        }
    }
}

void Window::Show() {
    if (offscreen || paused || !Screen::Finished()) return;
    int width, height;
    SDL_GL_GetDrawableSize(window, &width, &height);
    // The height is what the bars leave, and the last argument moves the picture up by the lower
    // bar.
    DrawIntoWindow(*Screen::Finished()->texture, width, height - 2 * barHeight, barHeight);
    SDL_GL_SwapWindow(window);
}

void Window::Resize(int width, int height) {
    if (offscreen) return Screen::Resize(width, height);
    SDL_SetWindowSize(window, width, height);
    ReadSize();
}

void Window::SetIcon(Image icon) {
    // The surface borrows the pixels of icon, which is this function's own copy and lasts until
    // the end. SDL copies the surface for the window, so it can be freed at once.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(icon.pixels.data(), icon.width, icon.height, 32,
                                                              icon.width * 4, SDL_PIXELFORMAT_RGBA32);
    if (surface) SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}

void Window::SetFocus(bool on) {
    focused = on;
    // A focus event leaves paused alone; this call stops the drawing as well, as when a phone puts
    // the game away.
    paused = !on;
    if (!on) Input::ReleaseAll();
}

ScreenMode Window::CurrentScreenMode() const {
    SDL_DisplayMode mode{};
    // Offscreen, or when the display does not answer, the size of Screen at 60 Hz stands in.
    if (offscreen || SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) != 0) {
        return {Screen::Width(), Screen::Height(), 60};
    }
    return {mode.w, mode.h, mode.refresh_rate};
}

std::vector<ScreenMode> Window::ScreenModes() const {
    if (offscreen) return {{1920, 1080, 60}, {1280, 720, 60}, {960, 540, 60}, {640, 360, 60}};
    std::vector<ScreenMode> modes;
    const int display = SDL_GetWindowDisplayIndex(window);
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i) {
        SDL_DisplayMode mode{};
        if (SDL_GetDisplayMode(display, i, &mode) != 0) continue;
        const ScreenMode found{mode.w, mode.h, mode.refresh_rate};
        // SDL lists a mode once for each pixel format, which ScreenMode does not hold, so equal
        // ones would appear repeatedly. Its order, largest first, is kept.
        if (std::find(modes.begin(), modes.end(), found) == modes.end()) modes.push_back(found);
    }
    // The list has at least one entry, even if SDL reports an error instead of a count.
    if (modes.empty()) modes.push_back(CurrentScreenMode());
    return modes;
}

void Window::SetScreenMode(const ScreenMode& wanted) {
    if (offscreen) return Resize(wanted.width, wanted.height);
    SDL_DisplayMode mode{};
    mode.w = wanted.width;
    mode.h = wanted.height;
    mode.refresh_rate = wanted.refreshRate;
    // Chosen before the switch to full screen, which uses it. The new size then comes to ReadSize
    // as an event in Poll.
    SDL_SetWindowDisplayMode(window, &mode);
    SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN);
}
