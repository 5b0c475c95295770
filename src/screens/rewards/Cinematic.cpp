/*
 * Plays a hero's film and controls the filter that bleaches a camera's picture. Play sets the
 * skin, starts the chain of moves and the delayed sounds, then runs the director and returns its
 * length, by which a caller can time what follows. The filter is added to a camera on first use
 * and keeps its intensity until another is set; at 0 it is not needed.
 */
#include "screens/rewards/Cinematic.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/Event.hpp"
#include "core/KivCR.hpp"
#include "core/KivUtils.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "engine/anim/Animator.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Filter.hpp"
#include "engine/draw/Material.hpp"
#include "engine/draw/RenderTarget.hpp"
#include "engine/ui/Label.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

KV_RECORD(CinematicPostProcess, CameraFilter, intensity)
KV_RECORD(CinematicSound, void, sound, delay)
KV_RECORD(CinematicRefs_World, BaseRefs, CinCamera3D, Director, Animation, sounds, moves)
KV_RECORD(CinematicRefs_UI, BaseRefs, CinCameraUI, CinLabel)

void CinematicPostProcess::Filter(const Texture& picture, RenderTarget& target) {
    // One material serves all cameras, so the intensity has to be set anew before each draw.
    static Material& material = *new Material("Unlit/CinematicPostProcess");
    static const int blend = PropertyId("_bwBlend");
    material.properties.Set(blend, intensity);
    DrawFilter(target, picture, &material);
}

Routine WhitenMenusCR(float from, float to) {
    const auto filter = GetOrAddComponent<CinematicPostProcess>(KivUI::camera->object);
    // The filter is checked on every step because its camera may go while the counter runs.
    const auto whiten = [filter](float intensity) {
        if (filter) filter->intensity = intensity;
    };
    return KivCR::FloatCounter(whiten, from, to, GameDefinition().fadeFromWhiteTime,
                               KivUI::curves().slowToFast);
}

float CinematicRefs_World::Play(const std::string& skin) {
    if (Animation->IsValid()) Animation->GetSkeleton().SetSkin(skin);
    PlayMove(0);
    for (const CinematicSound& cue : sounds) KivAudio::PlaySound(cue.sound, {.delay = cue.delay});
    Director->Play();
    return Director->Length();
}

void CinematicRefs_World::PlayMove(size_t index) {
    if (index >= moves.size()) return;
    // Of three moves, 0 and 1 play once and start their successor on completion, while 2 repeats.
    // The callback holds this object, which must outlive the track.
    const bool isLast = index + 1 == moves.size();
    const auto entry = Animation->State().Set(0, moves[index], isLast);
    if (!isLast) entry->onComplete = [this, index](TrackEntry&) { PlayMove(index + 1); };
}

void CinematicRefs_World::SetIntensity(float intensity) {
    GetOrAddComponent<CinematicPostProcess>(CinCamera3D->object)->intensity = intensity;
}

void CinematicRefs_UI::SetIntensity(float intensity) {
    GetOrAddComponent<CinematicPostProcess>(CinCameraUI->object)->intensity = intensity;
}
