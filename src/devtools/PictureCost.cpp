#include "devtools/Script.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Gl.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/draw/Screen.hpp"
#include <cstdio>
#include <ctime>

constexpr int TRIES = 15;
constexpr int PLAIN_COPIES = 5;   // they take about as long as a frame: what else runs disturbs both alike

static double ProcessorMs(auto draw) {
    const std::clock_t start = std::clock();
    draw();
    glFinish();
    return double(std::clock() - start) * 1000 / CLOCKS_PER_SEC;
}

static double Median(std::array<double, TRIES> values) {
    std::ranges::nth_element(values, values.begin() + TRIES / 2);
    return values[TRIES / 2];
}

// What drawing the present frame and showing it in the window costs the processor, on all its threads. Without a
// graphics card that is nearly all of a frame. Each time, plain copies of the screen are timed right after it, so that
// the ratio holds on any machine, also a busy one. They go the driver's common way, not the short one of our targets.
static void PrintPictureCost(const std::string& what) {
    const bool drewOnDemand = std::exchange(Screen::drawsOnDemand, false);
    const int width = Screen::Width(), height = Screen::Height(), callsBefore = DrawList::drawCalls;
    const auto frame = [&] {
        Camera::RenderAll();
        DrawIntoWindow(*Screen::Finished()->texture, width, height);
    };
    frame();
    RenderTarget picture(width, height, eTextureFormat::Color), copy(width, height, eTextureFormat::Color);
    DrawFilter(picture, *Screen::Finished()->texture, nullptr);
    const auto plainCopies = [&] {
        for (int i = 0; i < PLAIN_COPIES; ++i) {
            DrawFilter(copy, *picture.texture, nullptr);
            glFinish();   // or the driver would leave out all but the last
        }
    };

    std::array<double, TRIES> frameMs, copyMs, ratios;
    for (size_t i = 0; i < TRIES; ++i) {
        frameMs[i] = ProcessorMs(frame);
        copyMs[i] = ProcessorMs(plainCopies) / PLAIN_COPIES;
        ratios[i] = frameMs[i] / copyMs[i];
    }
    const int drawCalls = (DrawList::drawCalls - callsBefore) / (TRIES + 1);
    Screen::drawsOnDemand = drewOnDemand;
    std::printf(
        "%s: %.1f copies of the screen (%.1f ms, a copy %.1f ms), %d draw calls, %zu MB of textures\n",
        what.c_str(), Median(ratios), Median(frameMs), Median(copyMs), drawCalls, Texture::aliveBytes >> 20);
}

// copies WHAT
static Script::eStep MeasurePicture(Script&, const Script::Line& line) {
    PrintPictureCost(line.rest);
    return Script::eStep::Done;
}
static const Script::Added COPIES({"copies", 1, MeasurePicture});
