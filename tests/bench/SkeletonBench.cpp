/*
 * Times a frame of animation for a whole battle of skeletons without drawing them. A synthetic
 * skeleton is built in which each bone has a slot, a picture and three animated channels. The
 * dancers share its data, but each has its own pose, animation state and mesh buffers.
 */
#include "SkeletonBench.hpp"
#include "engine/anim/AnimationState.hpp"
#include "engine/anim/Skeleton.hpp"
#include "engine/anim/SkeletonData.hpp"
#include <benchmark/benchmark.h>

constexpr int BONES = 40;

Ptr<SkeletonData> BusySkeleton() {
    auto data = Ptr<SkeletonData>::Make();
    data->pages = {"Page"};
    data->regions = {{{-1, -1}, {2, 0}, {0, 2}, {0, 0}, {1, 1}, 0}};
    data->skins = {{"Standard"}};
    Animation dance{.name = "Dance", .duration = 1};
    for (int i = 0; i < BONES; ++i) {
        // The bones form a binary tree: bone 0 is the root, bones 1 and 2 hang on it, and bone 39
        // hangs on bone 19.
        data->bones.push_back({"bone", i == 0 ? -1 : (i - 1) / 2, 1, 2});
        data->slots.push_back({"slot", i, i});
        data->pictures.push_back({"picture", i});
        data->skins[0].regions.push_back(0);
        data->order.push_back(uint16_t(i));
        for (const uint32_t number : {Skeleton::X, Skeleton::Y, Skeleton::ROTATION}) {
            // The second value is where the channel's five keys begin in the shared lists, so it
            // must be taken before they are added: the channels start at 0, 5, 10 and so on.
            dance.channels.push_back({i * Skeleton::PER_BONE + number, uint32_t(dance.times.size()), 5});
            for (int key = 0; key < 5; ++key) {
                dance.times.push_back(float(key) / 4);
                dance.curves.push_back({float(key), 1, 0.5f, -0.5f});
            }
        }
    }
    data->animations = {dance};
    return data;
}

static void SkeletonsOfABattle(benchmark::State& state) {
    const Ptr<SkeletonData> data = BusySkeleton();
    struct Dancer {
        Skeleton skeleton;
        AnimationState animations;
        std::vector<Vertex> vertices;
        std::vector<SkeletonBatch> batches;
    };
    std::vector<std::unique_ptr<Dancer>> dancers;
    for (int i = 0; i < SKELETONS; ++i) {
        dancers.push_back(std::make_unique<Dancer>(Skeleton(data), AnimationState(data)));
        // Spreads the dancers over the one second of the dance, so that they are not all in the
        // same pose: dancer 30 starts at 0.5.
        dancers.back()->animations.Set(0, "Dance", true)->SetTime(float(i) / SKELETONS);
    }
    for (auto _ : state) {
        for (auto& d : dancers) {
            d->animations.Advance(1 / 60.0f);
            d->animations.Apply(d->skeleton);
            d->skeleton.UpdateWorld();
            d->animations.TellWhatHappened();
            d->skeleton.BuildMesh(d->vertices, d->batches);
        }
        benchmark::ClobberMemory();
    }
    state.counters["quads"] = double(SKELETONS * dancers[0]->vertices.size() / 4);
}
BENCHMARK(SkeletonsOfABattle)->Unit(benchmark::kMicrosecond);
