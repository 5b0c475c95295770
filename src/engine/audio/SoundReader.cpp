/*
 * Lets libsndfile read from memory through a set of callbacks and hands out its samples as stereo.
 * A file that cannot be opened, or has more than two channels, leaves `frames` at 0, and then Read
 * gives nothing and Rewind does nothing.
 */
#include "engine/audio/SoundReader.hpp"
#include <algorithm>
#include <cstring>
#include <sndfile.h>

// What libsndfile reads from.
struct SoundReader::File {
    std::span<const uint8_t> bytes;
    sf_count_t position = 0;
    SNDFILE* decoder = nullptr;

    static sf_count_t Size(void* user) { return sf_count_t(static_cast<File*>(user)->bytes.size()); }
    static sf_count_t Tell(void* user) { return static_cast<File*>(user)->position; }
    static sf_count_t Seek(sf_count_t offset, int from, void* user) {
        File& file = *static_cast<File*>(user);
        const sf_count_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? file.position : Size(user);
        // Kept within the bytes, which Read relies on when it subtracts the position from the
        // size.
        return file.position = std::clamp<sf_count_t>(base + offset, 0, Size(user));
    }
    static sf_count_t Read(void* into, sf_count_t count, void* user) {
        File& file = *static_cast<File*>(user);
        count = std::min(count, Size(user) - file.position);
        std::memcpy(into, file.bytes.data() + file.position, size_t(count));
        file.position += count;
        return count;
    }
    static sf_count_t Write(const void*, sf_count_t, void*) { return 0; }
};

// The decoder keeps the address of the File for its callbacks, so that lies on the heap and stays
// in place.
SoundReader::SoundReader(std::span<const uint8_t> bytes) : file(std::make_unique<File>(File{bytes})) {
    static SF_VIRTUAL_IO io{File::Size, File::Seek, File::Read, File::Write, File::Tell};
    SF_INFO info{};
    file->decoder = bytes.empty() ? nullptr : sf_open_virtual(&io, SFM_READ, &info, file.get());
    if (!file->decoder) return;
    if (info.channels < 1 || info.channels > 2 || info.samplerate < 1) return;
    frames = std::max<int64_t>(info.frames, 0);
    rate = info.samplerate;
    channels = info.channels;
}

SoundReader::~SoundReader() { sf_close(file->decoder); }

size_t SoundReader::Read(std::span<int16_t> samples) {
    const auto wanted = sf_count_t(samples.size() / 2);
    if (frames == 0) return 0;
    const auto count = size_t(std::max<sf_count_t>(sf_readf_short(file->decoder, samples.data(), wanted), 0));
    if (channels == 1) {   // from the end, because both lie in the same place
        // Two mono samples a, b become a, a, b, b: b is written to places 2 and 3 before a fills 0
        // and 1. Going forwards would overwrite b before it is read.
        for (size_t i = count; i-- > 0;) samples[2 * i] = samples[2 * i + 1] = samples[i];
    }
    return count;
}

void SoundReader::Rewind() {
    if (frames > 0) sf_seek(file->decoder, 0, SEEK_SET);
}
