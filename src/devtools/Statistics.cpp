/*
 * Adds up what frames cost and turns the sums into means over the time since they were last asked
 * for. EndFrame feeds the sums after each frame, and Describe reads and restarts them. The line on
 * the screen asks through the same Describe as any other caller, so each of them shortens the span
 * that the next one sees.
 */
#include "devtools/Statistics.hpp"
#include "core/Formatted.hpp"
#include "engine/Engine.hpp"
#include "engine/Run.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Settings.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/text/Font.hpp"
#include "engine/ui/Label.hpp"
#include "ui/KivUI.hpp"
#include "ui/UIBase.hpp"
#include <ctime>

constexpr double SECONDS_BETWEEN_LINES = 0.5;
constexpr int LINE_DEPTH = 2000;   // above everything in the overlay

struct Sums {
    int frames = 0, drawCalls = 0;
    double gameMs = 0, pictureMs = 0;
    // Both start times are taken when the object is made, so fresh sums begin a new span by
    // themselves.
    double since = Engine::SecondsSinceStart();
    std::clock_t processSince = std::clock();
};
static Sums sums;
static int drawCallsBefore = 0;
static Ref<Label> line;
static double lineSince = 0;

static std::string Rounded(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.2f", value);
    return text;
}

std::string Statistics::Describe() {
    // The start times of the fresh sums are also the end of the old span, so no time is lost
    // between two spans. With 30 frames in 0.5 seconds and 600 ms of processor time, this gives
    // 60.00 frames/s and 20.00 ms a frame.
    const Sums now = std::exchange(sums, {});
    // The lower limits here and below keep the divisions from meeting zero when two calls come
    // close together.
    const double frames = std::max(now.frames, 1);
    const double seconds = std::max(sums.since - now.since, 0.001);
    const double processMs = double(sums.processSince - now.processSince) * 1000 / CLOCKS_PER_SEC;
    return Rounded(now.frames / seconds) + " frames/s, " + Rounded(processMs / frames) +
           " ms of CPU a frame (game " + Rounded(now.gameMs / frames) + ", handing over the picture " +
           Rounded(now.pictureMs / frames) + "), " + Rounded(now.drawCalls / frames) + " draw calls";
}

static void ShowLine() {
    if (!KivUI::uiOverlay || Clock::realtime - lineSince < SECONDS_BETWEEN_LINES) return;
    lineSince = Clock::realtime;
    if (!line) {
        const auto object = SceneObject::Make("Statistics", KivUI::uiOverlay->transform);
        object->layer = KivUI::uiOverlay->object->layer;
        line = object->AddComponent<Label>();
        line->SetFont(Assets::Load<Font>("Fonts/Dynamic"));
        line->SetFontSize(15);
        line->SetSize(900, 20);
        line->SetEffect(eTextEffect::Outline, Color::BLACK, {2, 0});
        line->SetDepth(LINE_DEPTH);
        // The middle of the overlay is zero, so this lies 11 units above its lower edge: a height
        // of 1000 gives y -489.
        object->transform->SetLocalPosition({0, 11 - KivUI::cachedSize.y / 2, 0});
    }
    line->SetText(Statistics::Describe());
}

void Statistics::EndFrame() {
    const int calls = DrawList::drawCalls;
    // The draw list's count runs on, so only its growth belongs to this frame: 500 after 380 adds
    // 120.
    sums.drawCalls += calls - std::exchange(drawCallsBefore, calls);
    sums.gameMs += FrameCost::gameMs;
    sums.pictureMs += FrameCost::pictureMs;
    ++sums.frames;
    // Read once, at the first frame. The sums above are kept either way, so Describe works without
    // the line.
    static const bool isShown = !Settings::Get("statistics").empty();
    if (!isShown) return;
    Screen::drawsOnDemand = false;   // what nobody draws costs nothing
    ShowLine();
}
