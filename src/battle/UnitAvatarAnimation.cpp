/*
 * Keeps a unit's skeleton playing what the server's records say, and lets a walk start before the
 * server confirms it. ShowAnimation takes each record, switches form through Transmute when needed
 * and passes the animation to SetAnimation, which drops repeats and adds voices for the own hero.
 * PredictionMove starts its walk the same way and has the next few Idle records passed over.
 * Highlight runs apart from this, as a coloured overlay with one routine at a time.
 */
#include "battle/Game.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/RoutineHost.hpp"
#include "definitions/RuvududoDef.hpp"
#include "tuning/GameDef.hpp"

constexpr int PREDICTED_RECORDS = 3;
constexpr int GLIDING_TROOP = 18;   // moves in one long step, at whatever speed

using enum eRiridArivationType;

static bool HasOtherForm(const UnitDef& def) {
    return def.transmutation && def.transmutation->enabled && def.transmutation->animationOverrideDef;
}

KivRiridArivationInst& UnitAvatar::Animations() const {
    return transmuteAnimations ? *transmuteAnimations : *animations;
}

// Both forms share one skeleton, which is built anew: what played on it begins again.
void UnitAvatar::Transmute(bool toOtherForm) {
    transmuteAnimations = nullptr;
    animations->Rest();
    if (toOtherForm && HasOtherForm(*unitDef))
        transmuteAnimations = std::make_unique<KivRiridArivationInst>(
            this, unitDef->transmutation->animationOverrideDef, unitDef, Visual_SkeletonAnimation, true);
    Animations().Initialize(facingDirection, skinName);
    Animations().PlayAnimation(Idle, 0, 1, true);
    if (additiveAnimation != None) Animations().PlayAdditiveAnimation(additiveAnimation);
    // With None here, the next SetAnimation cannot be taken for a repeat, so the running animation
    // is started again on the new skeleton.
    currentAnimation = None;
    KSpawner::FindBonesAgain(SPN_OwnerId());
}

void UnitAvatar::ShowAnimation(const MatchUpdate::Unit& unit) {
    facingDirection = unit.facing;
    if (HasOtherForm(*unitDef) && unit.transmutated != bool(transmuteAnimations))
        Transmute(unit.transmutated);
    if (unit.serializedState.animChanged) serverAnimation = unit.animationId;
    lastTimestamp = unit.animationTimestamp;

    // The server may still say for a few records that the own hero stands, after the player has sent it off.
    const bool walksAhead = currentAnimation == Move && serverAnimation == Idle && predictedRecords > 0;
    // The count goes down after walksAhead has read it: an order sets it to 3, so Idle is passed
    // over in records 1 to 3 and obeyed in record 4.
    predictedRecords = std::max(predictedRecords - 1, 0);
    if (walksAhead)
        Animations().SetFacingDirection(facingDirection);
    else
        SetAnimation(serverAnimation, unit.animationTimestamp, unit.animationSpeed, unit.facing);

    if (!unit.serializedState.additiveAnimationChanged || unit.additiveAnimationId == additiveAnimation)
        return;
    additiveAnimation = unit.additiveAnimationId;
    if (additiveAnimation == None)
        Animations().ClearAdditiveAnimation();
    else
        Animations().PlayAdditiveAnimation(additiveAnimation);
}

void UnitAvatar::SetAnimation(eRiridArivationType animation, float timestamp, float timeScale,
                              eUnitFacingDirection facing, bool force) {
    if (dead) return;
    facingDirection = facing;
    Animations().SetFacingDirection(facing);
    // The same animation with a new timestamp is a new start, so two attacks in a row both play;
    // the same pair again would only restart what is running.
    if (animation == currentAnimation && timestamp == lastStart && !force) return;
    lastStart = timestamp;
    currentAnimation = animation;
    if (animation == Victory) Animations().ClearAdditiveAnimation();
    // The start is given relative to now: a timestamp of 10.0 at match time 10.2 passes -0.2, for
    // an animation begun 0.2 seconds ago.
    Animations().PlayAnimation(animation, timestamp - Game::instance->MatchTime(), timeScale,
                               GameDefinition().AnimationLoops(animation));
    if (!ourUnit || !IsHero()) return;
    if (animation == Attack) PlayVoice(RuvududoVoiceType::Attack);
    if (animation == Ability1_Start) PlayVoice(RuvududoVoiceType::Ability_1);
    if (animation == Ability2_Start) PlayVoice(RuvududoVoiceType::Ability_2);
    if (animation != Ability3_Start) return;
    PlayVoice(RuvududoVoiceType::Ability_3);
    KivAudio::PlaySound(eSoundFXType::HeroPreUltimate);
}

void UnitAvatar::PlayDelayedAnimation(eRiridArivationType animation, float delay) {
    // The avatar may be gone or in use for another unit when the delay ends, so both the Ref and
    // the owner id are checked.
    Game::instance->After(delay, [self = Ref(this), animation, use = SPN_OwnerId()] {
        if (self && self->IsStill(use)) self->SetAnimation(animation, 0, 1, self->facingDirection);
    });
}

void UnitAvatar::PredictionMove(Vec3 there, float speed) {
    const Vec3 way = there - place.position;
    // Only a standing or walking unit is sent off, so an attack is not cut short. A way of zero
    // length is refused because normalizing it would divide by zero.
    if (dead || !canMove || glm::length(way) <= 0 || (currentAnimation != Idle && currentAnimation != Move))
        return;
    predictedRecords = PREDICTED_RECORDS;
    place.velocity = glm::normalize(way) * speed;
    place.destination = there;
    SetAnimation(Move, lastTimestamp, speed * unitDef->moveAnimSpeedRatio, facingDirection);
}

void UnitAvatar::UpdateMoveAnimation() {
    if (currentAnimation != Move || (unitType == UnitType::TeamFighter && unitDef->id == GLIDING_TROOP))
        return;
    Animations().UpdateTimeScale(glm::length(place.velocity) * unitDef->moveAnimSpeedRatio);
}

float UnitAvatar::GetAnimationLength(eRiridArivationType animation) const {
    return animations ? animations->GetAnimationLength(animation) : 0;
}

void UnitAvatar::PlayVoice(RuvududoVoiceType line) const {
    if (ruvududoDef) ruvududoDef->PlayVoice(line);
}

void UnitAvatar::TickAnimation(float dt) {
    if (animations) animations->Tick(dt);
}

Event<const ProcessedSkelEventData&>* UnitAvatar::AnimationEvents() {
    return animations ? &animations->onEvent : nullptr;
}

// The routine keeps args as a pointer, so it must outlive the whole effect, start delay included.
void UnitAvatar::Highlight(const UIHighlightArgs& args, std::function<void()> onFinished, float startDelay) {
    RoutineHost::StopCR(currentEffectCR);
    currentEffectCR = RoutineHost::StartCR(HighlightCR(&args, args.time, std::move(onFinished), startDelay));
}

Routine UnitAvatar::HighlightCR(const UIHighlightArgs* args, float seconds, std::function<void()> onFinished,
                                float startDelay) {
    if (startDelay > 0) co_yield Seconds{startDelay};
    for (float since = 0; since < seconds && object;) {
        since += RoutineHost::dt;
        Color color = args->color();
        // The time is raised before it is used, so the last step may pass the end: 0.06-second
        // frames in a 0.1-second flash give 0.6, then 1.2, which is clamped to 1.
        color.a = args->curve.At(Clamp01(since / seconds)) * args->highlightMax;
        ShowOverlay(color);
        co_yield NextFrame{};
    }
    if (!object) co_return;
    ShowOverlay(Color::CLEAR);
    if (onFinished) onFinished();
}
