/*
 * Turns the names of notes, keys and chords into numbers of half tones. All of them start with
 * TakePitchClass, which cuts the letter and its signs off the view; what is left must then be an
 * octave, a scale or a kind of chord. Results are read right after the checks, so Fail must not
 * return.
 */
#include "Harmony.hpp"
#include <algorithm>
#include <cctype>
#include <optional>

using Intervals = std::map<std::string, std::vector<int>, std::less<>>;

// Reads a letter with its # or b from the front of the name.
static std::optional<int> TakePitchClass(std::string_view& name) {
    constexpr int CLASSES[] = {9, 11, 0, 2, 4, 5, 7};
    if (name.empty()) return {};
    const int letter = std::tolower(name[0]) - 'a';
    if (letter < 0 || letter > 6) return {};
    // The extra octave keeps flats of c from going negative: "cb" is 0 + 12 - 1 = 11. Only the
    // first b is a letter, so "bb" is 11 - 1 = 10.
    int value = CLASSES[letter] + 12;
    name.remove_prefix(1);
    for (; !name.empty() && (name[0] == '#' || name[0] == 'b'); name.remove_prefix(1))
        value += name[0] == '#' ? 1 : -1;
    return value % 12;
}

float ParsePitch(const RecipeLine& line, std::string_view name) {
    std::string_view rest = name;
    const auto pitchClass = TakePitchClass(rest);
    if (!pitchClass || rest.size() != 1 || !std::isdigit(rest[0]))
        line.Fail("not a note: " + std::string(name));
    // Octaves start at c, and c4 is 0 + 12 * 5 = 60, which puts a4 at the 69 that Note expects.
    return float(*pitchClass + 12 * (rest[0] - '0' + 1));
}

Key::Key(const RecipeLine& line) {
    static const Intervals SCALES{
        {"", {0, 2, 4, 5, 7, 9, 11}}, {"m", {0, 2, 3, 5, 7, 8, 10}}, {"dorian", {0, 2, 3, 5, 7, 9, 10}}};
    const std::string name = line.Text("key", "C");
    std::string_view rest = name;
    const auto root = TakePitchClass(rest);
    const auto scale = SCALES.find(rest);
    if (!root || scale == SCALES.end()) line.Fail("no key: " + name);
    for (const int step : scale->second) holds[size_t(*root + step) % 12] = true;
}

Chord::Chord(const RecipeLine& line, const std::string& name) {
    static const Intervals KINDS{{"", {0, 4, 7}},          {"m", {0, 3, 7}},      {"7", {0, 4, 7, 10}},
                                 {"maj7", {0, 4, 7, 11}},  {"m7", {0, 3, 7, 10}}, {"sus4", {0, 5, 7}},
                                 {"7sus4", {0, 5, 7, 10}}, {"sus2", {0, 2, 7}},   {"dim", {0, 3, 6}},
                                 {"m7b5", {0, 3, 6, 10}},  {"6", {0, 4, 7, 9}},   {"m6", {0, 3, 7, 9}},
                                 {"aug", {0, 4, 8}}};
    // Without a slash `low` is empty and the bass stays the root; "C/E" is cut into "C" and "/E".
    const size_t slash = std::min(name.find('/'), name.size());
    std::string_view kind = std::string_view(name).substr(0, slash),
                     low = std::string_view(name).substr(slash);
    const auto first = TakePitchClass(kind);
    const auto found = KINDS.find(kind);
    if (!first || found == KINDS.end()) line.Fail("no chord: " + name);
    root = bass = *first;
    tones = found->second;
    if (low.empty()) return;
    low.remove_prefix(1);
    const auto other = TakePitchClass(low);
    if (!other || !low.empty()) line.Fail("no chord: " + name);
    bass = *other;
}

// Steps start at 1, and each 7 are an octave: step 9 is step 2 one octave up. Odd steps within the
// octave take the chord's tones while it has them, so step 7 of a triad is left to the key.
int Chord::Step(int step, int from, const Key& key) const {
    const int octave = (step - 1) / 7, inOctave = (step - 1) % 7;
    const int start = Above(root, from) + 12 * octave;
    if (inOctave % 2 == 0 && size_t(inOctave / 2) < tones.size()) return start + tones[size_t(inOctave / 2)];
    constexpr int USUAL[] = {0, 2, 4, 5, 7, 9, 10}, OTHER[] = {0, 1, 3, 6, 8, 8, 11};
    // Over Em in C, step 2 would be f#, 4 + 2 = 6, which the key lacks, so it takes f, one half
    // tone above the root.
    return start + (key.holds[size_t(root + USUAL[inOctave]) % 12] ? USUAL : OTHER)[inOctave];
}

std::vector<int> Chord::Pitches(int from) const {
    std::vector<int> pitches;
    // Each tone moves on its own into the octave above `from`, so the root need not be lowest: C
    // from 64 gives 72, 64, 67, hence the sorting.
    for (const int tone : tones) pitches.push_back(Above(root + tone, from));
    std::ranges::sort(pitches);
    return pitches;
}
