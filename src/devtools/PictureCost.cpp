#include "devtools/Script.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Screen.hpp"
#include <cstdio>
#include <ctime>

constexpr int TRIES = 15;   // the fastest counts: the first compiles shaders, others are disturbed

static double ProcessorMs(auto draw) {
    const std::clock_t start = std::clock();
    draw();
    glFinish();
    return double(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
}

// What drawing the present frame and showing it in the window costs the processor, on all its threads. Without a
// graphics card that is nearly all of a frame. A plain copy of the screen is timed by turns with it, so that their
// ratio holds on any machine.
static void PrintPictureCost(const std::string& what) {
    const bool drewOnDemand = std::exchange(Screen::drawsOnDemand, false);
    const int width = Screen::Width(), height = Screen::Height(), callsBefore = DrawList::drawCalls;
    RenderTarget copy(width, height);
    const auto frame = [&] {
        Camera::RenderAll();
        DrawIntoWindow(*Screen::Finished()->texture, width, height);
    };
    const auto plainCopy = [&] { DrawFilter(copy, *Screen::Finished()->texture, nullptr); };

    double frameMs = INFINITY, copyMs = INFINITY;
    for (int i = 0; i < TRIES; ++i) {
        frameMs = std::min(frameMs, ProcessorMs(frame));
        copyMs = std::min(copyMs, ProcessorMs(plainCopy));
    }
    const int drawCalls = (DrawList::drawCalls - callsBefore) / TRIES;
    Screen::drawsOnDemand = drewOnDemand;
    std::printf(
        "%s: %.1f copies of the screen (%.1f ms, a copy %.1f ms), %d draw calls, %zu MB of textures\n",
        what.c_str(), frameMs / copyMs, frameMs, copyMs, drawCalls, Texture::aliveBytes >> 20);
}

// copies WHAT
static Script::eStep MeasurePicture(Script&, const Script::Line& line) {
    PrintPictureCost(line.rest);
    return Script::eStep::Done;
}
static const Script::Added COPIES({"copies", 1, MeasurePicture});
