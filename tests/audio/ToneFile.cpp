/*
 * Writes a mono 16-bit WAV file into memory, first the header and then the sum of the given sines.
 */
#include "tests/audio/ToneFile.hpp"
#include "engine/audio/Audio.hpp"
#include <cmath>

Bytes ToneFile(float seconds, const std::vector<float>& frequencies, float level) {
    const auto count = uint32_t(seconds * Audio::RATE);
    Bytes file;
    // Copies as many bytes as the type has, so the casts below set the width of each header field.
    const auto put = [&file](const auto& value) {
        const auto* bytes = reinterpret_cast<const uint8_t*>(&value);
        file.insert(file.end(), bytes, bytes + sizeof(value));
    };
    const auto text = [&file](const char* name) { file.insert(file.end(), name, name + 4); };
    text("RIFF"), put(36 + 2 * count), text("WAVE"), text("fmt "), put(16u);
    put(uint16_t(1)), put(uint16_t(1)), put(uint32_t(Audio::RATE)), put(uint32_t(2 * Audio::RATE));
    put(uint16_t(2)), put(uint16_t(16)), text("data"), put(2 * count);
    for (uint32_t i = 0; i < count; ++i) {
        double sum = 0;
        for (const float f : frequencies) sum += std::sin(2 * M_PI * double(f) * i / Audio::RATE);
        // The product has to stay within 1: two tones at 0.4 reach 0.8 at most.
        put(int16_t(32767 * double(level) * sum));
    }
    return file;
}
