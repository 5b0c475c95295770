#pragma once
#include "engine/core/Asset.hpp"
#include "engine/core/Bytes.hpp"

enum class eAudioLoadState { Unloaded, Loading, Loaded, Failed };

// A sound or a tune: its length is known at once, its samples once it is loaded. Long clips are never
// decoded whole, their sources read them while they play.
class AudioClip : public Asset {
public:
    explicit AudioClip(Bytes file);
    ~AudioClip() override;

    float Length() const { return length; }   // seconds
    eAudioLoadState LoadState() const { return state; }
    void Load();   // does nothing unless unloaded

private:
    friend class AudioVoice;
    struct Samples {
        std::vector<int16_t> stereo;
        int rate = 0;
    };
    static Samples Decode(const Bytes& file);
    void Take(const Samples& samples);

    std::shared_ptr<const Bytes> file;   // dropped once it is decoded
    std::shared_ptr<AudioClip*> self;    // how the worker's result finds this clip, if it still lives
    float length = 0;
    bool streamed = false;
    eAudioLoadState state = eAudioLoadState::Unloaded;
    uint32_t buffer = 0;   // of OpenAL, for clips that are not streamed
};
