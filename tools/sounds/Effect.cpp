/*
 * Renders the lines of an effect one after the other into a single sound, which they all add to. A
 * line plays notes of an instrument, speaks, or is itself a layer. The room comes after all lines
 * and before the end is closed or cut, so that its tail is part of what the loop or the cut works
 * on.
 */
#include "Effect.hpp"
#include "Filters.hpp"
#include "Harmony.hpp"
#include "Speech.hpp"

// "play Marimba c5 e5+g5 step=0.08": one word after the other.
static void PlayNotes(const RecipeLine& line, const Instruments& instruments, Note note, Sound& into) {
    const auto instrument = instruments.find(line.Word(1));
    if (instrument == instruments.end()) line.Fail("no instrument is called " + line.Word(1));
    const float step = line.Number("step", 0.1f), grow = line.Number("grow", 1);
    // Unless told otherwise, a note is let go just when the next word begins.
    note.length = line.Number("length", step);
    float time = line.Number("start", 0);
    // A rest also moves time and strength on: with step=0.1 and grow=0.5, the e5 in "c5 . e5"
    // starts at 0.2 s with 0.8 * 0.25 = 0.2.
    for (size_t i = 2; i < line.Count(); ++i, time += step, note.strength *= grow) {
        const std::string& word = line.Word(i);
        if (word == ".") continue;
        for (size_t from = 0; from < word.size();) {
            // Without a further plus this is the end of the word, and `from` then lands beyond it,
            // which ends the loop.
            const size_t plus = std::min(word.find('+', from), word.size());
            note.pitch = ParsePitch(line, std::string_view(word).substr(from, plus - from));
            ++note.seed;
            instrument->second.Play(note, into, Samples(time));
            from = plus + 1;
        }
    }
}

Sound PlayEffect(const RecipeLine& head, const std::vector<RecipeLine>& lines, const Instruments& instruments,
                 int variant) {
    // Variants differ by chance and by a little pitch, so that a repeated blow never sounds like a machine.
    constexpr float OFF[] = {0, -0.7f, 0.6f, -1.3f, 1.1f};
    // Variant 0 keeps the pitch as written; variant 7 takes entry 2 and is 0.6 half tones higher.
    const float tune = head.Number("tune", 0) + OFF[variant % 5];
    Sound sound;
    uint32_t seed = 100 + uint32_t(variant) * 1000;
    for (const RecipeLine& line : lines) {
        Note note{.tune = tune, .strength = line.Number("strength", 0.8f), .seed = ++seed};
        if (line.Word(0) == "play") {
            PlayNotes(line, instruments, note, sound);
            continue;
        }
        if (line.Word(0) == "say") {
            sound.Add(Speak(head, line, tune, seed), 0, 1, 1);
            continue;
        }
        note.pitch = ParsePitch(line, line.Text("note", "a4"));
        // Layer::Play shortens this to what the source itself lasts.
        note.length = line.Number("length", 10);   // most layers fade by themselves
        Layer(line).Play(note, sound, 0);
    }
    if (const float share = head.Number("room", 0.12f); share > 0) {
        const Room room{.seconds = head.Number("size", 0.7f), .highs = 4500, .delay = 0.006f};
        const Sound wet = room.Around(sound);
        sound.Add(wet, 0, share, share);
    }
    if (const float loop = head.Number("loop", 0); loop > 0)
        sound.CloseLoop(Samples(loop));
    else
        sound.CutSilence();
    return sound;
}
