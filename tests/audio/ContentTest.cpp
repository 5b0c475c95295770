/*
 * Decodes each .ogg file below the bundles folder and checks its length, its loudest sample and,
 * outside soundfx, the seam between end and beginning.
 */
#include "engine/audio/SoundReader.hpp"
#include "engine/core/Files.hpp"
#include <doctest/doctest.h>
#include <filesystem>

namespace fs = std::filesystem;

TEST_CASE("every sound of the game is heard, none is clipped, and tunes begin where they end") {
    std::vector<int16_t> samples;
    int count = 0;
    for (const auto& entry : fs::recursive_directory_iterator(Files::ResourceFolder() + "/../bundles")) {
        if (entry.path().extension() != ".ogg") continue;
        INFO(entry.path().filename().string());
        const Bytes file = Files::ReadBytes(entry.path().string());
        SoundReader reader(file);
        samples.resize(size_t(2 * reader.Frames()));
        REQUIRE(reader.Read(samples) == size_t(reader.Frames()));
        REQUIRE(reader.Frames() > 0);
        int peak = 0;
        for (const int16_t s : samples) peak = std::max(peak, std::abs(int(s)));
        CHECK(peak > 32767 * 0.05f);
        CHECK(peak < 32767 * 0.9f);
        // Left and right samples take turns, so size - 2 is the last one on the left, compared
        // here with the first.
        if (entry.path().parent_path().filename() != "soundfx")
            CHECK(std::abs(samples[0] - samples[samples.size() - 2]) < 32767 * 0.05f);
        ++count;
    }
    // Without files the loop would check nothing and pass.
    CHECK(count > 100);
}
