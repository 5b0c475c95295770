#pragma once
#include <cstdint>
#include <memory>

class AudioClip;

// One clip being heard: a source of OpenAL, which reads a long clip piece by piece.
class AudioVoice {
public:
    struct Settings {
        float gain = 1, pitch = 1;
        bool loop = false;
        bool operator==(const Settings&) const = default;
    };
    AudioVoice(std::shared_ptr<AudioClip> loadedClip, const Settings& settings);
    ~AudioVoice();
    AudioVoice(const AudioVoice&) = delete;

    bool Update(const Settings& settings);   // false once the clip has ended
    void Mute();

private:
    struct Stream;
    void Apply(const Settings& settings);

    std::shared_ptr<AudioClip> clip;
    std::unique_ptr<Stream> stream;
    uint32_t source = 0;
    Settings applied;
    int appliedFilter = 0;
};
