#pragma once
#include "content/KivRes.hpp"
#include "core/IntMap.hpp"
#include "engine/core/Curve.hpp"

class AudioClip;

using ClipCallback = std::function<void(const Ptr<AudioClip>&)>;

// A sound effect or a voice line.
struct SoundFXDef {
    std::string niceName;
    eAssetBundleType bundleType = eAssetBundleType::chests;
    std::string mixerGroup = "SoundFX";
    int soundId = 0;
    std::vector<std::string> clipPaths;   // variants: each play takes one by chance
    float volume = 1, pitch = 1;
    float pitchVariance = 0;              // up to that much higher, by chance
    float minimumTimeSinceLastPlay = 0;   // seconds
    float delay = 0;                      // seconds
    bool disable = false;
    int loopCount = -1;   // how often it is played; once when it is not positive

    bool HasClips() const { return !clipPaths.empty(); }
    std::string ToString() const;
    // During the call when the clip was heard before, a little later otherwise, and never when there is none.
    void GetClip(ClipCallback onLoadedClip) const;
};

struct MusicDef {
    int musicId = 0;
    bool isBaked = false;   // it is shipped with the game: the others come with the bundle `music`
    std::string niceName;
    std::string clipPath;
    float volume = 1, pitch = 1;
    bool loop = true;
    Ptr<AudioClip> clip;   // one that a caller has handed in; those of bundles are kept there

    std::string ToString() const;
    // As above; a tune waits for its bundle while that is loading.
    void GetClip(ClipCallback onClipLoaded) const;
};

// All sounds and tunes by the numbers that the game knows them by.
class AudioData : public Asset {
public:
    static constexpr int AudioBufferSize = 24;   // effects that can be heard at once

    std::vector<Ptr<MusicDef>> musicData;
    std::vector<Ptr<SoundFXDef>> soundFXData, voiceData;
    Curve musicFadeOut, musicFadeIn;    // share of the way by share of the time
    float MusicCrossFadeDuration = 0;   // seconds
    // A sound is silent from the first on, and whole within the second.
    float fallOffMaxRadius = 10, fallOffMinRadius = 7;
    float toLowPassTime = 2, toMainTime = 1;   // seconds

    IntMap<Ptr<MusicDef>> musicLookup;
    IntMap<Ptr<SoundFXDef>> soundFxLookup, voicesLookup;

    void OnLoaded() override;
    static std::string GetAudioIdNiceNameFn(int id) { return "ID: " + std::to_string(id); }
};
