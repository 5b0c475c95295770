#pragma once
#include "Sound.hpp"

// Two poles and two zeros, by the usual formulas for equalisers.
class Biquad {
public:
    static Biquad LowPass(float frequency, float q = 0.707f);
    static Biquad HighPass(float frequency, float q = 0.707f);
    static Biquad BandPass(float frequency, float q);   // 0 dB in the middle
    static Biquad Peak(float frequency, float decibels, float q);
    static Biquad HighShelf(float frequency, float decibels);

    float Next(float in) {
        const float out = b0 * in + s1;
        s1 = b1 * in - a1 * out + s2;
        s2 = b2 * in - a2 * out;
        return out;
    }
    void Run(std::vector<float>& samples) {
        for (float& s : samples) s = Next(s);
    }

private:
    Biquad(double b0, double b1, double b2, double a0, double a1, double a2);
    float b0, b1, b2, a1, a2, s1 = 0, s2 = 0;
};

// A resonant filter whose frequency may move while it runs.
class SweptFilter {
public:
    void Set(float frequency, float q);
    float LowPass(float in) { return Step(in), low; }
    float HighPass(float in) { return Step(in), in - damping * band - low; }
    float BandPass(float in) { return Step(in), damping * band; }

private:
    void Step(float in);
    float g = 0, damping = 1, scale = 0, band = 0, low = 0, s1 = 0, s2 = 0;
};

// The sound of a room around what is sent into it.
struct Room {
    float seconds = 1.2f;                   // until it has faded by 60 dB
    float highs = 5000;                     // above that it fades faster
    float delay = 0.012f;                   // before the first reflection
    Sound Around(const Sound& dry) const;   // longer than `dry` by its own time
};

// Loudness as heard, in LUFS: of the whole, or of its loudest moment for short sounds.
float Loudness(const Sound& sound);
float LoudestMoment(const Sound& sound);

// Keeps every peak below the ceiling, by turning down the few milliseconds around it. A loop is treated as a ring.
void Limit(Sound& sound, float ceiling, bool loop);
// Brings loud and quiet passages a little closer together.
void Compress(Sound& sound, float threshold, float ratio, bool loop);
// Rounds off what goes beyond half the ceiling, which a blow stands better than being turned down.
void Saturate(Sound& sound, float ceiling);
