/*
 * Gives the drawing tests one offscreen window and hands back its pixels as an Image. DrawScene
 * and DrawPicture size the window, draw through the cameras or a DrawList, and capture the result,
 * which IsNear and KeepPicture then judge or store.
 */
#include "Picture.hpp"
#include "engine/device/Window.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Screen.hpp"
#include <cstdlib>
#include <fstream>
#include <glm/ext/matrix_clip_space.hpp>

static void OpenWindow(int width, int height) {
    // Made once, on the first call, and kept for the rest of the run; later calls resize it.
    static Window window({.offscreen = true});
    window.Resize(width, height);
    Screen::drawsOnDemand = false;   // each test looks at what it draws
}

Image DrawScene(int width, int height) {
    OpenWindow(width, height);
    Camera::RenderAll();
    return Screen::Capture();
}

Image DrawPicture(int width, int height, const std::function<void(DrawList&)>& fill) {
    static DrawList list;
    OpenWindow(width, height);
    list.Begin();
    fill(list);
    list.Draw(Screen::Begin(), {0, 0, float(width), float(height)},
              glm::ortho(0.0f, float(width), 0.0f, float(height), -10.0f, 10.0f), nullptr);
    Screen::Finish();
    return Screen::Capture();
}

bool IsNear(const uint8_t* pixel, int red, int green, int blue, int tolerance) {
    // Alpha is not looked at. The pixel may point into a temporary Image, which lives until the
    // calling expression ends.
    return std::abs(pixel[0] - red) <= tolerance && std::abs(pixel[1] - green) <= tolerance &&
           std::abs(pixel[2] - blue) <= tolerance;
}

void KeepPicture(const Image& image, const char* name) {
    const char* folder = std::getenv("SHOTS");
    if (!folder) return;
    const auto bytes = image.ToPng();
    std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary)
        .write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
}
