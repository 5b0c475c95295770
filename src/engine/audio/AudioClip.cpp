#include "engine/audio/AudioClip.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/audio/SoundReader.hpp"
#include "engine/core/Record.hpp"
#include <AL/al.h>
#include <chrono>

KV_RECORD(AudioClip, void)

constexpr float LONGEST_DECODED = 15;   // seconds; all tunes decoded whole would fill some 500 MB

AudioClip::AudioClip(std::string clipName, std::vector<uint8_t> soundFile)
    : name(std::move(clipName)), file(std::move(soundFile)) {
    const SoundReader reader(file);
    if (reader.Frames() > 0) length = float(double(reader.Frames()) / reader.Rate());
    streamed = length > LONGEST_DECODED;
}

AudioClip::~AudioClip() {
    if (state == eAudioLoadState::Loading) Audio::RemoveLoading(this);
    if (buffer && Audio::IsOpen()) alDeleteBuffers(1, &buffer);
}

void AudioClip::Load() {
    if (state != eAudioLoadState::Unloaded) return;
    if (length == 0 || streamed) {
        state = streamed ? eAudioLoadState::Loaded : eAudioLoadState::Failed;
        return;
    }
    state = eAudioLoadState::Loading;
    decoding = std::async(std::launch::async, Decode, std::cref(file));
    Audio::AddLoading(this);
}

AudioClip::Samples AudioClip::Decode(const std::vector<uint8_t>& file) {
    SoundReader reader(file);
    Samples samples{std::vector<int16_t>(size_t(2 * reader.Frames())), reader.Rate()};
    samples.stereo.resize(2 * reader.Read(samples.stereo));
    return samples;
}

bool AudioClip::FinishLoading(bool wait) {
    if (!wait && decoding.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
    const Samples samples = decoding.get();
    state = samples.stereo.empty() ? eAudioLoadState::Failed : eAudioLoadState::Loaded;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, AL_FORMAT_STEREO16, samples.stereo.data(), ALsizei(samples.stereo.size() * 2),
                 samples.rate);
    file = {};   // needed no more
    return true;
}
