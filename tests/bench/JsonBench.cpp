/*
 * Compares three costs on the same generated JSON: parsing it with a handler that ignores
 * everything, reading it into records, and writing records back to text. The text is made once by
 * writing sample records and then shared. The records mix strings, numbers, flags, lists and
 * nested objects, and the reported throughput is based on the size of that text.
 */
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include <benchmark/benchmark.h>
#include <rapidjson/reader.h>

struct SampleLevel {
    int level = 0;
    float damage = 0, health = 0;
};
KV_RECORD(SampleLevel, void, level, damage, health)

struct SampleDef {
    int id = 0;
    std::string niceName;
    bool verified = true, enabled = true;
    int rarity = 0, arena = 0, cost = 0;
    std::string nameToken, descriptionToken, icon, availableDateString;
    float speed = 0, range = 0, radius = 0;
    uint64_t tags = 0;
    std::vector<int> abilityIds;
    std::vector<Ptr<SampleLevel>> levels;
};
KV_RECORD(SampleDef, void, id, niceName, verified, enabled, rarity, arena, cost, nameToken, descriptionToken,
          icon, availableDateString, speed, range, radius, tags, abilityIds, levels)

struct SampleFile {
    std::vector<Ptr<SampleDef>> defs;
};
KV_RECORD(SampleFile, void, defs)

// As much as all definition files together.
static const std::string& Megabyte() {
    // Built on the first call and kept. The benchmarks ask for it before their loops, so
    // generating it is not timed.
    static const std::string text = [] {
        SampleFile file;
        for (int i = 0; i < 960; ++i) {
            SampleDef& def = *file.defs.emplace_back(Ptr<SampleDef>::Make());
            def.id = i;
            def.niceName = "Sample of a name " + std::to_string(i);
            def.nameToken = "unit_name_" + std::to_string(i);
            def.descriptionToken = "unit_description_" + std::to_string(i);
            def.icon = "Icon_Unit_" + std::to_string(i);
            def.availableDateString = "2026-01-01 00:00:00";
            def.speed = float(i) * 0.37f;
            def.range = 4.5f;
            // Sets one bit, starting again at bit 0 for record 64. The constant must have 64 bits,
            // as the shift goes up to 63.
            def.tags = 1ull << (i % 64);
            def.abilityIds = {i, i + 1, i + 2};
            // With 14 levels for each of 960 records there are 13440 small objects, the last level
            // of each having a damage of about 146.9.
            for (int level = 0; level < 14; ++level) {
                def.levels.push_back(
                    Ptr<SampleLevel>::Make(SampleLevel{level, float(level) * 11.3f, 1000.0f + float(i)}));
            }
        }
        return Json::Write(file);
    }();
    return text;
}

static void JsonParsedAlone(benchmark::State& state) {
    const std::string& text = Megabyte();
    for (auto _ : state) {
        // The parser overwrites its input, so the shared text must be copied in every round, and
        // the copy counts in the result.
        std::string buffer = text;
        rapidjson::InsituStringStream stream(buffer.data());
        rapidjson::BaseReaderHandler<> nobody;
        rapidjson::Reader reader;
        benchmark::DoNotOptimize(reader.Parse<rapidjson::kParseInsituFlag>(stream, nobody));
    }
    state.SetBytesProcessed(int64_t(text.size()) * state.iterations());
}
BENCHMARK(JsonParsedAlone)->Unit(benchmark::kMillisecond);

static void JsonIntoRecords(benchmark::State& state) {
    const std::string& text = Megabyte();
    for (auto _ : state) benchmark::DoNotOptimize(Json::Make<SampleFile>(text));
    // The total over all rounds, from which the library works out bytes per second.
    state.SetBytesProcessed(int64_t(text.size()) * state.iterations());
}
BENCHMARK(JsonIntoRecords)->Unit(benchmark::kMillisecond);

static void JsonFromRecords(benchmark::State& state) {
    // The records are read once before the loop, so that only writing is timed.
    const Ptr<SampleFile> file = Json::Make<SampleFile>(Megabyte());
    for (auto _ : state) benchmark::DoNotOptimize(Json::Write(*file));
    state.SetBytesProcessed(int64_t(Megabyte().size()) * state.iterations());
}
BENCHMARK(JsonFromRecords)->Unit(benchmark::kMillisecond);
