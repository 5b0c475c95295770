/*
 * Plays one clip through one OpenAL source. A decoded clip is attached as a single buffer, while a
 * streamed one goes through a ring of small buffers: each update takes back those that were
 * played, fills them with the next samples and queues them again. The settings are sent to OpenAL
 * only when they or the filter have changed.
 */
#include "engine/audio/AudioVoice.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/audio/SoundReader.hpp"
#include <AL/al.h>
#include <AL/alext.h>
#include <AL/efx.h>
#include <algorithm>
#include <array>

constexpr int PIECE_FRAMES = Audio::RATE / 10;
constexpr int PIECES = 20;   // 2 s: longer than any frame, so loading a scene leaves no gap
constexpr int PIECES_AT_START = 3, PIECES_PER_FRAME = 2;   // decoding one takes about 0.3 ms

struct AudioVoice::Stream {
    explicit Stream(std::span<const uint8_t> file) : reader(file) {
        alGenBuffers(PIECES, buffers.data());
        spare = buffers;
    }
    ~Stream() { alDeleteBuffers(PIECES, buffers.data()); }

    void Queue(uint32_t source, int most, bool loop) {
        for (; most > 0 && free > 0 && !atEnd; --most) {
            size_t count = reader.Read(piece);
            while (loop && count < PIECE_FRAMES) {
                reader.Rewind();
                const size_t more = reader.Read(std::span(piece).subspan(2 * count));
                if (more == 0) break;
                count += more;
            }
            // A short piece is the last one. If it is empty, no buffer is taken from `spare`.
            atEnd = count < PIECE_FRAMES;
            if (count == 0) return;
            const uint32_t buffer = spare[size_t(--free)];
            // OpenAL copies the samples, so `piece` can be filled again at once.
            alBufferData(buffer, AL_FORMAT_STEREO16, piece.data(), ALsizei(count * 4), reader.Rate());
            alSourceQueueBuffers(source, 1, &buffer);
        }
    }

    void TakeBackPlayed(uint32_t source) {
        ALint played = 0;
        alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
        if (played == 0) return;
        // The names return on top of the spare ones: with 17 free and one played, it goes to place
        // 17 and 18 are free.
        alSourceUnqueueBuffers(source, played, spare.data() + free);
        free += played;
    }

    SoundReader reader;
    std::array<uint32_t, PIECES> buffers{};
    std::array<uint32_t, PIECES> spare{};   // its first `free` places name those that are not queued
    int free = PIECES;
    bool atEnd = false;
    // Shared by all streams, so two of them must not be filled at the same time.
    static inline std::array<int16_t, 2 * PIECE_FRAMES> piece;
};

AudioVoice::AudioVoice(std::shared_ptr<AudioClip> loadedClip, const Settings& settings)
    : clip(std::move(loadedClip)) {
    alGenSources(1, &source);
    alSourcei(source, AL_DIRECT_CHANNELS_SOFT, AL_TRUE);
    if (clip->streamed) {
        // The stream borrows the clip's bytes. `clip` is declared before `stream` and therefore
        // outlives it.
        stream = std::make_unique<Stream>(*clip->file);
        stream->Queue(source, PIECES_AT_START, settings.loop);
    } else {
        alSourcei(source, AL_BUFFER, ALint(clip->buffer));
    }
    Apply(settings);
    alSourcePlay(source);
}

AudioVoice::~AudioVoice() {
    // OpenAL deletes no buffer that a source still uses; the stream's go later, with the members.
    alDeleteSources(1, &source);   // before its buffers
}

bool AudioVoice::Update(const Settings& settings) {
    if (settings != applied || appliedFilter != Audio::filterChanges) Apply(settings);
    if (stream) {
        // Taking back comes first, so that these buffers can be filled in the same frame.
        stream->TakeBackPlayed(source);
        stream->Queue(source, PIECES_PER_FRAME, settings.loop);
    }
    ALint state = 0;
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (state == AL_PLAYING) return true;
    // With every buffer free after the refill, there was nothing left to read: the clip is over.
    if (!stream || stream->free == PIECES) return false;
    alSourcePlay(source);   // the program stood still for longer than the queue lasts
    return true;
}

void AudioVoice::Mute() { alSourcef(source, AL_GAIN, 0); }

void AudioVoice::Apply(const Settings& settings) {
    alSourcef(source, AL_GAIN, std::max(settings.gain, 0.0f));
    // Slower ones would hold their source for ever.
    alSourcef(source, AL_PITCH, std::max(settings.pitch, 0.05f));
    // A stream repeats in Queue instead, as OpenAL would hold on to the queued pieces.
    if (!stream) alSourcei(source, AL_LOOPING, settings.loop);
    alSourcei(source, AL_DIRECT_FILTER, ALint(Audio::Filter()));
    applied = settings;
    appliedFilter = Audio::filterChanges;
}
