/*
 * Shapes and measures sound: fixed and swept filters, a room, two loudness measures and three ways
 * to tame levels. The filters keep their state between samples, so each channel needs one of its
 * own and must run through it in order. Both loudness measures share the same weighted powers in
 * steps of 10 ms. Limit and Compress run over a loop twice, first only to learn the state in which
 * its end hands over to its start.
 */
#include "Filters.hpp"
#include <algorithm>
#include <array>
#include <cmath>

// The two numbers from which all Biquad designs are built; they are unpacked by position, so their
// order matters. The frequency stays below half the rate, since beyond it the sine and with it
// alpha would turn negative and the filter would grow without end.
struct Angle {
    Angle(float frequency, float q) {
        const double w = 2 * M_PI * std::min(double(frequency), 0.49 * RATE) / RATE;
        cosine = std::cos(w);
        alpha = std::sin(w) / (2 * q);
    }
    double cosine, alpha;
};

// Dividing by a0 here saves Next a division for each sample. The design is done in double and
// rounded only at the end, because low frequencies bring the cosine very close to 1.
Biquad::Biquad(double b0, double b1, double b2, double a0, double a1, double a2)
    : b0(float(b0 / a0)), b1(float(b1 / a0)), b2(float(b2 / a0)), a1(float(a1 / a0)), a2(float(a2 / a0)) {}

Biquad Biquad::LowPass(float frequency, float q) {
    const auto [c, a] = Angle(frequency, q);
    return {(1 - c) / 2, 1 - c, (1 - c) / 2, 1 + a, -2 * c, 1 - a};
}

Biquad Biquad::HighPass(float frequency, float q) {
    const auto [c, a] = Angle(frequency, q);
    return {(1 + c) / 2, -1 - c, (1 + c) / 2, 1 + a, -2 * c, 1 - a};
}

Biquad Biquad::BandPass(float frequency, float q) {
    const auto [c, a] = Angle(frequency, q);
    return {a, 0, -a, 1 + a, -2 * c, 1 - a};
}

Biquad Biquad::Peak(float frequency, float decibels, float q) {
    const auto [c, a] = Angle(frequency, q);
    // Divided by 40 and not 20, because g works above and below the fraction, so that the middle
    // gets g * g: 6 dB give g = 1.41 and a factor of 2.
    const double g = std::pow(10.0, decibels / 40);
    return {1 + a * g, -2 * c, 1 - a * g, 1 + a / g, -2 * c, 1 - a / g};
}

Biquad Biquad::HighShelf(float frequency, float decibels) {
    const auto [c, a] = Angle(frequency, 0.707f);
    // As in Peak the full gain is g * g, here for the highest frequencies, while the lowest pass
    // with a factor of 1.
    const double g = std::pow(10.0, decibels / 40), r = 2 * std::sqrt(g) * a;
    return {g * ((g + 1) + (g - 1) * c + r), -2 * g * ((g - 1) + (g + 1) * c),
            g * ((g + 1) + (g - 1) * c - r), (g + 1) - (g - 1) * c + r,
            2 * ((g - 1) - (g + 1) * c),     (g + 1) - (g - 1) * c - r};
}

// Must come before the first sample, as a scale of 0 lets nothing into the filter. It leaves s1
// and s2 alone, so the frequency can change in mid-sound. The clamp keeps the tangent away from
// half the rate, where it has no bound.
void SweptFilter::Set(float frequency, float q) {
    g = std::tan(float(M_PI) * std::clamp(frequency, 10.0f, 0.45f * RATE) / RATE);
    damping = 1 / q;
    scale = 1 / (1 + g * (g + damping));
}

// Band and low depend on each other within the same sample; `scale` is the solution of that
// equation, so the feedback needs no delay of one sample. Both states then move on by the
// trapezoidal rule.
void SweptFilter::Step(float in) {
    const float high = in - s2;
    band = scale * (s1 + g * high);
    low = s2 + g * band;
    s1 = 2 * band - s1;
    s2 = 2 * low - s2;
}

// A delay that lets all frequencies pass equally but at different times: it turns echoes into a room.
class Diffuser {
public:
    explicit Diffuser(size_t length) : line(length) {}
    float Next(float in) {
        const float old = line[at], out = old - 0.6f * in;
        // The same 0.6 with opposite signs in both lines is what makes all frequencies pass
        // equally; change them together.
        line[at] = in + 0.6f * out;
        if (++at == line.size()) at = 0;
        return out;
    }

private:
    std::vector<float> line;
    size_t at = 0;
};

// Eight delay lines feed back into each other. The left side enters the even lines and is heard
// from them, the right side the odd ones, and the mixing spreads each over both. The result holds
// only the room, without the dry sound.
Sound Room::Around(const Sound& dry) const {
    // Lengths without common factors, so that no echo falls on another one.
    constexpr std::array<size_t, 8> LENGTHS{1427, 1637, 1871, 2053, 2251, 2399, 2593, 2797};
    std::array<std::vector<float>, 8> lines;
    std::array<size_t, 8> at{};
    std::array<float, 8> gain{}, dull{};
    for (size_t k = 0; k < 8; ++k) {
        lines[k].resize(LENGTHS[k]);
        // Chosen so that all lines fade equally fast, whatever their length: a line that goes
        // round 100 times within `seconds` gets 10^-0.03 = 0.933, and 0.933^100 is 0.001, or -60
        // dB.
        gain[k] = std::pow(10.0f, -3.0f * float(LENGTHS[k]) / (seconds * RATE));
    }
    std::array<std::array<Diffuser, 3>, 2> diffusers{std::array{Diffuser(223), Diffuser(337), Diffuser(509)},
                                                     std::array{Diffuser(241), Diffuser(359), Diffuser(491)}};
    const float damp = std::exp(-2 * float(M_PI) * highs / RATE);
    // A fifth more than the fading time, so the tail ends near -72 dB and not with an audible cut.
    const size_t before = Samples(delay), length = dry.Length() + before + Samples(seconds * 1.2f);
    Biquad low[2] = {Biquad::HighPass(180), Biquad::HighPass(180)};

    Sound wet(length);
    for (size_t i = 0; i < length; ++i) {
        // The first test must stay first: the difference is unsigned and would wrap round before
        // the delay has passed.
        const bool heard = i >= before && i - before < dry.Length();
        float in[2] = {heard ? dry.left[i - before] : 0, heard ? dry.right[i - before] : 0};
        for (size_t side = 0; side < 2; ++side) {
            in[side] = low[side].Next(in[side]);
            for (Diffuser& d : diffusers[side]) in[side] = d.Next(in[side]);
        }
        std::array<float, 8> out;
        float sum = 0;
        for (size_t k = 0; k < 8; ++k) {
            // A low pass within the loop: highs lose a little more on each round, which makes them
            // fade sooner. All lines are read before one is written, since the sum needs all of
            // them.
            dull[k] = damp * dull[k] + (1 - damp) * lines[k][at[k]];
            out[k] = gain[k] * dull[k];
            sum += out[k];
        }
        for (size_t k = 0; k < 8; ++k) {
            // Taking off a quarter of the sum, 2 / 8 for eight lines, mixes them without changing
            // their energy: a lone 1 becomes 0.75 in its own line and -0.25 in seven others, whose
            // squares add up to 1 again. So only `gain` and `dull` decide how the room fades.
            lines[k][at[k]] = in[k % 2] + out[k] - sum / 4;
            if (++at[k] == LENGTHS[k]) at[k] = 0;
        }
        wet.left[i] = 0.35f * (out[0] + out[2] - out[4] + out[6]);
        wet.right[i] = 0.35f * (out[1] + out[3] - out[5] + out[7]);
    }
    return wet;
}

// Power of both sides in steps of 10 ms, weighted as the ear does: fewer lows, more highs.
static std::vector<double> Powers(const Sound& sound) {
    constexpr size_t STEP = RATE / 100;
    // One more for the last, incomplete step. It is still divided by the full STEP, as if silence
    // followed.
    std::vector<double> powers(sound.Length() / STEP + 1);
    for (const auto* side : {&sound.left, &sound.right}) {
        Biquad shelf = Biquad::HighShelf(1500, 4), low = Biquad::HighPass(38, 0.5f);
        for (size_t i = 0; i < side->size(); ++i) {
            const float s = low.Next(shelf.Next((*side)[i]));
            powers[i / STEP] += double(s) * s / STEP;
        }
    }
    return powers;
}

// The floor keeps the logarithm finite: silence gives about -120.7.
static float ToLoudness(double power) { return float(-0.691 + 10 * std::log10(std::max(power, 1e-12))); }

float Loudness(const Sound& sound) {
    const std::vector<double> powers = Powers(sound);
    constexpr size_t WINDOW = 40;   // 0.4 s
    std::vector<double> windows;
    // Windows overlap by three quarters. A sound shorter than 0.39 s fills none and counts as
    // silence here, so short ones need LoudestMoment.
    for (size_t i = 0; i + WINDOW <= powers.size(); i += WINDOW / 4) {
        double sum = 0;
        for (size_t k = i; k < i + WINDOW; ++k) sum += powers[k];
        windows.push_back(sum / WINDOW);
    }
    // Pauses do not make a tune quieter: windows far below the mean do not count.
    const auto mean = [&](double above) {
        double sum = 0;
        int count = 0;
        for (const double w : windows) {
            if (w <= above) continue;
            sum += w;
            ++count;
        }
        return count ? sum / count : 0;
    };
    // The inner mean leaves out near silence, below about -70.7 LUFS; the outer one leaves out
    // windows 10 dB or more below that mean. With powers 0.01 and 0.0005 the mean is 0.00525, the
    // quiet one falls below 0.000525, and the result is -20.7.
    return ToLoudness(mean(mean(1e-7) / 10));
}

float LoudestMoment(const Sound& sound) {
    const std::vector<double> powers = Powers(sound);
    constexpr size_t WINDOW = 15;   // 0.15 s: about as long as the ear sums up
    double loudest = 0;
    for (size_t i = 0; i < powers.size(); ++i) {
        double sum = 0;
        for (size_t k = i; k < std::min(i + WINDOW, powers.size()); ++k) sum += powers[k];
        // Always divided by the whole window, so a click of 0.05 s counts a third of an equally
        // strong sound that fills it.
        loudest = std::max(loudest, sum / WINDOW);
    }
    return ToLoudness(loudest);
}

void Limit(Sound& sound, float ceiling, bool loop) {
    constexpr size_t AHEAD = RATE / 250;   // 4 ms
    const size_t length = sound.Length();
    if (length == 0) return;
    const float recover = std::exp(-1.0f / (0.08f * RATE));
    // Lowest gain that any sample within reach needs, then smoothed by a mean over the same reach.
    std::vector<float> needed(length);
    for (size_t i = 0; i < length; ++i)
        needed[i] =
            std::min(1.0f, ceiling / std::max({std::abs(sound.left[i]), std::abs(sound.right[i]), 1e-9f}));
    std::vector<float> lowest(length, 1.0f);
    for (size_t i = 0; i < length; ++i) {
        if (needed[i] == 1) continue;
        for (size_t k = 0; k <= 2 * AHEAD; ++k) {
            // The added length keeps the unsigned index from falling below zero at the start; the
            // remainder takes it off again.
            const size_t j = i + length + AHEAD - k;
            if (!loop && (j < length || j >= 2 * length)) continue;
            lowest[j % length] = std::min(lowest[j % length], needed[i]);
        }
    }
    float held = 1;
    for (size_t pass = loop ? 0 : 1; pass < 2; ++pass)
        for (size_t i = 0; i < length; ++i) {
            // The gain falls at once but returns to 1 slowly, with a time constant of 80 ms, so
            // that it does not flutter with the wave.
            held = std::min(lowest[i], 1 - (1 - held) * recover);
            if (pass == 1) lowest[i] = held;
        }
    double sum = 0;
    const auto gain = [&](ptrdiff_t i) {
        if (loop) return lowest[size_t((i + ptrdiff_t(length)) % ptrdiff_t(length))];
        return lowest[size_t(std::clamp<ptrdiff_t>(i, 0, ptrdiff_t(length) - 1))];
    };
    const auto reach = ptrdiff_t(std::min(AHEAD, length / 2));
    // A running sum over 2 * reach + 1 gains, here still without its last one. Each gain in the
    // window around a peak is already as low as the peak needs, so their mean is too, and
    // smoothing cannot let the peak through.
    for (ptrdiff_t i = -reach; i < reach; ++i) sum += gain(i);
    for (size_t i = 0; i < length; ++i) {
        sum += gain(ptrdiff_t(i) + reach);
        const auto smooth = float(sum / double(2 * reach + 1));
        sum -= gain(ptrdiff_t(i) - reach);
        sound.left[i] *= smooth;
        sound.right[i] *= smooth;
    }
}

void Compress(Sound& sound, float threshold, float ratio, bool loop) {
    const float attack = std::exp(-1.0f / (0.02f * RATE)), release = std::exp(-1.0f / (0.25f * RATE));
    // Level is a power, hence the half. With ratio 2 the exponent is -0.25: a level 6 dB above the
    // threshold, 4 times the limit, gets 4^-0.25 = 0.71, or -3 dB, and stays 3 dB above.
    const float limit = threshold * threshold, power = (1 / ratio - 1) / 2;
    float level = 0;
    for (int pass = loop ? 0 : 1; pass < 2; ++pass)
        for (size_t i = 0; i < sound.Length(); ++i) {
            const float now = (sound.left[i] * sound.left[i] + sound.right[i] * sound.right[i]) / 2;
            level = now + (now > level ? attack : release) * (level - now);
            if (pass == 0 || level <= limit) continue;
            const float gain = std::pow(level / limit, power);
            sound.left[i] *= gain;
            sound.right[i] *= gain;
        }
}

void Saturate(Sound& sound, float ceiling) {
    // The curve leaves the knee with slope 1, so there is no corner, and it nears the ceiling
    // without passing it: with a ceiling of 1, a sample of 1 becomes 0.5 + 0.5 * tanh(1) = 0.88.
    const float knee = ceiling / 2;
    for (auto* side : {&sound.left, &sound.right})
        for (float& s : *side)
            if (std::abs(s) > knee)
                s = std::copysign(knee + knee * std::tanh((std::abs(s) - knee) / knee), s);
}
