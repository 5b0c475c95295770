#pragma once
#include <cstdint>
#include <memory>
#include <span>

// Decodes a sound file that lies in memory into 16-bit stereo.
class SoundReader {
public:
    explicit SoundReader(std::span<const uint8_t> file);   // borrowed: it must outlive the reader
    ~SoundReader();

    int64_t Frames() const { return frames; }   // 0 when the file is none
    int Rate() const { return rate; }
    // Fills `samples` (left, right, left ...) and returns how many frames there were; fewer at the end.
    size_t Read(std::span<int16_t> samples);
    void Rewind();

private:
    struct File;
    std::unique_ptr<File> file;
    int64_t frames = 0;
    int rate = 0, channels = 0;
};
