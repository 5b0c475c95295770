/*
 * Loads scenes from a queue, a little in each frame, and puts off unloading to the end of the
 * frame. Continue reads the first entry until its time is up and, once it is complete, turns it
 * into a scene whose objects wake together. FinishFrame destroys the scenes noted by Unload and
 * carries out a reload in one go.
 */
#include "engine/scene/SceneLoader.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Files.hpp"
#include "engine/core/Log.hpp"
#include "engine/scene/Scene.hpp"
#include "engine/scene/TemplateReader.hpp"
#include <chrono>

constexpr std::chrono::milliseconds LOADING_PER_FRAME(4);

struct PendingScene {
    std::string name;
    bool isAdditional;
    std::shared_ptr<SceneLoader::Loading> result;
    std::unique_ptr<TemplateReader> reader;
};

static std::vector<PendingScene> pending;   // loaded one after the other
static std::vector<Scene*> toUnload;
static bool reloads = false;

std::shared_ptr<const SceneLoader::Loading> SceneLoader::Load(std::string name, bool isAdditional) {
    auto result = std::make_shared<Loading>();
    pending.push_back({std::move(name), isAdditional, result, nullptr});
    return result;
}

// Makes the objects one by one until all are there or `isTimeUp`.
template <class F> static bool Read(PendingScene& next, F isTimeUp) {
    // The reader stays with its entry, so the next frame goes on where this one stopped. True
    // without a reader means that the file could not be read.
    if (!next.reader) {
        const std::string path = "Scenes/" + next.name;
        try {
            next.reader = std::make_unique<TemplateReader>(
                path, Files::ReadText(Files::ResourceFolder() + '/' + path + ".xml"));
        } catch (const FileError& error) {
            Log::Error(error.what());
            return true;
        }
    }
    while (!isTimeUp())
        if (!next.reader->ReadNext()) return true;
    return false;
}

static void Finish(PendingScene next) {
    // A failed load leaves the present scenes alone and is just marked as done.
    if (next.reader) {
        Scene& scene = Scene::Add(next.name);
        next.result->scene = &scene;
        if (!next.isAdditional) {
            // Unload only notes the scene, so the list does not change during this loop.
            for (const auto& other : Scene::All())
                if (other.get() != &scene) SceneLoader::Unload(*other);
            // Before the objects wake, because new roots they make go to the active scene.
            Scene::SetActive(scene);
        }
        const auto roots = next.reader->Finish();
        for (const std::string& fault : next.reader->Faults()) Log::Error(fault);
        scene.Adopt(roots);
    }
    next.result->isDone = true;
}

void SceneLoader::Continue() {
    using Time = std::chrono::steady_clock;
    const auto end = Time::now() + LOADING_PER_FRAME;
    // Runs with fixed steps repeat exactly, however fast the machine is.
    const auto isTimeUp = [&] { return !Clock::IsFixedStep() && Time::now() >= end; };
    while (!pending.empty() && Read(pending.front(), isTimeUp)) {
        // Taken out of the queue first: waking objects may call Load, which can move the entries.
        PendingScene next = std::move(pending.front());
        pending.erase(pending.begin());
        Finish(std::move(next));
    }
}

void SceneLoader::Unload(Scene& scene) { toUnload.push_back(&scene); }
void SceneLoader::ReloadActive() { reloads = true; }

void SceneLoader::FinishFrame() {
    // What is noted during this loop lands in a fresh list and waits for the next call. A scene
    // noted twice is not found the second time.
    for (Scene* scene : std::exchange(toUnload, {})) Scene::Destroy(*scene);
    if (!std::exchange(reloads, false)) return;
    // A copy, since the scene and its name are gone before the name is used.
    const std::string name = Scene::Active().name;
    for (PendingScene& next : std::exchange(pending, {})) next.result->isDone = true;   // without a scene
    Scene::UnloadAll();
    PendingScene again{name, false, std::make_shared<Loading>(), nullptr};
    Read(again, [] { return false; });
    Finish(std::move(again));
}
