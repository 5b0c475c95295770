/*
 * Times reading a battle snapshot of 60 units and two players from a packet that is written once
 * beforehand, and reports the size of that packet.
 */
#include "net/match/MatchUpdate.hpp"
#include <benchmark/benchmark.h>

static void SnapshotOfABattle(benchmark::State& state) {
    MatchUpdate update;
    for (uint32_t i = 0; i < 60; ++i) {
        MatchUpdate::Unit unit{.unitId = i + 1, .hitFrame = i % 3 == 0, .position = {float(i), 0, 1}};
        unit.serializedState = {.positionChanged = true, .animChanged = true, .curHealthChanged = true};
        // Units get 0, 1 or 2 effects in turn, 60 in all.
        unit.statusEffects.resize(i % 3);
        update.units.push_back(unit);
    }
    update.playerInfos.resize(2);
    Bytes packet;
    update.Write(packet);
    for (auto _ : state) benchmark::DoNotOptimize(update.Read(packet));
    state.counters["bytes"] = double(packet.size());
}
BENCHMARK(SnapshotOfABattle)->Unit(benchmark::kMicrosecond);
