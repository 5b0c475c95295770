#pragma once
#include <cstdint>
#include <future>
#include <string>
#include <vector>

enum class eAudioLoadState { Unloaded, Loading, Loaded, Failed };

// A sound or a tune: its length is known at once, its samples once it is loaded. Long clips are never
// decoded whole, their sources read them while they play.
class AudioClip {
public:
    AudioClip(std::string name, std::vector<uint8_t> file);
    ~AudioClip();
    AudioClip(const AudioClip&) = delete;

    const std::string name;

    float Length() const { return length; }   // seconds
    eAudioLoadState LoadState() const { return state; }
    void Load();   // does nothing unless unloaded

private:
    friend class AudioVoice;
    friend struct Audio;
    struct Samples {
        std::vector<int16_t> stereo;
        int rate = 0;
    };
    static Samples Decode(const std::vector<uint8_t>& file);
    bool FinishLoading(bool wait);   // called once a frame, so that a state never changes within one

    std::vector<uint8_t> file;
    float length = 0;
    bool streamed = false;
    eAudioLoadState state = eAudioLoadState::Unloaded;
    uint32_t buffer = 0;   // of OpenAL, for clips that are not streamed
    std::future<Samples> decoding;
};
