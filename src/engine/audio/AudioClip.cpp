/*
 * Turns the bytes of a sound file into something that voices can play. The constructor opens the
 * file just to learn its length, which decides between the two ways: a long clip keeps its bytes
 * for the voices to read, a short one is decoded by a worker and ends up in an OpenAL buffer.
 */
#include "engine/audio/AudioClip.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/audio/SoundReader.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/core/Worker.hpp"
#include <AL/al.h>

KV_RECORD(AudioClip, Asset)

static const AssetLoader<AudioClip> loader({".ogg", ".wav"}, [](Bytes file, const std::string&) {
    return Ptr<AudioClip>::Make(std::move(file));
});

constexpr float LONGEST_DECODED = 15;   // seconds; all tunes decoded whole would fill some 500 MB

AudioClip::AudioClip(Bytes soundFile)
    : file(std::make_shared<const Bytes>(std::move(soundFile))), self(std::make_shared<AudioClip*>(this)) {
    const SoundReader reader(*file);
    if (reader.Frames() > 0) length = float(double(reader.Frames()) / reader.Rate());
    streamed = length > LONGEST_DECODED;
}

// A decoding that is still under way finds null here when it ends, and its result is dropped.
AudioClip::~AudioClip() {
    *self = nullptr;
    if (buffer && Audio::IsOpen()) alDeleteBuffers(1, &buffer);
}

void AudioClip::Load() {
    if (state != eAudioLoadState::Unloaded) return;
    if (length == 0 || streamed) {
        state = streamed ? eAudioLoadState::Loaded : eAudioLoadState::Failed;
        return;
    }
    state = eAudioLoadState::Loading;
    // The job shares the bytes, so they last even if the clip is destroyed meanwhile.
    Worker::Run([bytes = file] { return Decode(*bytes); },
                [clip = self](const Samples& samples) {
                    if (*clip) (*clip)->Take(samples);
                });
}

AudioClip::Samples AudioClip::Decode(const Bytes& file) {
    SoundReader reader(file);
    Samples samples{std::vector<int16_t>(size_t(2 * reader.Frames())), reader.Rate()};
    // The header's frame count only sizes the buffer; what was really decoded counts, two values
    // per frame.
    samples.stereo.resize(2 * reader.Read(samples.stereo));
    return samples;
}

void AudioClip::Take(const Samples& samples) {
    file = nullptr;
    if (samples.stereo.empty() || !Audio::IsOpen()) {
        state = eAudioLoadState::Failed;
        return;
    }
    state = eAudioLoadState::Loaded;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, AL_FORMAT_STEREO16, samples.stereo.data(), ALsizei(samples.stereo.size() * 2),
                 samples.rate);
}
