/*
 * Makes the raw sound of a note in one of five ways, chosen by the first word of a recipe line.
 * Constructors only read settings and prepare tables; whatever changes during a note lives in Play
 * or in the Voice, so one source can serve many notes. Play adds to `out`, and the waves and
 * struck modes look up a pitch for each STEP samples of it, so `frequency` has to reach as far as
 * `out`. Chance comes from the Voice, so the same seed repeats the same note.
 */
#include "Source.hpp"
#include <algorithm>
#include <array>
#include <cmath>

constexpr float TAU = 2 * float(M_PI);

// One period of any harmonics, with as many of them as its pitch leaves room for.
class Wave {
public:
    explicit Wave(const std::vector<float>& harmonics) {
        for (size_t octave = 0; octave < tables.size(); ++octave) {
            // Each table serves one octave and is filled for its upper end. 440 Hz falls into
            // table 4, which reaches up to 880 Hz and so gets 19000 / 880 = 21 harmonics. More
            // would pass half the sample rate for high notes and fold back as false tones.
            const float highest = LOWEST * float(2 << octave);
            const size_t count = std::min(harmonics.size(), size_t(std::max(1.0f, 19000 / highest)));
            std::vector<float>& table = tables[octave];
            // The extra point repeats the first, so that Read can look one ahead without wrapping.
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
    // Phase has to be at least 0 and below 1; at 1 the second point would lie beyond the table.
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

// Numbers of its own win over a shape. A triangle has only odd harmonics with changing signs: 1,
// 0, -1/9, 0, 1/25.
static std::vector<float> Harmonics(const RecipeLine& line) {
    if (std::vector<float> own = line.Numbers("harmonics"); !own.empty()) return own;
    const std::string shape = line.Text("shape", "sine");
    if (shape == "sine") return {1};
    std::vector<float> harmonics;
    for (int n = 1; n <= 200; ++n) {
        const auto f = float(n);
        if (shape == "saw")
            harmonics.push_back(0.6f / f);
        else if (shape == "triangle")
            harmonics.push_back(n % 2 ? (n % 4 == 1 ? 1.0f : -1.0f) / (f * f) : 0);
        else
            line.Fail("no wave is called " + shape);
    }
    return harmonics;
}

// A steady wave; several voices, each a little off, are an ensemble.
class Tone : public Source {
public:
    explicit Tone(const RecipeLine& line)
        : wave(Harmonics(line)), voices(int(line.Number("voices", 1))), spread(line.Number("spread", 12)) {}

    void Play(Voice& voice, std::vector<float>& out) const override {
        // Chosen once, by the first pitch. From the top of an octave a note can climb about four
        // half tones before its highest harmonics pass half the sample rate.
        const float* table = wave.TableFor(voice.frequency[0]);
        // Voices out of step add up in power rather than in height, so four of them play at half
        // strength each.
        const float gain = 1 / std::sqrt(float(voices));
        for (int v = 0; v < voices; ++v) {
            float detune = 1, phase = 0;
            if (voices > 1) {
                // From -0.5 to 0.5 across the voices, with a little chance. A spread of 12 puts
                // the outermost 6 cents off, give or take 1.2.
                const float place = float(v) / float(voices - 1) - 0.5f + 0.1f * voice.Noise();
                detune = std::exp2(place * spread / 1200);
                // Voices that began together would start with a common peak. Noise can reach 1,
                // and the factor keeps the phase below it.
                phase = std::abs(voice.Noise()) * 0.999f;
            }
            for (size_t i = 0; i < out.size(); ++i) {
                out[i] += gain * Wave::Read(table, phase);
                phase += voice.frequency[i / STEP] * detune / RATE;
                phase -= std::floor(phase);
            }
        }
    }

private:
    Wave wave;
    int voices;
    float spread;   // cents between the outermost
};

// A wave that bends another one: bells, and everything electric.
class BentTone : public Source {
public:
    explicit BentTone(const RecipeLine& line)
        : ratio(line.Number("ratio", 1)), index(line.Number("index", 2)), fade(line.Number("fade", 0.2f)) {}

    void Play(Voice& voice, std::vector<float>& out) const override {
        // At strength 0.8 the index counts in full, at 0.4 only 0.7 of it: softer notes are
        // duller.
        float phase = 0, bend = 0, depth = index * (0.4f + 0.75f * voice.strength);
        const float fall = std::exp(-1 / (fade * RATE));
        for (size_t i = 0; i < out.size(); ++i) {
            out[i] += std::sin(TAU * phase + depth * std::sin(TAU * bend));
            depth *= fall;
            const float step = voice.frequency[i / STEP] / RATE;
            phase += step;
            phase -= std::floor(phase);
            // It has a phase of its own, because `phase * ratio` would jump at each wrap when the
            // ratio is not whole. Wrapping keeps both small, so that floats stay exact in long
            // notes.
            bend += step * ratio;
            bend -= std::floor(bend);
        }
    }

private:
    float ratio, index, fade;   // the depth fades within `fade` seconds
};

// A bar, bell or skin: modes that ring and fade, each at its own pace.
class Struck : public Source {
public:
    explicit Struck(const RecipeLine& line)
        : shorter(line.Number("shorter", 0.5f)), beat(line.Number("beat", 0)) {
        const std::vector<float> numbers = line.Numbers("modes");
        if (numbers.empty() || numbers.size() % 3)
            line.Fail("a mode has three numbers: ratio, level, seconds");
        for (size_t i = 0; i < numbers.size(); i += 3)
            modes.push_back({numbers[i], numbers[i + 1], numbers[i + 2]});
    }

    void Play(Voice& voice, std::vector<float>& out) const override {
        const float pace = Pace(voice.frequency.back());
        for (size_t m = 0; m < modes.size(); ++m) {
            // A soft blow wakes the high modes less.
            const float level = modes[m].level * std::pow(voice.strength / 0.8f, 0.35f * float(m));
            // The factor per sample that leaves a thousandth after the mode's seconds: 2 seconds
            // at 440 Hz are 96000 samples.
            const float fall = std::pow(0.001f, 1 / (modes[m].seconds * pace * RATE));
            if (beat == 0) {
                Ring(voice, modes[m].ratio, 0, level, fall, out);
            } else {
                // Two halves `beat` Hz apart swell and sink that many times a second, and reach
                // the full level when they meet.
                Ring(voice, modes[m].ratio, beat / 2, level / 2, fall, out);
                Ring(voice, modes[m].ratio, -beat / 2, level / 2, fall, out);
            }
        }
    }
    float Seconds(float frequency) const override {
        return 1.3f * std::ranges::max(modes, {}, &Mode::seconds).seconds * Pace(frequency);
    }
    bool Rings() const override { return true; }

private:
    struct Mode {
        float ratio, level, seconds;   // seconds until a thousandth is left, at 440 Hz
    };
    // With `shorter` at 0.5, a note at 110 Hz rings twice as long as one at 440 Hz. The clamp
    // keeps extreme pitches from ringing endlessly or hardly at all.
    float Pace(float frequency) const {
        return std::pow(440 / std::clamp(frequency, 60.0f, 4000.0f), shorter);
    }

    static void Ring(const Voice& voice, float ratio, float offset, float amplitude, float fall,
                     std::vector<float>& out) {
        float phase = 0;
        for (size_t i = 0; i < out.size() && amplitude > 1e-5f; i += STEP) {
            const float frequency = voice.frequency[i / STEP] * ratio + offset;
            // Too close to half the sample rate to be rendered; the mode ends here, even if the
            // pitch falls later.
            if (frequency > 0.45f * RATE) return;
            // A rotation per sample in place of a sine.
            const float turn = TAU * frequency / RATE, c = fall * std::cos(turn), s = fall * std::sin(turn);
            // Starting each step afresh from phase and amplitude lets the pitch change without a
            // jump, and rounding errors of the rotation do not pile up.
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

    std::vector<Mode> modes;
    float shorter;   // how much faster high notes fade
    float beat;      // Hz between the two halves of a mode
};

// A string: a short noise that runs around in a loop and loses its highs at each turn.
class Plucked : public Source {
public:
    explicit Plucked(const RecipeLine& line)
        : seconds(line.Number("seconds", 2)), bright(line.Number("bright", 0.5f)) {}

    void Play(Voice& voice, std::vector<float>& out) const override {
        // The loop has a fixed length, so one pitch holds for the whole note: the one 640 samples
        // in, or the last of a shorter note. Glides are not followed.
        const float frequency = voice.frequency[std::min<size_t>(voice.frequency.size() - 1, 40)];
        // The period is the string, the delay of the damping filter, and a fraction that an allpass adds.
        const float period = RATE / frequency, dull = 0.5f * (1 - std::clamp(bright, 0.0f, 1.0f));
        const auto whole = size_t(std::max(2.0f, period - dull - 0.2f));
        // At 440 Hz and `bright` 0.5 the period is 109.09 samples and the filter delays by 0.25.
        // That leaves 108 whole samples and a rest of 0.84, for an allpass of about 0.086. Without
        // the rest, high notes would be audibly out of tune.
        const float rest = period - dull - float(whole), allpass = (1 - rest) / (1 + rest);
        // Applied once per turn, not per sample: 440 Hz for 2 seconds, shortened by Pace to 1.52,
        // makes about 667 turns down to a thousandth.
        const float fall = std::pow(0.001f, 1 / (frequency * seconds * Pace(frequency)));

        std::vector<float> string = Pluck(voice, whole);
        size_t at = 0;
        float before = 0, dampedBefore = 0, passed = 0;
        for (float& sample : out) {
            const float now = string[at], damped = fall * ((1 - dull) * now + dull * before);
            passed = allpass * (damped - passed) + dampedBefore;
            before = now;
            dampedBefore = damped;
            sample += now;
            string[at] = passed;
            if (++at == whole) at = 0;
        }
    }
    float Seconds(float frequency) const override { return 1.3f * seconds * Pace(frequency); }
    bool Rings() const override { return true; }

private:
    static float Pace(float frequency) { return std::pow(220 / std::clamp(frequency, 60.0f, 4000.0f), 0.4f); }

    std::vector<float> Pluck(Voice& voice, size_t length) const {
        // The share of the last value that stays in the noise. Brighter strings and harder plucks
        // lower it and keep more highs: `bright` 0.5 at strength 0.8 gives 0.67.
        const float soft = std::clamp(1.15f - bright * (0.4f + 0.7f * voice.strength), 0.02f, 0.95f);
        std::vector<float> plain(length), string(length);
        float smooth = 0;
        for (float& s : plain) s = smooth = soft * smooth + (1 - soft) * voice.Noise();
        // It is plucked at a fifth of its length: harmonics that stand still there are missing.
        const size_t notch = std::max<size_t>(1, length / 5);
        float mean = 0, power = 1e-9f;
        for (size_t i = 0; i < length; ++i) {
            string[i] = plain[i] - plain[(i + length - notch) % length];
            mean += string[i] / float(length);
        }
        for (float& s : string) {
            // The damping filter lets a constant offset through, so it would linger in the loop as
            // long as the note.
            s -= mean;
            power += s * s / float(length);
        }
        // Brings every pluck to the same power, whatever the filter and the notch took away; the
        // tiny start value of `power` prevents a division by zero.
        for (float& s : string) s *= 0.3f / std::sqrt(power);
        return string;
    }

    float seconds, bright;
};

// Air, or single grains of it.
class Noise : public Source {
public:
    explicit Noise(const RecipeLine& line) : grains(line.Number("grains", 0)) {}

    void Play(Voice& voice, std::vector<float>& out) const override {
        for (float& s : out) {
            // A grain falls on a sample with the chance `grains / RATE`, so 480 grains a second
            // touch about one sample in a hundred. They are louder, being so sparse.
            if (grains == 0)
                s += voice.Noise();
            else if (std::abs(voice.Noise()) < grains / RATE)
                s += 4 * voice.Noise();
        }
    }

private:
    float grains;   // per second; 0 = a steady hiss
};

std::unique_ptr<Source> Source::Make(const RecipeLine& line) {
    const std::string kind = line.Word(0);
    if (kind == "tone") return std::make_unique<Tone>(line);
    if (kind == "fm") return std::make_unique<BentTone>(line);
    if (kind == "struck") return std::make_unique<Struck>(line);
    if (kind == "pluck") return std::make_unique<Plucked>(line);
    if (kind == "noise") return std::make_unique<Noise>(line);
    line.Fail("no source of sound is called " + kind);
}
