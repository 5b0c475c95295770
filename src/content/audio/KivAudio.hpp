#pragma once
#include "engine/core/Ptr.hpp"
#include <functional>
#include <span>
#include <string>

class AudioClip;
class AudioData;
class SceneObject;
class Transform;
enum class eMusicType;
enum class eSoundFXType;
struct SoundFXDef;

struct SoundOptions {
    float pitchOffset = 0, volumeMul = 1;
    float delay = 0;      // seconds; 0: the sound's own. Repeated sounds have none
    int loopCount = -1;   // how often it is played; -1: as its record says
    std::function<bool(float seconds)> loopCondition;   // repeats the sound for as long as this holds
    float pitchDelta = 0;                               // higher with each repetition of loopCondition
    Ref<Transform> worldSource;                     // where it comes from: the listener may be too far away
    std::function<float()> volumeFunc, pitchFunc;   // of a repeated sound, asked every frame
};

struct MusicOptions {
    bool crossFade = false;        // both tunes are heard for a while; without it the new one begins at once
    bool fadeOutCurrent = false;   // and the old one fades beneath it
    float crossFadeTime = -1;      // seconds; -1: as the table says
    bool stopCurrent = true;       // or it goes on unheard, for CrossFadeBack
    float volume = 1;
    bool forced = false;   // begins again when it plays already
    Ptr<AudioClip> loadedClip;
    int nextTrackId = 0;   // follows when this one has ended
    bool crossFadeNext = false;
};

struct DelayedSoundFX {
    int sound = 0;
    float delay = 0;
};

// Plays sounds, voices and tunes by their numbers. Number -1 is none, and one that is unknown or whose bundle is
// not loaded stays unheard.
class KivAudio {
public:
    static void Init(const Ref<SceneObject>& audioObj);   // which will hold the sources
    static void Tick(float dt);                           // once a frame
    static const AudioData& Data();

    // None for one that is unknown, switched off or without clips; for that LookupSound answers sound 0.
    static Ptr<SoundFXDef> LookupSoundWithEnabledClip(int sound);
    static Ptr<SoundFXDef> LookupVoiceWithEnabledClip(int voice);
    static Ptr<SoundFXDef> LookupSound(int sound);
    static Ptr<SoundFXDef> LookupVoice(int voice) { return LookupVoiceWithEnabledClip(voice); }

    // Both answer the length in seconds when the sound is at hand, else 0.
    static float PlaySound(int sound, const SoundOptions& options = {});
    static float PlaySound(eSoundFXType sound, const SoundOptions& options = {}) {
        return PlaySound(int(sound), options);
    }
    static float PlayVoice(int voice, const SoundOptions& options = {});
    static void PlaySounds(std::span<const DelayedSoundFX> sounds);
    static void PlayDialog(int sound);   // repeats it until it is stopped
    static void StopDialog();

    // The newest request counts, also when its tune comes later than that of another.
    static float PlayMusic(int trackId, const MusicOptions& options = {});
    static float PlayMusic(eMusicType track, const MusicOptions& options = {}) {
        return PlayMusic(int(track), options);
    }
    // To the tune of before. The present one fades out meanwhile with `stopCurrent`, else it ends at once.
    static void CrossFadeBack(float crossFadeTime = -1, bool stopCurrent = false);
    static void FadeOutMusic(float duration = -1);
    static void StopMusic();

    // Of the player's settings: 0 to 1, and 0 until they are set.
    static float SFXVolume();
    static void SetSFXVolume(float volume);
    static float MusicVolume();
    static void SetMusicVolume(float volume);

    static void SetListener(const Ref<Transform>& transform);
    static float DistanceVolume(const Ref<Transform>& source, float baseVolume);

    static void TransitionToSnapshot(const std::string& name, float seconds = 1);
    static void TransitionToLowPass();   // as from behind a wall
    static void TransitionToMain();
};
