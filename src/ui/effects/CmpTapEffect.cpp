/*
 * Plays a sound and a short animation where a touch fell. Spawn only makes the component;
 * SetContent places it and starts the animation whose end destroys it, so one without SetContent
 * stays.
 */
#include "ui/effects/CmpTapEffect.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/KivRandom.hpp"
#include "core/TransformExtensions.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "tuning/GameDef.hpp"

KV_RECORD(CmpTapEffect, KivCmp, Tap_SkeletonAnimation)

Ref<CmpTapEffect> CmpTapEffect::Spawn(const Ref<Transform>& parent) {
    return ObjFromPrefab<CmpTapEffect>(parent);
}

void CmpTapEffect::SetContent(Vec2 worldPos) {
    const GameDef& gameDef = GameDefinition();
    KivAudio::PlaySound(gameDef.tapSoundEffect);
    transform->SetPosition(Vec3(worldPos, 0));
    transform->SetLocalEuler({0, 0, KivRandom::RangeInclusive(0.0f, 360.0f)});
    SetScale(Tap_SkeletonAnimation->transform, gameDef.tapEffectScale);
    AnimationState& state = Tap_SkeletonAnimation->State();
    state.ClearAll();
    // Not looped, so its completion marks the end of the effect.
    state.Set(0, "Generic_Tap", false)->onComplete = [this](TrackEntry&) { Destroy(); };
}
