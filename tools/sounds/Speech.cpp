#include "Speech.hpp"
#include "Filters.hpp"
#include "Source.hpp"
#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

constexpr float TAU = 2 * float(M_PI);
constexpr float FRAME = float(STEP) / RATE;     // seconds between two shapes of the mouth
constexpr float GLIDE = 0.035f;                 // seconds from one shape to the next
constexpr float GRIP = 0.008f;                  // the same for loudness: lips and tongue are quicker
constexpr float ONSET = 0.025f, FADE = 0.09f;   // of the whole
constexpr float BURST = 0.018f;                 // of air, when p, t or k let it go
constexpr float SLIDE = 5;   // half tones that a vowel moves on towards i or u while it is held

// How a sound is made: resonances of the mouth in Hz, and how much of each source there is.
struct Mouth {
    std::array<float, 3> formants;
    float tone = 1, breath = 0, hiss = 0;
    float hissHertz = 0;
    float seconds = 0;   // of a consonant; vowels share the time of their syllable
};

struct Phoneme {
    char letter;
    Mouth mouth;
};

constexpr Phoneme PHONEMES[] = {
    {'a', {{760, 1220, 2560}}},
    {'e', {{520, 1850, 2520}}},
    {'i', {{310, 2250, 2980}}},
    {'o', {{490, 880, 2480}}},
    {'u', {{330, 820, 2300}}},
    {'y', {{290, 2280, 3050}, 0.8f, 0, 0, 0, 0.05f}},
    {'w', {{320, 700, 2250}, 0.7f, 0, 0, 0, 0.06f}},
    {'l', {{360, 1250, 2750}, 0.5f, 0, 0, 0, 0.06f}},
    {'r', {{380, 1200, 1650}, 0.6f, 0, 0, 0, 0.06f}},
    {'m', {{250, 1000, 2200}, 0.3f, 0, 0, 0, 0.07f}},
    {'n', {{250, 1650, 2600}, 0.3f, 0, 0, 0, 0.06f}},
    {'h', {{0, 0, 0}, 0, 1.5f, 0, 0, 0.06f}},   // with the mouth of the next vowel
    {'f', {{340, 1100, 2100}, 0, 0.4f, 0.4f, 5500, 0.08f}},
    {'s', {{320, 1700, 2600}, 0, 0, 0.8f, 6500, 0.09f}},
    {'b', {{250, 750, 2200}, 0.12f, 0, 0, 0, 0.045f}},
    {'d', {{250, 1750, 2700}, 0.12f, 0, 0, 0, 0.04f}},
    {'g', {{250, 2000, 2400}, 0.12f, 0, 0, 0, 0.045f}},
    {'p', {{300, 800, 2200}, 0, 0, 0, 0, 0.05f}},
    {'t', {{300, 1750, 2700}, 0, 0, 0, 0, 0.05f}},
    {'k', {{300, 1950, 2400}, 0, 0, 0, 0, 0.05f}},
};

static bool IsOneOf(std::string_view letters, char letter) { return letters.find(letter) != letters.npos; }
static bool IsVowel(char letter) { return IsOneOf("aeiou", letter); }

// What follows when the lips open again after p, t or k.
static Mouth Burst(Mouth closed) {
    closed.hiss = 0.8f;
    closed.hissHertz = closed.formants[1] * 2;
    closed.breath = 1.5f;
    return closed;
}

// Every frame of an exclamation.
class Utterance {
public:
    explicit Utterance(const RecipeLine& words) {
        for (size_t i = 1; i < words.Count(); ++i) AddSyllable(words, words.Word(i));
        Smooth();
    }

    std::vector<Mouth> mouths;
    std::vector<float> tones;   // half tones above the speaker's pitch

private:
    void AddSyllable(const RecipeLine& line, const std::string& word) {
        const size_t at = std::min(word.find('@'), word.size()),
                     colon = std::min(word.find(':'), word.size());
        float from = 0, to = 0, seconds = 0.18f;
        const std::string pitch = at < colon ? word.substr(at + 1, colon - at - 1) : "0";
        if (std::sscanf(pitch.c_str(), "%f>%f", &from, &to) < 2) to = from;
        if (colon < word.size()) seconds = std::strtof(word.c_str() + colon + 1, nullptr);

        const std::string letters = word.substr(0, std::min(at, colon));
        const auto vowels = std::ranges::count_if(letters, IsVowel);
        if (vowels == 0) line.Fail("a syllable without a vowel: " + word);
        const size_t start = tones.size();
        for (size_t i = 0; i < letters.size(); ++i) {
            const auto known = std::ranges::find(PHONEMES, letters[i], &Phoneme::letter);
            if (known == std::end(PHONEMES)) line.Fail("nobody can say this: " + word);
            Mouth mouth = known->mouth;
            if (letters[i] == 'h') mouth.formants = VowelAfter(letters, i);
            const size_t first = mouths.size();
            Hold(mouth, IsVowel(letters[i]) ? seconds / float(vowels) : mouth.seconds, from);
            if (IsVowel(letters[i])) Slide(first, IsOneOf("aei", letters[i]) ? 1.0f : -1.0f);
            if (IsOneOf("ptk", letters[i])) Hold(Burst(mouth), BURST, from);
        }
        const auto length = float(tones.size() - start);
        for (size_t i = start; i < tones.size(); ++i) {
            const float share = float(i - start) / length;
            tones[i] = std::lerp(from, to, share * share * (3 - 2 * share));
            mouths[i].tone *= 1 - 0.4f * share * share;
        }
    }

    static std::array<float, 3> VowelAfter(const std::string& letters, size_t from) {
        const auto vowel = std::find_if(letters.begin() + ptrdiff_t(from), letters.end(), IsVowel);
        const char letter = vowel == letters.end() ? 'a' : *vowel;
        return std::ranges::find(PHONEMES, letter, &Phoneme::letter)->mouth.formants;
    }

    void Hold(const Mouth& mouth, float seconds, float tone) {
        const auto count = size_t(seconds / FRAME);
        mouths.insert(mouths.end(), count, mouth);
        tones.insert(tones.end(), count, tone);
    }

    // Nobody holds a vowel: the tongue goes on rising, to the front or to the back.
    void Slide(size_t first, float direction) {
        for (size_t i = first; i < mouths.size(); ++i) {
            const float share = float(i - first) / float(mouths.size() - first) - 0.5f;
            mouths[i].formants[0] *= std::exp2(-SLIDE / 2 * share / 12);
            mouths[i].formants[1] *= std::exp2(direction * SLIDE * share / 12);
        }
    }

    // A mouth has weight: it moves from one shape to the next and never jumps.
    void Smooth() {
        const auto run = [this](auto&& value, float seconds) {
            const float share = 1 - std::exp(-FRAME / (seconds / 3));
            for (const bool forward : {true, false}) {
                float held = value(forward ? mouths.front() : mouths.back());
                for (size_t i = 0; i < mouths.size(); ++i) {
                    float& now = value(mouths[forward ? i : mouths.size() - 1 - i]);
                    now = held += share * (now - held);
                }
            }
        };
        for (size_t f = 0; f < 3; ++f) run([f](Mouth& m) -> float& { return m.formants[f]; }, GLIDE);
        run([](Mouth& m) -> float& { return m.tone; }, GRIP);
        run([](Mouth& m) -> float& { return m.breath; }, GRIP);
        run([](Mouth& m) -> float& { return m.hiss; }, GRIP);
        float held = tones.front();
        for (float& tone : tones) tone = held += 0.02f * (tone - held);
        const size_t end = std::min(size_t(FADE / FRAME), mouths.size());
        for (size_t i = 0; i < end; ++i) mouths[mouths.size() - 1 - i].tone *= float(i) / float(end);
        const size_t start = std::min(size_t(ONSET / FRAME), mouths.size());
        for (size_t i = 0; i < start; ++i) mouths[i].tone *= float(i) / float(start);
    }
};

// One resonance of the throat; as loud below it as what comes in.
class Resonance {
public:
    void Set(float hertz, float width) {
        const float r = std::exp(-float(M_PI) * width / RATE);
        c = -r * r;
        b = 2 * r * std::cos(TAU * std::min(hertz, 0.45f * RATE) / RATE);
        a = 1 - b - c;
    }
    float Next(float in) {
        const float out = a * in + b * last + c * before;
        before = last;
        return last = out;
    }

private:
    float a = 1, b = 0, c = 0, last = 0, before = 0;
};

// The vocal cords of a speaker.
class Cords {
public:
    explicit Cords(float rough) : rough(rough) {}

    // How much more air they let through than a sample ago, at a pitch given as a share of a swing per sample.
    float Next(float step, Voice& chance) {
        phase += step * swing;
        if (phase >= 1) {   // no two swings are the same
            phase -= 1;
            isOdd = !isOdd;
            swing = 1 + (0.006f + 0.05f * rough) * chance.Noise();
            loudness = 1 + 0.04f * chance.Noise() - (isOdd ? 0.6f * rough : 0);
        }
        const float before = std::exchange(flow, Flow(phase));
        return loudness * (flow - before) / step;
    }
    float Opening() const { return flow; }

private:
    // Slowly opened, suddenly shut: the shock is what makes a voice clear.
    static float Flow(float phase) {
        constexpr float OPENING = 0.46f, CLOSING = 0.11f;
        if (phase < OPENING) return 0.5f - 0.5f * std::cos(TAU / 2 * phase / OPENING);
        if (phase < OPENING + CLOSING) return std::cos(TAU / 4 * (phase - OPENING) / CLOSING);
        return 0;
    }

    float rough, phase = 0, flow = 0, loudness = 1, swing = 1;
    bool isOdd = false;
};

// What mouth and throat make of a sound.
class Throat {
public:
    explicit Throat(float size) : size(size) {
        // The upper ones never move, but without them everything would sound as through a blanket.
        for (size_t f = 3; f < resonances.size(); ++f)
            resonances[f].Set((3500 + 1100 * float(f - 3)) * size, 220 + 90 * float(f - 3));
    }
    void Shape(const Mouth& mouth) {
        constexpr float WIDTHS[] = {80, 110, 160};
        for (size_t f = 0; f < 3; ++f) resonances[f].Set(mouth.formants[f] * size, WIDTHS[f]);
    }
    float Next(float in) {
        for (Resonance& resonance : resonances) in = resonance.Next(in);
        return in;
    }

private:
    float size;
    std::array<Resonance, 15> resonances;
};

Sound Speak(const RecipeLine& speaker, const RecipeLine& words, float tune, uint32_t seed) {
    const float hertz = speaker.Number("hertz", 160) * std::exp2(tune / 12);
    const float breath = speaker.Number("breath", 0.1f), shake = speaker.Number("shake", 0);
    const Utterance utterance(words);
    Voice chance;
    chance.random.seed(seed * 7919 + 17);
    chance.random.discard(3);

    Cords cords(speaker.Number("rough", 0));
    Throat throat(speaker.Number("throat", 1));
    SweptFilter hiss;
    Sound sound(utterance.mouths.size() * STEP);
    float drift = 0;   // nobody holds a tone exactly
    for (size_t frame = 0; frame < utterance.mouths.size(); ++frame) {
        const Mouth& mouth = utterance.mouths[frame];
        drift += 0.004f * (chance.Noise() - drift);
        const float tone =
            utterance.tones[frame] + 4 * drift + shake * std::sin(TAU * 6 * float(frame) * FRAME);
        const float step = hertz * std::exp2(tone / 12) / RATE;
        throat.Shape(mouth);
        hiss.Set(std::max(mouth.hissHertz, 1000.0f), 1.2f);
        for (size_t i = 0; i < STEP; ++i) {
            const float air = chance.Noise();
            const float voice = 0.08f * mouth.tone * cords.Next(step, chance);
            const float breathing =
                0.35f * air * (mouth.breath + mouth.tone * breath * (0.3f + cords.Opening()));
            sound.left[frame * STEP + i] = throat.Next(voice + breathing) + mouth.hiss * hiss.BandPass(air);
        }
    }
    Biquad::HighPass(90).Run(sound.left);
    Biquad::HighShelf(2000, 6).Run(sound.left);
    sound.right = sound.left;
    return sound;
}
