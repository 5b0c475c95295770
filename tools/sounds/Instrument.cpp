#include "Instrument.hpp"
#include "Filters.hpp"
#include <algorithm>
#include <array>
#include <cmath>
#include <random>

constexpr size_t STEP = 16;   // samples between two looks at pitch and filters
constexpr float TAU = 2 * float(M_PI);
constexpr float SILENT = 1e-4f;

struct Layer::Voice {
    std::vector<float> frequency;   // one per STEP samples
    float strength;
    mutable std::minstd_rand random;

    float Noise() const { return float(random()) / float(std::minstd_rand::max()) * 2 - 1; }
};

// A wave of any harmonics, with as many of them as its pitch leaves room for.
class Wave {
public:
    explicit Wave(const std::vector<float>& harmonics) {
        for (size_t octave = 0; octave < tables.size(); ++octave) {
            const float highest = LOWEST * float(2 << octave);
            const size_t count = std::min(harmonics.size(), size_t(std::max(1.0f, 19000 / highest)));
            std::vector<float>& table = tables[octave];
            table.resize(SIZE + 1);
            for (size_t k = 0; k < count; ++k) {
                if (harmonics[k] == 0) continue;
                for (size_t i = 0; i <= SIZE; ++i) table[i] += harmonics[k] * Sine((i * (k + 1)) % SIZE);
            }
        }
    }
    const float* TableFor(float frequency) const {
        const int octave = int(std::log2(std::max(frequency / LOWEST, 1.0f)));
        return tables[size_t(std::min(octave, int(tables.size()) - 1))].data();
    }
    static float Read(const float* table, float phase) {
        const float at = phase * SIZE;
        const auto i = size_t(at);
        return table[i] + (at - float(i)) * (table[i + 1] - table[i]);
    }

private:
    static constexpr size_t SIZE = 2048;
    static constexpr float LOWEST = 27.5f;
    static float Sine(size_t i) {
        static const std::vector<float> sine = [] {
            std::vector<float> values(SIZE);
            for (size_t k = 0; k < SIZE; ++k) values[k] = std::sin(TAU * float(k) / SIZE);
            return values;
        }();
        return sine[i];
    }
    std::array<std::vector<float>, 9> tables;
};

static std::vector<float> Harmonics(const RecipeLine& line) {
    const std::string shape = line.Text("shape", "sine");
    if (std::vector<float> own = line.Numbers("harmonics"); !own.empty()) return own;
    if (shape == "sine") return {1};
    std::vector<float> harmonics;
    for (int n = 1; n <= 200; ++n) {
        const float odd = n % 2 ? 1.0f : 0.0f, f = float(n);
        if (shape == "saw")
            harmonics.push_back(0.6f / f);
        else if (shape == "square")
            harmonics.push_back(odd / f);
        else if (shape == "triangle")
            harmonics.push_back(odd * (n % 4 == 1 ? 1.0f : -1.0f) / (f * f));
        else if (shape == "pulse")
            harmonics.push_back(0.7f * std::sin(float(M_PI) * f * line.Number("pulse", 0.25f)) / f);
        else
            line.Fail("no wave is called " + shape);
    }
    return harmonics;
}

Layer::Source Layer::MakeSource(const RecipeLine& line) const {
    const std::string kind = line.Word(0);
    if (kind == "tone") {
        // Several voices, each a little off: an ensemble.
        const auto wave = std::make_shared<Wave>(Harmonics(line));
        const int voices = int(line.Number("voices", 1));
        const float spread = line.Number("spread", 12);   // cents between the outermost
        return [=](const Voice& voice, std::vector<float>& out) {
            for (int v = 0; v < voices; ++v) {
                const float place = voices > 1 ? float(v) / float(voices - 1) - 0.5f : 0;
                const float detune =
                    std::exp2((place + (voices > 1 ? 0.1f * voice.Noise() : 0)) * spread / 1200);
                float phase = voices > 1 ? std::abs(voice.Noise()) * 0.999f : 0;
                const float gain = 1 / std::sqrt(float(voices));
                const float* table = wave->TableFor(voice.frequency[0]);
                for (size_t i = 0; i < out.size(); ++i) {
                    out[i] += gain * Wave::Read(table, phase);
                    phase += voice.frequency[i / STEP] * detune / RATE;
                    phase -= std::floor(phase);
                }
            }
        };
    }
    if (kind == "fm") {
        const float ratio = line.Number("ratio", 1), rest = line.Number("rest", 0);
        const float index = line.Number("index", 2), fade = line.Number("fade", 0.2f);
        return [=](const Voice& voice, std::vector<float>& out) {
            float carrier = 0, modulator = 0, depth = index * (0.4f + 0.75f * voice.strength);
            const float fall = std::exp(-1 / (fade * RATE));
            for (size_t i = 0; i < out.size(); ++i) {
                out[i] = std::sin(TAU * carrier + (rest + depth) * std::sin(TAU * modulator));
                depth *= fall;
                const float step = voice.frequency[i / STEP] / RATE;
                carrier += step, modulator += step * ratio;
                carrier -= std::floor(carrier), modulator -= std::floor(modulator);
            }
        };
    }
    if (kind == "struck") {
        // Modes of a bar, bell or skin: ratio, level and seconds to a thousandth, three numbers each.
        const std::vector<float> modes = line.Numbers("modes");
        if (modes.empty() || modes.size() % 3) line.Fail("a mode has three numbers: ratio, level, seconds");
        const float shorter = line.Number("shorter", 0.5f);   // how much faster high notes fade
        const float beat = line.Number("beat", 0);            // Hz between the two halves of a mode
        return [=](const Voice& voice, std::vector<float>& out) {
            const float pitchFactor =
                std::pow(440 / std::clamp(voice.frequency.back(), 60.0f, 4000.0f), shorter);
            for (size_t m = 0; m < modes.size(); m += 3) {
                // A soft blow wakes the high modes less.
                const float level = modes[m + 1] * std::pow(voice.strength / 0.8f, 0.35f * float(m / 3));
                const float fall = std::pow(0.001f, 1 / (modes[m + 2] * pitchFactor * RATE));
                for (int half = 0; half < (beat > 0 ? 2 : 1); ++half) {
                    float amplitude = beat > 0 ? level / 2 : level, phase = 0;
                    for (size_t i = 0; i < out.size() && amplitude > SILENT * 0.1f; i += STEP) {
                        const float f = voice.frequency[i / STEP] * modes[m] + (half ? beat : -beat) / 2;
                        if (f > 0.45f * RATE) break;
                        // One rotation per sample in place of a sine.
                        const float turn = TAU * f / RATE, c = std::cos(turn) * fall,
                                    s = std::sin(turn) * fall;
                        float x = amplitude * std::cos(phase), y = amplitude * std::sin(phase);
                        for (size_t k = i; k < std::min(i + STEP, out.size()); ++k) {
                            out[k] += y;
                            const float next = x * c - y * s;
                            y = x * s + y * c;
                            x = next;
                        }
                        phase = std::fmod(phase + turn * STEP, TAU);
                        amplitude *= std::pow(fall, float(STEP));
                    }
                }
            }
        };
    }
    if (kind == "pluck") {
        const float seconds = line.Number("seconds", 2), bright = line.Number("bright", 0.5f);
        const float place = line.Number("place", 0.2f);   // where it is plucked, as a share of the string
        return [=](const Voice& voice, std::vector<float>& out) {
            const float frequency = voice.frequency[std::min<size_t>(voice.frequency.size() - 1, 40)];
            const float period = RATE / frequency;
            // The damping filter delays by itself; the rest of the period is the string and a fraction of a
            // sample.
            const float dull = 0.5f * (1 - std::clamp(bright, 0.0f, 1.0f));
            const auto whole = size_t(std::max(2.0f, period - dull - 0.2f));
            const float rest = period - dull - float(whole), allpass = (1 - rest) / (1 + rest);
            const float fall = std::pow(0.001f, 1 / (frequency * seconds * std::pow(220 / frequency, 0.4f)));

            std::vector<float> string(whole);
            float smooth = 0;
            const float soft = std::clamp(1.15f - bright * (0.4f + 0.7f * voice.strength), 0.02f, 0.95f);
            for (float& s : string) s = smooth = soft * smooth + (1 - soft) * voice.Noise();
            const std::vector<float> plain = string;
            const size_t notch = std::max<size_t>(1, size_t(place * float(whole)));
            float mean = 0, power = 1e-9f;
            for (size_t i = 0; i < whole; ++i)
                mean += (string[i] -= plain[(i + whole - notch) % whole]) / float(whole);
            for (float& s : string) s -= mean, power += s * s / float(whole);
            for (float& s : string) s *= 0.3f / std::sqrt(power);

            size_t at = 0;
            float before = 0, in = 0, outBefore = 0;
            for (float& sample : out) {
                const float now = string[at];
                const float damped = fall * ((1 - dull) * now + dull * before);
                before = now;
                const float passed = allpass * damped + in - allpass * outBefore;
                in = damped, outBefore = passed;
                sample = now;
                string[at] = passed;
                if (++at == whole) at = 0;
            }
        };
    }
    if (kind == "noise") {
        const float grains = line.Number("grains", 0);   // single clicks per second in place of a steady hiss
        return [=](const Voice& voice, std::vector<float>& out) {
            for (float& s : out)
                s = grains == 0 || std::abs(voice.Noise()) < grains / RATE
                        ? voice.Noise() * (grains ? 4.0f : 1.0f)
                        : 0;
        };
    }
    line.Fail("no source of sound is called " + kind);
}

// "START,END,SECONDS": from the first value to the second one.
static void ReadMove(const RecipeLine& line, const char* name, float& start, float& end, float& seconds) {
    const std::vector<float> values = line.Numbers(name);
    start = values.empty() ? 0 : values[0];
    end = values.size() > 1 ? values[1] : start;
    seconds = values.size() > 2 ? values[2] : 0.1f;
}

Layer::Layer(const RecipeLine& line) : source(MakeSource(line)) {
    ringing = 1000, ringingReference = 440, shorter = 0;
    if (line.Word(0) == "struck") {
        ringing = 0, shorter = line.Number("shorter", 0.5f);
        const std::vector<float> modes = line.Numbers("modes");
        for (size_t i = 2; i < modes.size(); i += 3) ringing = std::max(ringing, modes[i]);
    } else if (line.Word(0) == "pluck") {
        ringing = line.Number("seconds", 2), ringingReference = 220, shorter = 0.4f;
    }
    level = line.Number("level", 1);
    pan = line.Number("pan", 0);
    width = line.Number("width", 0);
    stereo = width > 0;
    start = line.Number("start", 0);
    fixedFrequency = line.Number("hertz", 0);
    tune = line.Number("tune", 0);
    drift = line.Number("drift", 2);
    touch = line.Number("touch", 1);
    const bool rings = line.Word(0) == "struck" || line.Word(0) == "pluck";
    attack = line.Number("attack", rings ? 0.0005f : 0.004f);
    hold = line.Number("hold", 0);
    decay = line.Number("decay", 0);
    sustain = line.Number("sustain", 0);
    release = line.Number("release", rings ? 3 : 0.08f);
    ReadMove(line, "sweep", sweep, slide, sweepTime);           // half tones
    const std::vector<float> shake = line.Numbers("vibrato");   // cents, per second, seconds until it begins
    vibrato = shake.empty() ? 0 : shake[0];
    vibratoRate = shake.size() > 1 ? shake[1] : 5.5f;
    vibratoDelay = shake.size() > 2 ? shake[2] : 0.25f;
    ReadMove(line, "low", low, lowEnd, lowTime);
    ReadMove(line, "band", band, bandEnd, bandTime);
    lowQ = line.Number("q", 0.707f);
    bandQ = line.Number("q", 1.2f);
    high = line.Number("high", 0);
    drive = line.Number("drive", 0);
    peaks = line.Numbers("peaks");
    if (peaks.size() % 3) line.Fail("a peak has three numbers: Hz, decibels, sharpness");
}

float Layer::Ringing(float frequency) const {
    return 1.3f * ringing * std::pow(ringingReference / std::clamp(frequency, 60.0f, 4000.0f), shorter);
}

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

float Layer::Cutoff(float value, const Voice& voice) {
    return value < 40 ? value * voice.frequency.back() : value;
}

void Layer::Filter(const Voice& voice, std::vector<float>& samples) const {
    const float brightness = std::exp2(touch * 1.5f * (voice.strength - 0.8f));
    const auto sweepThrough = [&](float from, float to, float seconds, float q, auto&& filter) {
        SweptFilter swept;
        from = Cutoff(from, voice) * brightness, to = Cutoff(to, voice) * brightness;
        for (size_t i = 0; i < samples.size(); ++i) {
            if (i % STEP == 0) {
                const float share = std::exp(-float(i) / RATE / std::max(seconds, 1e-4f));
                swept.Set(to * std::pow(from / to, share), q);
            }
            samples[i] = filter(swept, samples[i]);
        }
    };
    if (low > 0)
        sweepThrough(low, lowEnd, lowTime, lowQ, [](SweptFilter& f, float s) { return f.LowPass(s); });
    if (band > 0)
        sweepThrough(band, bandEnd, bandTime, bandQ, [](SweptFilter& f, float s) { return f.BandPass(s); });
    if (high > 0) Biquad::HighPass(Cutoff(high, voice)).Run(samples);
    for (size_t i = 0; i < peaks.size(); i += 3)
        Biquad::Peak(peaks[i], peaks[i + 1], peaks[i + 2]).Run(samples);
}

void Layer::Play(const Note& note, Sound& into, size_t at, float factor) const {
    at += Samples(start);
    float seconds = note.length + release;
    if (decay > 0 && sustain <= 0) seconds = std::min(seconds, attack + hold + 8 * decay);
    const float base = fixedFrequency > 0 ? fixedFrequency : 440 * std::exp2((note.pitch - 69) / 12);
    seconds = std::min(seconds, Ringing(base));
    const size_t length = Samples(seconds);
    if (at + length > into.Length()) into.Resize(at + length);

    Voice voice;
    voice.strength = note.strength;
    voice.random.seed(note.seed * 7919 + 17);
    voice.random.discard(3);
    const float offset = note.tune + tune + drift * voice.Noise() / 100;
    voice.frequency.resize(length / STEP + 1);
    for (size_t k = 0; k < voice.frequency.size(); ++k) {
        const float time = float(k * STEP) / RATE;
        const float shaken = std::clamp((time - vibratoDelay) / 0.3f, 0.0f, 1.0f) * vibrato / 100;
        const float tones = offset + slide + (sweep - slide) * std::exp(-time / std::max(sweepTime, 1e-4f)) +
                            shaken * std::sin(TAU * vibratoRate * time);
        voice.frequency[k] = base * std::exp2(tones / 12);
    }

    const float gain = factor * level * std::pow(note.strength / 0.8f, 1.4f);
    std::vector<float> samples;
    for (int side = 0; side < (stereo ? 2 : 1); ++side) {
        samples.assign(length, 0.0f);
        source(voice, samples);
        Filter(voice, samples);
        // Two unlike sides lie apart by `width`; a single one lies where `pan` says.
        const float place = stereo ? pan + (side ? width : -width) : pan;
        const float angle = (std::clamp(place, -1.0f, 1.0f) + 1) * float(M_PI) / 4;
        const float share = stereo ? 1 : 1.414f;
        const float left = gain * share * std::cos(angle), right = gain * share * std::sin(angle);
        float envelope = Envelope(0, note.length), step = 0;
        for (size_t i = 0; i < length; ++i) {
            if (i % STEP == 0) step = (Envelope(float(i + STEP) / RATE, note.length) - envelope) / STEP;
            float s = samples[i] * envelope;
            envelope += step;
            if (drive > 0) s = std::tanh(s * (1 + drive)) / std::tanh(1 + drive);
            into.left[at + i] += left * s;
            into.right[at + i] += right * s;
        }
    }
}

void Instrument::Play(Note note, Sound& into, size_t at) const {
    note.strength = std::clamp(note.strength, 0.05f, 1.0f);
    for (const Layer& layer : layers) {
        note.seed = note.seed * 31 + 7;
        layer.Play(note, into, at, gain);
    }
}

void Instrument::Calibrate() {
    constexpr float LOUDNESS = -20;
    Sound sound;
    Play({.pitch = middle, .length = 0.4f}, sound, 0);
    gain = FromDecibels(LOUDNESS - LoudestMoment(sound));
}
