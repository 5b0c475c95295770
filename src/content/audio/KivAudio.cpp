/*
 * Plays effects, voices, dialogs and music through AudioSource components that Init adds to one
 * SceneObject. PlaySound and PlayVoice only queue a request; Tick starts it once its clip is
 * loaded and a pooled source is free, follows it as a PlayingSound and takes the source back at
 * its end. Music has two tracks of its own, which StartTrack swaps so that one tune can fade
 * beneath the next. As clips may come after the call, dialogs and tunes carry a request number,
 * and a clip whose number is outdated is dropped. All state is in `service`, which Init replaces.
 */
#include "content/audio/KivAudio.hpp"
#include "content/audio/AudioData.hpp"
#include "core/KivLogger.hpp"
#include "core/ListExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "engine/audio/Audio.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/audio/AudioSource.hpp"
#include "engine/audio/Mixer.hpp"
#include "engine/scene/SceneObject.hpp"
#include "engine/scene/Transform.hpp"
#include <cfloat>

constexpr int NONE = -1;

// A count of 1 is repeated too: its source loops, it has no delay, and GoesOn ends it after one
// clip length, while a plain sound ends when its source stops playing.
static bool IsRepeated(const SoundOptions& options) { return options.loopCount > 0 || options.loopCondition; }

struct SoundEffectRequest {
    Ptr<SoundFXDef> sound;
    Ptr<AudioClip> clip;
    SoundOptions options;
};

// A sound that is heard. Its source is one of the 24 until it ends.
struct PlayingSound {
    Ref<AudioSource> source;
    Ptr<AudioClip> clip;
    SoundOptions options;
    float volume = 1, basePitch = 1;
    float runningTime = 0;   // of a counted sound: since its last beginning
    int played = 0;
    bool repeats = false;

    // The later initializers read the member `options`, not the moved request, so `options` has to
    // stay declared before `volume`, `basePitch` and `repeats`.
    PlayingSound(SoundEffectRequest request, Ref<AudioSource> from, Ptr<MixerGroup> group)
        : source(std::move(from)), clip(std::move(request.clip)), options(std::move(request.options)),
          volume(options.volumeMul * request.sound->volume),
          basePitch(options.pitchOffset + request.sound->pitch +
                    Random::shared.Value() * request.sound->pitchVariance),
          repeats(IsRepeated(options)) {
        source->group = std::move(group);
        source->clip = clip;
        source->loop = repeats;
        source->pitch = basePitch;
        // An exception from volumeFunc must not leave the constructor: the source has already been
        // taken out of freeSources and would be lost to the pool.
        Guarded("PlayingSound::SetVolume", [this] { SetVolume(); });
        source->PlayDelayed(repeats ? 0 : options.delay);
    }

    void SetVolume() {
        source->volume = repeats && options.volumeFunc
                             ? options.volumeFunc() * KivAudio::SFXVolume()
                             : KivAudio::DistanceVolume(options.worldSource, volume);
    }

    // False once it has ended.
    bool Tick(float dt) {
        if (!source) return false;
        // A plain sound gets its volume at the start and from SetSFXVolume, not here, so it does
        // not follow a moving worldSource.
        if (!repeats) return source->Playing();
        runningTime += dt;
        if (!GoesOn()) return false;
        SetVolume();
        source->pitch = options.pitchFunc ? options.pitchFunc() : RaisedPitch();
        return true;
    }

private:
    // A count wins over loopCondition. With a clip of 2 seconds and a loopCount of 3, `played`
    // rises each time runningTime passes 2, and the sound ends just after 6 seconds. The excess is
    // carried over, so the frame length does not add up to an error.
    bool GoesOn() {
        if (options.loopCount <= 0) return options.loopCondition(runningTime);
        if (runningTime > clip->Length()) {
            runningTime -= clip->Length();
            ++played;
        }
        return played < options.loopCount;
    }
    // A conditional sound of 2 seconds that has run for 5 has 2 full repetitions: basePitch 1,
    // pitchDelta 0.1 and a present source pitch of 1 give 1.2. FLT_MIN keeps the divisor above
    // zero.
    float RaisedPitch() const {
        const float repetitions = std::floor(runningTime / clip->Length());
        return basePitch + options.pitchDelta * repetitions / std::max(std::abs(source->pitch), FLT_MIN);
    }
};

// One of two, so that a tune can fade beneath the next.
struct MusicTrack {
    Ref<AudioSource> source;
    int id = NONE;
    int request = 0;                         // that started it
    float volume = 1;                        // of its record and request
    float level = 1, before = 1, goal = 1;   // how far it is faded in
    float elapsed = 0, seconds = 0;
    bool stopsAtEnd = false;

    // Begins at the present level, so a fade that is broken off turns round without a jump.
    // Tick(0) applies it at once: with a duration of 0 the goal is reached, and the source stopped
    // if asked, within this call.
    void FadeTo(float newGoal, float duration, bool stopAtEnd = false) {
        before = level;
        goal = newGoal;
        elapsed = 0;
        seconds = duration < 0 ? KivAudio::Data().MusicCrossFadeDuration : duration;
        stopsAtEnd = stopAtEnd;
        Tick(0);
    }

    void Tick(float dt) {
        if (!source) return;
        elapsed += dt;
        const AudioData& data = KivAudio::Data();
        const Curve& curve = goal > before ? data.musicFadeIn : data.musicFadeOut;
        // Both curves give the share of the way, also downwards: from 0.8 to 0, a share of 0.25
        // leaves 0.8 - 0.8 * 0.25 = 0.6. With 0 seconds the goal is taken directly and nothing is
        // divided by zero.
        level = elapsed < seconds ? before + (goal - before) * curve.At(elapsed / seconds) : goal;
        source->volume = volume * level * KivAudio::MusicVolume();
        if (stopsAtEnd && elapsed >= seconds) source->Stop();
    }
};

struct AudioService {
    Ptr<AudioData> data;
    Ptr<Mixer> mixer;
    MusicTrack tracks[2];
    int current = 0;         // track; the other one is silent or fades
    int musicRequests = 0;   // so far
    int wantedMusic = 0;     // the request that counts: the tunes of others come too late
    std::vector<SoundEffectRequest> requests;
    std::vector<Ref<AudioSource>> freeSources;   // the one that has been free longest is taken first
    std::vector<PlayingSound> playing;
    IntMap<double> lastPlayed;   // by the sound's number, on this clock:
    double clock = 0;
    float sfxVolume = 0, musicVolume = 0;
    Ref<AudioSource> dialogSource;
    int dialogs = 0;   // so far; another one, or its end, silences the last
    Ref<Transform> listener;
};
static AudioService service;

// Can be called again for a new game. Volumes and listener return to their defaults, so
// SetSFXVolume, SetMusicVolume and SetListener have to follow it. Before the first Init there is
// no mixer, and the sounds requested until then are carried over.
void KivAudio::Init(const Ref<SceneObject>& audioObj) {
    AudioService fresh;
    if (!service.mixer) fresh.requests = std::move(service.requests);   // those of a game before are over
    service = std::move(fresh);
    service.mixer = KivRes::LoadRes<Mixer>("Audio/MasterMixer");
    // Tick takes a missing mixer to mean that Init has not run, so there has to be one even when
    // the asset is not found.
    if (!service.mixer) service.mixer = Ptr<Mixer>::Make();
    for (MusicTrack& track : service.tracks) {
        track.source = audioObj->AddComponent<AudioSource>();
        track.source->group = service.mixer->FindGroup("Music");
    }
    service.dialogSource = audioObj->AddComponent<AudioSource>();
    service.dialogSource->loop = true;
    for (int i = 0; i < AudioData::AudioBufferSize; ++i)
        service.freeSources.push_back(audioObj->AddComponent<AudioSource>());
}

const AudioData& KivAudio::Data() {
    if (!service.data) service.data = KivRes::LoadRes<AudioData>("Data/AudioData");
    if (!service.data) service.data = Ptr<AudioData>::Make();
    return *service.data;
}

static Ptr<SoundFXDef> Find(const IntMap<Ptr<SoundFXDef>>& table, int id) {
    const Ptr<SoundFXDef> def = ValueOrDefault(table, id);
    return def && !def->disable && def->HasClips() ? def : nullptr;
}

Ptr<SoundFXDef> KivAudio::LookupSoundWithEnabledClip(int sound) { return Find(Data().soundFxLookup, sound); }
Ptr<SoundFXDef> KivAudio::LookupVoiceWithEnabledClip(int voice) { return Find(Data().voicesLookup, voice); }

Ptr<SoundFXDef> KivAudio::LookupSound(int sound) {
    const auto def = LookupSoundWithEnabledClip(sound);
    return def ? def : LookupSoundWithEnabledClip(0);
}

// The length is known before Start decides, which may still drop the sound, so a result above 0
// does not promise that it will be heard.
static float Play(const Ptr<SoundFXDef>& sound, SoundOptions options) {
    if (!sound) return 0;
    if (options.loopCount == -1) options.loopCount = sound->loopCount;
    if (options.delay == 0) options.delay = sound->delay;
    // Shared, because the clip may come after this call.
    const auto length = std::make_shared<float>(0.0f);
    sound->GetClip([sound, length, options = std::move(options)](const Ptr<AudioClip>& clip) {
        clip->Load();
        *length = clip->Length();
        service.requests.push_back({sound, clip, options});
    });
    return *length;
}

float KivAudio::PlaySound(int sound, const SoundOptions& options) {
    return sound == NONE ? 0 : Play(LookupSound(sound), options);
}

float KivAudio::PlayVoice(int voice, const SoundOptions& options) {
    return voice == NONE ? 0 : Play(LookupVoice(voice), options);
}

void KivAudio::PlaySounds(std::span<const DelayedSoundFX> sounds) {
    for (const auto& [sound, delay] : sounds) PlaySound(sound, {.delay = delay});
}

void KivAudio::PlayDialog(int sound) {
    const auto def = sound == NONE ? nullptr : LookupSound(sound);
    if (!def) return;
    // The number is taken before the clip is there. If PlayDialog or StopDialog runs meanwhile,
    // `dialogs` has moved on and the late clip is ignored.
    def->GetClip([def, dialog = ++service.dialogs](const Ptr<AudioClip>& clip) {
        if (dialog != service.dialogs || !service.dialogSource) return;
        clip->Load();
        service.dialogSource->clip = clip;
        service.dialogSource->volume = service.sfxVolume * def->volume;
        service.dialogSource->Play();
    });
}

void KivAudio::StopDialog() {
    ++service.dialogs;
    if (service.dialogSource) service.dialogSource->Stop();
}

// False while the request has to wait.
static bool Start(SoundEffectRequest& request) {
    if (Audio::isPaused && !IsRepeated(request.options)) return true;   // late is worse than never
    // True takes the request off the queue, whether started or dropped. A failed clip would wait
    // for ever, so it is dropped; one that is loading, or finds no free source, is tried again
    // next frame.
    const auto state = request.clip->LoadState();
    if (state == eAudioLoadState::Failed) return true;
    if (state != eAudioLoadState::Loaded || service.freeSources.empty()) return false;

    const SoundFXDef& sound = *request.sound;
    // A reference, so that a start records its time while a dropped request leaves it alone. With
    // a minimum of 0.1 and a last start at 5.00, a request at 5.05 is dropped and one at 5.12 is
    // played.
    double& lastPlayed = service.lastPlayed[sound.soundId];
    if (service.clock - lastPlayed < double(sound.minimumTimeSinceLastPlay))
        return true;   // heard enough of it
    lastPlayed = service.clock;

    // Looked up before the move below, because `sound` refers into the request.
    Ptr<MixerGroup> group = service.mixer->FindGroup(sound.mixerGroup);
    if (!group) group = service.mixer->FindGroup("SoundFX");
    service.playing.emplace_back(std::move(request), Dequeue(service.freeSources), std::move(group));
    return true;
}

void KivAudio::Tick(float dt) {
    if (!service.mixer) return;   // before Init
    service.clock += double(dt);
    // Requests come before the playing sounds, so a source released in this frame serves a waiting
    // request from the next frame on. What stays keeps its order: the oldest request is tried
    // first.
    std::erase_if(service.requests, Start);
    std::erase_if(service.playing, [dt](PlayingSound& sound) {
        bool goesOn = false;   // also when a callback of its caller throws
        Guarded("PlayingSound::Tick", [&] { goesOn = sound.Tick(dt); });
        if (goesOn) return false;
        if (!sound.source) return true;
        sound.source->Stop();
        service.freeSources.push_back(sound.source);
        return true;
    });
    for (MusicTrack& track : service.tracks) track.Tick(dt);
}

static void StartTrack(const MusicDef& def, const Ptr<AudioClip>& clip, const MusicOptions& options,
                       int request) {
    // With neither fade option the old tune stops at once; with fadeOutCurrent alone the new one
    // has its full level from the start. A third tune during a fade takes over the source of the
    // one still fading and cuts it off.
    MusicTrack& last = service.tracks[service.current];
    service.current = 1 - service.current;
    MusicTrack& next = service.tracks[service.current];
    const bool isFaded = options.crossFade || options.fadeOutCurrent;
    last.FadeTo(0, isFaded ? options.crossFadeTime : 0, options.stopCurrent || !isFaded);
    last.id = NONE;

    next.id = def.musicId;
    next.request = request;
    next.volume = options.volume * def.volume;
    // FadeTo begins at `level` and writes the source's volume immediately, so both values are set
    // before it. It also clears stopsAtEnd, which would make the next Tick stop the new tune.
    next.level = 0;
    next.FadeTo(1, options.crossFade ? options.crossFadeTime : 0);
    next.source->clip = clip;
    next.source->pitch = def.pitch;
    next.source->loop = def.loop;
    next.source->Play();
}

float KivAudio::PlayMusic(int trackId, const MusicOptions& options) {
    if (trackId == NONE || trackId == 0) return 0;
    const auto found = Data().musicLookup.find(trackId);
    if (found == Data().musicLookup.end()) {
        KivLogger::LogError("[KivAudio] couldn't find music data/clip: {0}", trackId);
        return 0;
    }
    const MusicTrack& current = service.tracks[service.current];
    // Asking again for the present tune withdraws a later request: while A plays by request 1 and
    // B is loading by request 2, wantedMusic goes back to 1 and B's clip is dropped when it comes.
    if (current.id == trackId && !options.forced) {
        service.wantedMusic = current.request;
        return 0;
    }
    const int request = service.wantedMusic = ++service.musicRequests;

    const auto length = std::make_shared<float>(0.0f);
    const auto start = [def = found->second, options, request, length](const Ptr<AudioClip>& clip) {
        if (request != service.wantedMusic || !service.mixer) return;
        *length = clip->Length();
        StartTrack(*def, clip, options, request);
        if (options.nextTrackId == 0) return;
        RoutineHost::DelayedFunction(
            [request, next = options.nextTrackId, crossFade = options.crossFadeNext] {
                if (request == service.wantedMusic) PlayMusic(next, {.crossFade = crossFade});
            },
            clip->Length());
    };
    if (options.loadedClip) found->second->clip = options.loadedClip;
    found->second->GetClip(start);
    return *length;
}

void KivAudio::CrossFadeBack(float crossFadeTime, bool stopCurrent) {
    service.tracks[service.current].FadeTo(0, stopCurrent ? crossFadeTime : 0, true);
    service.current = 1 - service.current;
    MusicTrack& back = service.tracks[service.current];
    // The former tune's request counts again, so a tune that is still loading is dropped. If the
    // former one went on unheard, it is faded in where it has got to; a stopped source is started
    // below.
    service.wantedMusic = back.request;
    back.FadeTo(1, crossFadeTime);
    if (back.source && !back.source->Playing()) back.source->Play();
}

void KivAudio::FadeOutMusic(float duration) {
    service.tracks[1 - service.current].FadeTo(0, 0, true);   // what may still fade beneath it
    service.tracks[service.current].FadeTo(0, duration, true);
}

void KivAudio::StopMusic() {
    // Requests are numbered from 1, so 0 matches none: clips and following tunes that are still
    // due find themselves outdated.
    service.wantedMusic = 0;
    for (MusicTrack& track : service.tracks) {
        track.id = NONE;
        if (track.source) track.source->Stop();
    }
}

float KivAudio::SFXVolume() { return service.sfxVolume; }
float KivAudio::MusicVolume() { return service.musicVolume; }

void KivAudio::SetSFXVolume(float volume) {
    service.sfxVolume = volume;
    if (service.dialogSource) service.dialogSource->volume = volume;
    for (PlayingSound& sound : service.playing)
        if (sound.source) sound.SetVolume();
}

void KivAudio::SetMusicVolume(float volume) {
    service.musicVolume = volume;
    // A step of 0 leaves the fades where they are but brings the new setting to the sources at
    // once.
    for (MusicTrack& track : service.tracks) track.Tick(0);
}

void KivAudio::SetListener(const Ref<Transform>& transform) { service.listener = transform; }

// Only x and y count. With radii 7 and 10, a distance of 8.5 gives a share of 0.5 and half the
// volume; up to 7 it stays whole, from 10 on it is silent. The radii have to differ, as their
// difference is the divisor.
float KivAudio::DistanceVolume(const Ref<Transform>& source, float baseVolume) {
    const float whole = service.sfxVolume * baseVolume;
    if (!source || !service.listener) return whole;
    const float distance = glm::distance(Vec2(source->Position()), Vec2(service.listener->Position()));
    const AudioData& data = Data();
    const float share = (distance - data.fallOffMinRadius) / (data.fallOffMaxRadius - data.fallOffMinRadius);
    return whole * (1 - std::clamp(share, 0.0f, 1.0f));
}

void KivAudio::TransitionToSnapshot(const std::string& name, float seconds) {
    if (service.mixer && !service.mixer->TransitionTo(name, seconds)) {
        KivLogger::LogError("[KivAudio] ==>  Cound not find snapshot of name {0}", name);
    }
}

void KivAudio::TransitionToLowPass() { TransitionToSnapshot("LowPass", Data().toLowPassTime); }
void KivAudio::TransitionToMain() { TransitionToSnapshot("Main", Data().toMainTime); }
