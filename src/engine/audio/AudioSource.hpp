#pragma once
#include "engine/core/Ptr.hpp"
#include "engine/scene/Component.hpp"
#include <memory>

class AudioClip;
class AudioVoice;
struct MixerGroup;

// Plays one clip at a time. Volume, pitch, loop and group may change while it plays.
class AudioSource : public Component {
public:
    AudioSource();
    ~AudioSource() override;

    Ptr<AudioClip> clip;   // another clip, or none, ends what plays
    Ptr<MixerGroup> group;
    float volume = 1, pitch = 1;
    bool loop = false;

    void Play() { PlayDelayed(0); }
    void PlayDelayed(float seconds);
    void Stop();
    // Also true while it waits: for its delay, its clip to be loaded, or its turn.
    bool Playing() const { return current && current == clip; }

    void OnDisabled() override { Stop(); }

private:
    friend struct Audio;
    bool Advance(float dt);   // false once it has ended

    Ptr<AudioClip> current;              // what plays or waits to play
    std::unique_ptr<AudioVoice> voice;   // none while it waits
    float delay = 0;                     // seconds left
};
