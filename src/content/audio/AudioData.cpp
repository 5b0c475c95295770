#include "content/audio/AudioData.hpp"
#include "core/Attributes.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(SoundFXDef, void, niceName, bundleType, mixerGroup, soundId, clipPaths, volume, pitch,
          pitchVariance, minimumTimeSinceLastPlay, delay, disable, loopCount)
KV_RECORD(MusicDef, void, musicId, isBaked, niceName, clipPath, volume, pitch, loop)
KV_RECORD(AudioData, Asset, musicData, soundFXData, voiceData, musicFadeOut, musicFadeIn,
          MusicCrossFadeDuration, fallOffMaxRadius, fallOffMinRadius, toLowPassTime, toMainTime)
KV_MEMBERS(AudioData, ReflectiveAttribute())

// The bundle keeps what it has given out.
static void Load(eAssetBundleType from, const std::string& path, ClipCallback onLoaded) {
    KivRes::LoadResFromBundleAsync<AudioClip>(from, path,
                                              [onLoaded = std::move(onLoaded)](const Ptr<AudioClip>& clip) {
                                                  if (clip) onLoaded(clip);
                                              });
}

std::string SoundFXDef::ToString() const {
    return Formatted("{0} (Id: {1}, Clips: {2})", niceName, soundId, GetValueOrDefaultAt(clipPaths, 0, "NA"));
}
std::string MusicDef::ToString() const {
    return Formatted("{0} (Id: {1}, Path: {2})", niceName, musicId, clipPath);
}

void SoundFXDef::GetClip(ClipCallback onLoadedClip) const {
    if (HasClips()) Load(bundleType, RandElement(clipPaths), std::move(onLoadedClip));
}

void MusicDef::GetClip(ClipCallback onClipLoaded) const {
    if (clip) return onClipLoaded(clip);
    if (isBaked) return Load(eAssetBundleType::defaults, clipPath, std::move(onClipLoaded));
    RoutineHost::RunWhen([] { return KivRes::IsBundleLoaded(eAssetBundleType::music); },
                         [path = clipPath, onClipLoaded = std::move(onClipLoaded)] {
                             Load(eAssetBundleType::music, path, onClipLoaded);
                         });
}

void AudioData::OnLoaded() {
    for (const auto& def : musicData) musicLookup[def->musicId] = def;
    for (const auto& def : soundFXData) soundFxLookup[def->soundId] = def;
    for (const auto& def : voiceData) voicesLookup[def->soundId] = def;
}
