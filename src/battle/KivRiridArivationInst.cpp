/*
 * Plays a unit's animations on one skeleton by their type and reports their moments. PlayAnimation
 * sets the main animation on track 0 and PlayAdditiveAnimation lays a looped one over it on track
 * 1; both queue the events the definition has for them. Tick counts the queues down and passes
 * those due, sounds apart, to onEvent, while events of the skeleton itself go to
 * HandleAnimationEvent. The type now playing is shared with running sounds, which end when it
 * changes. Initialize hooks the player to the skeleton, and Rest unhooks it.
 */
#include "battle/KivRiridArivationInst.hpp"
#include "battle/BattleStage.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/KSpawner.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/KivLogger.hpp"
#include "core/ListPool.hpp"
#include "definitions/KivRiridArivationDef.hpp"
#include "definitions/ProcessedRiridArivationDataFile.hpp"
#include "definitions/UnitDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Random.hpp"

using enum eRiridArivationType;

static bool Is(const UnitDef& def, UnitType type, int id) {
    return def.id == id && def.GetUnitType() == type;
}

KivRiridArivationInst::KivRiridArivationInst(const Ref<ISpawnOwner>& unit,
                                             const Ptr<KivRiridArivationDef>& def,
                                             const Ptr<UnitDef>& unitDef,
                                             const Ref<SkeletonAnimation>& skeleton, bool handlesEvents)
    : unit(unit), def(def), unitDef(unitDef), skeleton(skeleton), handlesEvents(handlesEvents) {}

KivRiridArivationInst::~KivRiridArivationInst() { Rest(); }

void KivRiridArivationInst::Rest() {
    *current = None;
    // Both callbacks capture this player, which the skeleton may outlive, so they are cut here.
    // Emptying entry and eventHandler on the way lets Rest run twice.
    if (entry) std::exchange(entry, {})->onComplete = nullptr;
    if (skeleton && eventHandler) skeleton->State().RemoveEventHandler(std::exchange(eventHandler, 0));
    mainEvents.clear();
    additiveEvents.clear();
}

void KivRiridArivationInst::Initialize(eUnitFacingDirection direction, std::string_view skin) {
    def->Initialize();
    facing = direction;
    timeScale = 1;
    if (!def->skeletonData) return;

    skeleton->initialFlipX = direction == eUnitFacingDirection::Left;
    skeleton->data = def->skeletonData;
    skeleton->Initialize();
    if (!skin.empty() && unitDef && unitDef->GetUnitType() == UnitType::Ruvududo) {
        Skeleton& hero = skeleton->GetSkeleton();
        if (!hero.SetSkin(skin)) hero.SetSkin("Standard");
        hero.ToRest();
        skeleton->State().ClearAll();
        skeleton->Advance(0);
    }
    if (handlesEvents)
        eventHandler = skeleton->State().AddEventHandler(
            [this](TrackEntry&, const AnimationEvent& event) { HandleAnimationEvent(event); });
}

// Abilities that last as long as the server says, and a unit that glides along in one long step.
bool KivRiridArivationInst::MustLoop(const std::string& name, bool loop) const {
    struct Exception {
        const char* name;
        UnitType type;
        int id;
        bool loop;
    };
    // The first row that fits name, unit type and id overrides what the caller asked for. The Walk
    // of TeamFighter 18 is thus played once even with loop true, so it ends and the current
    // animation becomes None.
    static constexpr Exception EXCEPTIONS[] = {
        {"Ability1_Idle", UnitType::TeamFighter, 13, true}, {"Ability3_Idle", UnitType::Ruvududo, 2, true},
        {"Attack", UnitType::TeamFighter, 19, true},        {"Walk", UnitType::TeamFighter, 18, false},
        {"Ability2_Idle", UnitType::Ruvududo, 5, true},
    };
    if (unit && unitDef)
        for (const Exception& e : EXCEPTIONS)
            if (name == e.name && Is(*unitDef, e.type, e.id)) return e.loop;
    return loop;
}

// Only the coming animation is looked at: for Ruvududo 2, Ability3_Start to Ability3_Idle despawns
// nothing, Ability3_End to Idle despawns what is flagged KilledIfAnimChanges.
void KivRiridArivationInst::EndEffectsOfLastAnimation(eRiridArivationType next) const {
    // This hero's last ability keeps its effects through all of its parts.
    const bool keeps = (next == Ability3_Start || next == Ability3_Idle || next == Ability3_End) && unitDef &&
                       Is(*unitDef, UnitType::Ruvududo, 2);
    if (unit && !keeps)
        KSpawner::DespawnAll(eSpawnType::None, unit->SPN_OwnerId(), eSpawnFlags::KilledIfAnimChanges);
}

void KivRiridArivationInst::StartLoopedSounds() const {
    if (!unit || !unitDef) return;
    for (const LoopSoundAnimPair& pair : unitDef->loopingSounds) {
        if (pair.animation != *current) continue;
        // The condition holds the type weakly and the pair by value, so it can still be asked, and
        // answers false, once this player is gone.
        KivAudio::PlaySound(pair.sound, {.loopCondition = [playing = std::weak_ptr(current), pair](float) {
                                const auto now = playing.lock();
                                return now && *now == pair.animation;
                            }});
    }
}

float KivRiridArivationInst::PlayAnimation(eRiridArivationType animation, float elapsed, float scale,
                                           bool loop, std::function<void()> onComplete) {
    const std::string& name = def->GetAnimationName(animation);
    if (name.empty() || !skeleton || !skeleton->IsValid()) return 0;
    // The old type must still be in current here. Playing the same animation again keeps its
    // effects.
    if (*current != animation) EndEffectsOfLastAnimation(animation);
    *current = animation;
    StartLoopedSounds();

    // The old entry is cut off first: finishing later, it would set current to None under the new
    // animation.
    if (entry) entry->onComplete = nullptr;
    entry = skeleton->State().Set(0, name, MustLoop(name, loop));
    entry->timeScale = scale;
    skeleton->Advance(0);
    // A random value of 0.25 starts an idle of 2 seconds at 0.5, and elapsed is then ignored.
    // Otherwise a negative elapsed counts as 0.
    const bool startsAnywhere = animation == Idle && unit && unitDef && unitDef->randomizeIdle;
    entry->SetTime(startsAnywhere ? entry->End() * Random::shared.Value() : std::max(0.0f, elapsed));
    Await(animation, mainEvents);
    timeScale = scale;
    // A loop keeps current and never calls back. For the rest current becomes None before the
    // call, so that an animation the callback starts is not wiped out afterwards.
    entry->onComplete = [this, onComplete = std::move(onComplete)](TrackEntry& ended) {
        if (ended.loop) return;
        *current = None;
        const auto call = onComplete;   // it may play the next animation, which drops this callback
        if (call) call();
    };
    return entry->End() * scale;
}

// Leaves current, entry and timeScale to the main animation. The track loops, but its events are
// queued once per call and count down at the main animation's scale.
void KivRiridArivationInst::PlayAdditiveAnimation(eRiridArivationType animation) {
    const std::string& name = def->GetAnimationName(animation);
    if (name.empty() || !skeleton || !skeleton->IsValid()) return;
    skeleton->State().Set(1, name, true);
    skeleton->Advance(0);
    Await(animation, additiveEvents);
}

void KivRiridArivationInst::ClearAdditiveAnimation() {
    if (!skeleton) return;
    skeleton->State().SetEmpty(1);
    skeleton->Advance(0);
}

void KivRiridArivationInst::SetFacingDirection(eUnitFacingDirection direction) {
    // Without a valid skeleton the old direction is kept, so that the same call can work later
    // instead of returning early as already done.
    if (facing == direction || !skeleton || !skeleton->IsValid()) return;
    facing = direction;
    skeleton->GetSkeleton().flipX = direction == eUnitFacingDirection::Left;
    skeleton->Advance(0);
}

void KivRiridArivationInst::UpdateTimeScale(float scale) {
    if (entry) entry->timeScale = scale;
}

float KivRiridArivationInst::GetAnimationLength(eRiridArivationType type) const {
    return def->GetAnimationLength(type);
}

std::optional<Vec3> KivRiridArivationInst::GetSkeletonBonePosition(eRiridArivationEventType event,
                                                                   eSkelBoneType bone) const {
    return def->GetSkeletonBonePosition(*current, event, bone);
}

void KivRiridArivationInst::Await(eRiridArivationType animation, Pending& pending) const {
    // Events still waiting from the animation before are dropped: one cut short before its hit
    // never reports it.
    pending.clear();
    for (const ProcessedSkelEventData& event : def->GetEventsForAnimation(animation))
        pending.push_back({event.frameTimeSeconds, &event});
}

eRiridArivationType KivRiridArivationInst::Tick(float dt) {
    // At scale 2 a dt of 0.05 takes 0.1 seconds off each event. A scale set by a handler counts
    // from the next Tick.
    const float seconds = timeScale * dt;
    Count(mainEvents, seconds);
    Count(additiveEvents, seconds);
    return *current;
}

void KivRiridArivationInst::Count(Pending& pending, float seconds) {
    if (pending.empty()) return;
    auto due = ListPool::Get<const ProcessedSkelEventData*>(int(pending.size()));
    // An event at 0 seconds comes with the first Tick, not within PlayAnimation. Several due at
    // once are reported in the definition's order, whatever their times.
    std::erase_if(pending, [&](SkelEventInst& event) {
        event.time -= seconds;
        if (event.time <= 0) due.push_back(event.def);
        return event.time <= 0;
    });
    // Only now: a handler may play the next animation. Sounds come from the skeleton's own events.
    for (const ProcessedSkelEventData* event : due)
        if (event->eventType != eRiridArivationEventType::Sound) onEvent(*event);
}

void KivRiridArivationInst::HandleAnimationEvent(const AnimationEvent& event) const {
    if (event.name == "Sound") {
        KivAudio::PlaySound(event.intValue);
    } else if (event.name == "Spawn") {
        KSpawner::Spawn(eSpawnType(event.intValue), unit);
    } else if (event.name == "Shake") {
        SafeInvoke(BattleStage::shakeScreen, eScreenShake(event.intValue));
    } else if (event.name == "Effect") {
        KivLogger::LogError(
            "{0} of unit {1} has an event Effect, which is not used any more: nothing is shown",
            def->GetAnimationName(*current), unitDef ? unitDef->id : 0);
    }
}
