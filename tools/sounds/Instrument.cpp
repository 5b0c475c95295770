/*
 * Turns notes into samples. A layer works out the frequencies over time, lets its source play
 * them, filters the result and adds it, shaped by the envelope and placed between left and right,
 * to a sound that others may already have written to. An instrument hands each note to its layers
 * and recordings with a common gain, which Calibrate finds by playing and measuring a note. Slow
 * changes are computed once every STEP samples.
 */
#include "Instrument.hpp"
#include "Filters.hpp"
#include <algorithm>
#include <cmath>

constexpr float TAU = 2 * float(M_PI);
constexpr float DRIFT = 0.02f;   // half tones that a note may be off

static float Item(const RecipeLine& line, const char* name, size_t index, float otherwise) {
    const std::vector<float> values = line.Numbers(name);
    return index < values.size() ? values[index] : otherwise;
}

// `to` falls back on `from`, which must therefore be declared before it. A single number thus
// stands still.
Layer::Move::Move(const RecipeLine& line, const char* name)
    : from(Item(line, name, 0, 0)), to(Item(line, name, 1, from)), seconds(Item(line, name, 2, 0.1f)) {}

// 1 at the start and 0.37 after `seconds`; the minimum avoids a division by zero.
float Layer::Move::Share(float time) const { return std::exp(-time / std::max(seconds, 1e-4f)); }

// The source and the band must be set up first, because the defaults for attack, release and q
// depend on them.
Layer::Layer(const RecipeLine& line)
    : source(Source::Make(line)), sweep(line, "sweep"), low(line, "low"), band(line, "band") {
    level = line.Number("level", 1);
    pan = line.Number("pan", 0);
    width = line.Number("width", 0);
    start = line.Number("start", 0);
    hertz = line.Number("hertz", 0);
    tune = line.Number("tune", 0);
    vibrato = Item(line, "vibrato", 0, 0);
    vibratoRate = Item(line, "vibrato", 1, 5.5f);
    vibratoDelay = Item(line, "vibrato", 2, 0.25f);
    attack = line.Number("attack", source->Rings() ? 0.0005f : 0.004f);
    hold = line.Number("hold", 0);
    decay = line.Number("decay", 0);
    sustain = line.Number("sustain", 0);
    release = line.Number("release", source->Rings() ? 3 : 0.08f);
    high = line.Number("high", 0);
    q = line.Number("q", band.from > 0 ? 1.2f : 0.707f);
    drive = line.Number("drive", 0);
    peaks = line.Numbers("peaks");
    if (peaks.size() % 3) line.Fail("a peak has three numbers: Hz, decibels, sharpness");
}

// The release multiplies whatever the envelope has reached, so a note let go during its attack
// does not jump. Halfway through the release 0.5^3 = 0.125 is left. An attack of 0 skips the
// division by it.
float Layer::Envelope(float time, float length) const {
    float value = 1;
    if (time < attack) {
        const float x = time / attack;
        value = x * x * (3 - 2 * x);
    } else if (decay > 0 && time > attack + hold) {
        value = sustain + (1 - sustain) * std::exp(-(time - attack - hold) / decay);
    }
    if (time > length) {
        const float left = 1 - (time - length) / release;
        value *= left > 0 ? left * left * left : 0;
    }
    return value;
}

void Layer::Filter(const Voice& voice, std::vector<float>& samples) const {
    // Values below 40 are multiples of the note's frequency, taken at its end, when a sweep has
    // mostly settled: 4 means 1760 Hz for a steady a4, but 800 means 800 Hz.
    const auto cutoff = [&](float value) { return value < 40 ? value * voice.frequency.back() : value; };
    // A strength of 0.8 leaves the filters as written; 1 opens them by 2^0.3 = 1.23. High and
    // peaks are not affected.
    const float brightness = std::exp2(1.5f * (voice.strength - 0.8f));
    const auto sweepThrough = [&](const Move& move, auto&& filter) {
        SweptFilter swept;
        const float from = cutoff(move.from) * brightness, to = cutoff(move.to) * brightness;
        for (size_t i = 0; i < samples.size(); ++i) {
            // Moves by equal ratios, as pitch is heard: from 4000 to 1000 Hz, the point with half
            // the share left is 2000 Hz.
            if (i % STEP == 0) swept.Set(to * std::pow(from / to, move.Share(float(i) / RATE)), q);
            samples[i] = filter(swept, samples[i]);
        }
    };
    if (low.from > 0) sweepThrough(low, [](SweptFilter& f, float s) { return f.LowPass(s); });
    if (band.from > 0) sweepThrough(band, [](SweptFilter& f, float s) { return f.BandPass(s); });
    if (high > 0) Biquad::HighPass(cutoff(high)).Run(samples);
    for (size_t i = 0; i < peaks.size(); i += 3)
        Biquad::Peak(peaks[i], peaks[i + 1], peaks[i + 2]).Run(samples);
}

std::vector<float> Layer::Frequencies(const Note& note, float base, float drifted, size_t count) const {
    std::vector<float> frequencies(count);
    for (size_t k = 0; k < count; ++k) {
        const float time = float(k * STEP) / RATE;
        // Vibrato fades in over 0.3 s once its delay has passed; cents become half tones here.
        const float shaken = std::clamp((time - vibratoDelay) / 0.3f, 0.0f, 1.0f) * vibrato / 100;
        const float tones = note.tune + tune + drifted + std::lerp(sweep.to, sweep.from, sweep.Share(time)) +
                            shaken * std::sin(TAU * vibratoRate * time);
        frequencies[k] = base * std::exp2(tones / 12);
    }
    return frequencies;
}

void Layer::Play(const Note& note, Sound& into, size_t at, float factor) const {
    // A fixed hertz ignores the note's pitch, but tune, sweep and vibrato still apply to it.
    const float base = hertz > 0 ? hertz : 440 * std::exp2((note.pitch - 69) / 12);
    float seconds = std::min(note.length + release, source->Seconds(base));
    // After 8 decays e^-8 = 0.0003 is left, so the rest need not be computed.
    if (decay > 0 && sustain <= 0) seconds = std::min(seconds, attack + hold + 8 * decay);
    const size_t length = Samples(seconds);
    at += Samples(start);
    if (at + length > into.Length()) into.Resize(at + length);

    Voice voice;
    voice.strength = note.strength;
    // Chance comes from the note's seed alone, so the same recipe gives the same sound each time.
    voice.random.seed(note.seed * 7919 + 17);
    voice.random.discard(3);
    voice.frequency = Frequencies(note, base, DRIFT * voice.Noise(), length / STEP + 1);

    // The recipe's level holds at a strength of 0.8; half of that gives 0.5^1.4 = 0.38.
    const float gain = factor * level * std::pow(note.strength / 0.8f, 1.4f);
    std::vector<float> samples;
    // With a width the sound is played twice, a little unlike, to the left and right of its place.
    for (const float side : width > 0 ? std::vector{-width, width} : std::vector{0.0f}) {
        // The voice is not set up anew for the second side, so its random numbers go on from where
        // the first side left them.
        samples.assign(length, 0.0f);
        source->Play(voice, samples);
        Filter(voice, samples);
        // Sine and cosine keep the power equal wherever the sound is placed. In the middle both
        // are 0.707, and the factor 1.414 for a single sound brings each side back to 1.
        const float angle = (std::clamp(pan + side, -1.0f, 1.0f) + 1) * float(M_PI) / 4;
        const float share = gain * (side == 0 ? 1.414f : 1.0f);
        const float left = share * std::cos(angle), right = share * std::sin(angle);
        float envelope = Envelope(0, note.length), step = 0;
        for (size_t i = 0; i < length; ++i) {
            // Aims from the value reached to the exact one a STEP later, so rounding errors do not
            // pile up.
            if (i % STEP == 0) step = (Envelope(float(i + STEP) / RATE, note.length) - envelope) / STEP;
            float s = samples[i] * envelope;
            envelope += step;
            // Applied after the envelope, so a note gets cleaner as it fades. The divisor keeps 1
            // at 1.
            if (drive > 0) s = std::tanh(s * (1 + drive)) / std::tanh(1 + drive);
            into.left[at + i] += left * s;
            into.right[at + i] += right * s;
        }
    }
}

void Instrument::Add(const RecipeLine& line) {
    if (line.Word(0) == "recorded")
        recordings.emplace_back(line);
    else
        layers.emplace_back(line);
}

void Instrument::Play(Note note, Sound& into, size_t at) const {
    note.strength = std::clamp(note.strength, 0.05f, 1.0f);
    for (const Layer& layer : layers) {
        // Gives each layer its own chance, or layers with equal sources would move together.
        note.seed = note.seed * 31 + 7;
        layer.Play(note, into, at, gain);
    }
    for (const Recorded& recording : recordings) recording.Play(note, into, at, gain);
}

// Belongs after the last Add, and only once: Play already applies the gain, so the measurement is
// right only while that is still 1.
void Instrument::Calibrate() {
    constexpr float LOUDNESS = -20;
    Sound sound;
    Play({.pitch = middle, .length = 0.4f}, sound, 0);
    gain = FromDecibels(LOUDNESS - LoudestMoment(sound));
}
