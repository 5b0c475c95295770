#include "Recorded.hpp"
#include "Instrument.hpp"
#include <cmath>
#include <cstdio>
#include <fluidsynth.h>
#include <memory>
#include <stdexcept>
#include <utility>

constexpr const char* SOUND_FONT = "/usr/share/sounds/sf3/MuseScore_General_Lite.sf3";
constexpr int CHANNEL = 0;
constexpr int REACH = 24;      // half tones that a note can be bent up or down
constexpr size_t BLOCK = 64;   // samples that the synthesizer makes at once: notes begin and end with one

using Settings = std::unique_ptr<fluid_settings_t, decltype([](auto* s) { delete_fluid_settings(s); })>;
using Synth = std::unique_ptr<fluid_synth_t, decltype([](auto* s) { delete_fluid_synth(s); })>;

// Each thread has its own, made for its first note. They share the samples.
struct Synthesizer {
    Synthesizer() {
        // Neither reverb nor chorus: tunes and effects have their own rooms. Only what is played is read.
        fluid_settings_setnum(settings.get(), "synth.sample-rate", RATE);
        fluid_settings_setint(settings.get(), "synth.reverb.active", 0);
        fluid_settings_setint(settings.get(), "synth.chorus.active", 0);
        fluid_settings_setint(settings.get(), "synth.dynamic-sample-loading", 1);
        synth.reset(new_fluid_synth(settings.get()));
        font = fluid_synth_sfload(synth.get(), SOUND_FONT, 0);
        if (font == FLUID_FAILED) throw std::runtime_error(std::string("cannot load ") + SOUND_FONT);
        fluid_synth_pitch_wheel_sens(synth.get(), CHANNEL, REACH);
    }

    Settings settings{new_fluid_settings()};
    Synth synth;
    int font = 0;
};

Recorded::Recorded(const RecipeLine& line) : key(int(line.Number("key", 0))) {
    const int numbers = std::sscanf(line.Text("program").c_str(), "%d:%d", &bank, &program);
    if (numbers < 1) line.Fail("no program to play");
    if (numbers == 1) program = std::exchange(bank, 0);
}

void Recorded::Play(const Note& note, Sound& into, size_t at, float gain) const {
    static thread_local Synthesizer synthesizer;
    fluid_synth_t* synth = synthesizer.synth.get();
    const int font = synthesizer.font;
    fluid_synth_pin_preset(synth, font, bank, program);   // else it would be read again after each other one
    if (fluid_synth_program_select(synth, CHANNEL, font, bank, program) == FLUID_FAILED)
        throw std::runtime_error("nobody recorded program " + std::to_string(bank) + ':' +
                                 std::to_string(program));

    const float pitch = note.pitch + note.tune;
    const int struck = key > 0 ? key : int(std::lround(pitch));
    const float bend = key > 0 ? note.tune : pitch - float(struck);
    fluid_synth_pitch_bend(synth, CHANNEL, 8192 + int(std::lround(bend / REACH * 8192)));
    // Its loudness goes with the square of this.
    fluid_synth_noteon(synth, CHANNEL, struck, int(std::lround(127 * std::pow(note.strength, 0.7f))));

    Sound played;
    const auto listen = [&](size_t length) {
        const size_t from = played.Length();
        played.Resize(from + length);
        float *left = &played.left[from], *right = &played.right[from];
        fluid_synth_write_float(synth, int(length), left, 0, 1, right, 0, 1);
    };
    listen((Samples(note.length) / BLOCK + 1) * BLOCK);
    fluid_synth_noteoff(synth, CHANNEL, struck);
    while (fluid_synth_get_active_voice_count(synth) > 0) listen(RATE / 10 / BLOCK * BLOCK);
    into.Add(played, at, gain, gain);
}
