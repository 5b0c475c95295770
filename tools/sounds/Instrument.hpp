#pragma once
#include "../common/RecipeLine.hpp"
#include "Sound.hpp"
#include <cstdint>
#include <functional>
#include <memory>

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
    struct Voice;
    using Source = std::function<void(const Voice& voice, std::vector<float>& out)>;
    Source MakeSource(const RecipeLine& line) const;
    void Filter(const Voice& voice, std::vector<float>& samples) const;
    float Envelope(float time, float length) const;
    // A cutoff below 40 is a multiple of the note's own frequency.
    static float Cutoff(float value, const Voice& voice);

    // How long the source rings by itself; longer than any note if it does not fade.
    float Ringing(float frequency) const;

    Source source;
    float ringing, ringingReference, shorter;   // seconds at that frequency, and how much less above it
    float level, pan, width, start, fixedFrequency, tune, drift, touch;
    float attack, hold, decay, sustain, release;
    float sweep, sweepTime, slide, vibrato, vibratoRate, vibratoDelay;
    float low, lowEnd, lowTime, lowQ, high, band, bandEnd, bandTime, bandQ, drive;
    std::vector<float> peaks;
    bool stereo;
};

// Layers that sound together.
class Instrument {
public:
    explicit Instrument(float middle) : middle(middle) {}
    void AddLayer(const RecipeLine& line) { layers.emplace_back(line); }
    void Calibrate();   // makes its middle note as loud as that of all others
    void Play(Note note, Sound& into, size_t at) const;

private:
    std::vector<Layer> layers;
    float middle, gain = 1;
};
