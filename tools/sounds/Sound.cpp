/*
 * Mixes stereo sounds sample by sample, measures and trims them, and writes them as Ogg Vorbis.
 * Both sides are walked with one length, so they have to stay equally long, which Resize takes
 * care of.
 */
#include "Sound.hpp"
#include <algorithm>
#include <cmath>
#include <sndfile.h>
#include <stdexcept>

void Sound::Add(const Sound& other, size_t at, float leftGain, float rightGain) {
    if (at + other.Length() > Length()) Resize(at + other.Length());
    for (size_t i = 0; i < other.Length(); ++i) {
        left[at + i] += leftGain * other.left[i];
        right[at + i] += rightGain * other.right[i];
    }
}

void Sound::Scale(float gain) {
    for (float& s : left) s *= gain;
    for (float& s : right) s *= gain;
}

float Sound::Peak() const {
    float peak = 0;
    for (const auto* side : {&left, &right})
        for (const float s : *side) peak = std::max(peak, std::abs(s));
    return peak;
}

// With a length of 100, sample 230 is added to sample 30. The sums land below `length` and the
// reads start at it, so nothing is added twice. A shorter sound is filled up with silence.
void Sound::CloseLoop(size_t length) {
    for (auto* side : {&left, &right}) {
        for (size_t i = length; i < side->size(); ++i) (*side)[i % length] += (*side)[i];
        side->resize(length);
    }
}

void Sound::CutSilence() {
    // Quiet means below a two-hundredth of the peak. In a sound of zeros nothing is below that, so
    // it keeps its length.
    const float quiet = Peak() * 0.005f;
    size_t end = Length();
    while (end > 0 && std::abs(left[end - 1]) < quiet && std::abs(right[end - 1]) < quiet) --end;
    Resize(end);
    // At most 2400 samples, a twentieth of a second; the very last one becomes 0, which avoids a
    // click.
    const size_t fade = std::min<size_t>(end, RATE / 20);
    for (size_t i = 0; i < fade; ++i) {
        left[end - 1 - i] *= float(i) / float(fade);
        right[end - 1 - i] *= float(i) / float(fade);
    }
}

float FromDecibels(float decibels) { return std::pow(10.0f, decibels / 20); }
// The floor keeps silence finite, at -180 dB.
float ToDecibels(float factor) { return 20 * std::log10(std::max(factor, 1e-9f)); }

void SaveVorbis(const Sound& sound, const std::string& path) {
    constexpr sf_count_t PIECE = 4096;   // the encoder overflows its stack when it gets a whole tune at once
    SF_INFO info{};
    info.samplerate = RATE;
    info.channels = 2;
    info.format = SF_FORMAT_OGG | SF_FORMAT_VORBIS;
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!file) throw std::runtime_error(path + ": " + sf_strerror(nullptr));
    double quality = 0.45;
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof quality);
    std::vector<float> piece(2 * PIECE);
    for (size_t at = 0; at < sound.Length(); at += PIECE) {
        const size_t count = std::min<size_t>(PIECE, sound.Length() - at);
        for (size_t i = 0; i < count; ++i) {
            piece[2 * i] = sound.left[at + i];
            piece[2 * i + 1] = sound.right[at + i];
        }
        sf_writef_float(file, piece.data(), sf_count_t(count));
    }
    // Asked before closing, since the handle is gone afterwards.
    const bool failed = sf_error(file) != SF_ERR_NO_ERROR;
    if (sf_close(file) != 0 || failed) throw std::runtime_error("cannot write " + path);
}
