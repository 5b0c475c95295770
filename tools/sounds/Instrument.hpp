#pragma once
#include "Recorded.hpp"
#include "Source.hpp"
#include <cstdint>

struct Note {
    float pitch = 69;        // half tones, 69 = a4 = 440 Hz; drums have their own
    float tune = 0;          // half tones, added for everything
    float length = 0.25f;    // seconds until it is let go
    float strength = 0.8f;   // 0 to 1: also changes the colour
    uint32_t seed = 1;       // no two notes sound quite the same
};

// One source of sound with its envelope and filters. The README of assets/sounds lists the words of its line.
class Layer {
public:
    explicit Layer(const RecipeLine& line);
    void Play(const Note& note, Sound& into, size_t at, float factor = 1) const;

private:
    // From one value to another, most of the way within `seconds`.
    struct Move {
        Move(const RecipeLine& line, const char* name);
        float Share(float time) const;   // of `from` that is left
        float from, to, seconds;
    };
    std::vector<float> Frequencies(const Note& note, float base, float drifted, size_t count) const;
    float Envelope(float time, float length) const;
    void Filter(const Voice& voice, std::vector<float>& samples) const;

    std::unique_ptr<Source> source;
    float level, pan, width, start;
    float hertz, tune;                             // 0 Hz: the note's pitch; half tones
    float vibrato, vibratoRate, vibratoDelay;      // cents, per second, seconds
    float attack, hold, decay, sustain, release;   // seconds, but for the level that is sustained
    Move sweep, low, band;                         // half tones, Hz, Hz
    float high, q, drive;
    std::vector<float> peaks;
};

// Layers that sound together, or recordings.
class Instrument {
public:
    explicit Instrument(float middle) : middle(middle) {}
    void Add(const RecipeLine& line);
    void Calibrate();   // makes its middle note as loud as that of all others
    void Play(Note note, Sound& into, size_t at) const;

private:
    std::vector<Layer> layers;
    std::vector<Recorded> recordings;
    float middle, gain = 1;
};
