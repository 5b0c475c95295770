/*
 * Takes a clip from the request to play it to its end. PlayDelayed puts the source on the list of
 * Audio, whose update calls Advance until that returns false and then Stop. A source has `current`
 * set as long as it is on that list.
 */
#include "engine/audio/AudioSource.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/audio/AudioVoice.hpp"
#include "engine/audio/Mixer.hpp"
#include "engine/core/Record.hpp"
#include <cmath>

constexpr float LATEST = 0.09f;   // seconds that an effect waits for its turn
constexpr float SHORT = 5;        // seconds: tunes don't wait, for the next one enters on time

KV_RECORD(AudioSource, Component, clip, volume, pitch, loop)

AudioSource::AudioSource() = default;
AudioSource::~AudioSource() { Stop(); }

void AudioSource::PlayDelayed(float seconds) {
    Stop();
    if (!clip || !IsActiveAndEnabled()) return;
    clip->Load();
    current = clip;
    delay = seconds;
    Audio::Add(this);
}

void AudioSource::Stop() {
    if (!current) return;
    if (voice) Audio::LetFade(std::move(voice));
    current = nullptr;
    Audio::Remove(this);
}

bool AudioSource::Advance(float dt) {
    if (current != clip) return false;
    const AudioVoice::Settings settings{
        .gain = volume * (group ? std::pow(10.0f, group->volume / 20) : 1), .pitch = pitch, .loop = loop};
    if (voice) return voice->Update(settings);

    delay -= dt;
    // Starts in the frame nearest to the delay: at 16 ms a frame, 20 ms becomes 4, then -12, and
    // starts in the second frame.
    if (delay > -dt / 2 || current->LoadState() == eAudioLoadState::Loading) return true;
    if (current->LoadState() == eAudioLoadState::Failed) return false;
    // The length is tested first, so that a tune doesn't use up the turn.
    if (current->Length() < SHORT && !Audio::TakeTurn() && delay > -LATEST) return true;
    voice = std::make_unique<AudioVoice>(current, settings);
    return true;
}
