/*
 * Picks the scale at which the world is drawn, reading setting and core count once.
 */
#include "engine/draw/WorldPicture.hpp"
#include "engine/core/Settings.hpp"
#include "engine/draw/GraphicsDriver.hpp"
#include "engine/draw/Screen.hpp"
#include <thread>

constexpr float SMALL = 0.6f;
constexpr int PIXELS_A_CORE = 1280 * 720 / 6;   // what one manages at 60 frames a second

float WorldPicture::Share() {
    if (!isBusy || !GraphicsDriver::isSoftware) return 1;
    static const std::string wish = Settings::Get("world");
    static const int cores = int(std::thread::hardware_concurrency());
    // Four cores manage 614400 pixels, so 1280 x 720 (921600) is drawn small; six cores just reach
    // it.
    const bool isSmall =
        wish.empty() ? Screen::Width() * Screen::Height() > cores * PIXELS_A_CORE : wish == "small";
    return isSmall ? SMALL : 1;
}
