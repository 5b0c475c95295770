/*
 * Times parsing the packed definition texts with rapidjson alone, then the full load into
 * definitions, then single lookups. The gap between the first two is the cost beyond bare parsing.
 * All three take their input from one set of texts, read from disk on first use and kept.
 */
#include "content/GameRes.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/Definitions.hpp"
#include <benchmark/benchmark.h>
#include <rapidjson/reader.h>

// The packed definition files.
static const GameRes::Texts& Packed() {
    static const GameRes::Texts texts = [] {
        GameRes::Texts packed;
        GameRes::loadDefinitions = [&](const GameRes::Texts& t) { packed = t; };
        GameRes::EditorLoadDefsFromDisk();
        return packed;
    }();
    return texts;
}

static void DefinitionsParsedAlone(benchmark::State& state) {
    const GameRes::Texts& texts = Packed();
    for (auto _ : state) {
        for (const auto& [name, text] : texts) {
            // Parsing in situ writes into its input, so each round needs a fresh copy; the copying
            // is part of the measured time.
            std::string buffer = text;
            rapidjson::InsituStringStream stream(buffer.data());
            rapidjson::BaseReaderHandler<> nobody;
            rapidjson::Reader reader;
            benchmark::DoNotOptimize(reader.Parse<rapidjson::kParseInsituFlag>(stream, nobody));
        }
    }
}
BENCHMARK(DefinitionsParsedAlone)->Unit(benchmark::kMillisecond);

static void DefinitionsLoaded(benchmark::State& state) {
    const GameRes::Texts& texts = Packed();
    for (auto _ : state) LoadJSONDefs(texts);
}
BENCHMARK(DefinitionsLoaded)->Unit(benchmark::kMillisecond);

static void DefinitionLookup(benchmark::State& state) {
    LoadJSONDefs(Packed());
    int id = 0;
    // The mask keeps ids within 0 to 31, so the 33rd lookup asks for id 0 again.
    for (auto _ : state) benchmark::DoNotOptimize(KivDefinition::LookupDefinition<CardDef>(id++ & 31));
}
BENCHMARK(DefinitionLookup);
