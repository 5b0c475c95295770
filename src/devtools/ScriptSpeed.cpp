// The script commands that hold frames to what they may cost. Only what no machine changes can fail.
#include "devtools/Script.hpp"
#include "engine/Run.hpp"
#include "engine/draw/DrawList.hpp"
#include "engine/draw/Screen.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/SceneObject.hpp"
#include <cstdio>
#include <map>

using eStep = Script::eStep;

constexpr int WARM_FRAMES = 5, COUNTED_FRAMES = 60;
constexpr int MOST_DRAW_CALLS = 80;
constexpr int MOST_BUSY_FRAMES = 4;   // a clock turns to its next second, the friends are asked for

// rests WHAT: for a second hardly a frame allocates, and they need few draw calls.
static eStep CheckRest(Script& script, const Script::Line& line) {
    static int busyFrames = 0, drawCallsBefore = 0;
    static bool drewOnDemand = false;
    const int frame = script.phase++ - WARM_FRAMES;
    if (frame == -WARM_FRAMES) drewOnDemand = std::exchange(Screen::drawsOnDemand, false);
    if (frame == 0) busyFrames = 0, drawCallsBefore = DrawList::drawCalls;
    if (frame > 0) busyFrames += FrameCost::allocations > 0;
    if (frame < COUNTED_FRAMES) return eStep::Waits;
    Screen::drawsOnDemand = drewOnDemand;
    const int drawCalls = (DrawList::drawCalls - drawCallsBefore) / COUNTED_FRAMES;
    std::printf("%s: %d draw calls, %d of %d frames allocate\n", line.rest.c_str(), drawCalls, busyFrames,
                COUNTED_FRAMES);
    if (drawCalls > MOST_DRAW_CALLS || busyFrames > MOST_BUSY_FRAMES)
        throw std::runtime_error("it does not rest");
    return eStep::Done;
}
static const Script::Added RESTS({"rests", 1, CheckRest, 10});

// longest WHAT: prints the most that a frame has cost our own code since the last time.
static eStep PrintLongestFrame(Script&, const Script::Line& line) {
    std::printf("%s: the longest frame took %.1f ms\n", line.rest.c_str(),
                std::exchange(FrameCost::longestGameMs, 0));
    return eStep::Done;
}
static const Script::Added LONGEST({"longest", 1, PrintLongestFrame});

using Census = std::map<std::string, int>;

// What is made in one piece: roots, components and popups.
static void CountWholes(const Transform& place, Census& counts) {
    const std::string& name = place.object->name;
    if (!place.Parent() || name.starts_with("Cmp") || name.starts_with("Popup")) ++counts[name];
    for (const Transform* child : place.Children()) CountWholes(*child, counts);
}

// objects: prints how many there are, and of which kinds there are more than the last time.
static eStep CountObjects(Script&, const Script::Line&) {
    static Census before;
    Census now;
    for (const auto& scene : Scene::All())
        for (const SceneObject* root : scene->Roots()) CountWholes(*root->transform, now);
    std::printf("%d objects", Object::LivingCount());
    for (const auto& [name, count] : before.empty() ? Census() : now)
        if (count > before[name]) std::printf(", %s +%d", name.c_str(), count - before[name]);
    std::printf("\n");
    before = std::move(now);
    return eStep::Done;
}
static const Script::Added OBJECTS({"objects", 0, CountObjects});
