#pragma once
#include "../common/RecipeLine.hpp"
#include <array>

float ParsePitch(const RecipeLine& line, std::string_view name);   // "c4", "f#5", "bb3"

// The notes of a key: "C", "Am", "Ddorian".
struct Key {
    explicit Key(const RecipeLine& line);
    std::array<bool, 12> holds{};
};

// "F", "Am7", "C/E"
struct Chord {
    Chord(const RecipeLine& line, const std::string& name);

    int root, bass;
    std::vector<int> tones;   // half tones above the root: first, third, fifth and perhaps seventh

    // The lowest such pitch that is not below `from`.
    static int Above(int pitchClass, int from) { return from + ((pitchClass - from) % 12 + 12) % 12; }
    // Steps count from the root, 1, 3 and 5 are the chord's own; the key decides about those between.
    int Step(int step, int from, const Key& key) const;
    std::vector<int> Pitches(int from) const;   // all tones, as close together as they get
};
