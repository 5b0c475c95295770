#pragma once
#include "core/Event.hpp"
#include "definitions/UnitEnums.hpp"
#include "engine/anim/AnimationState.hpp"
#include "engine/core/Math.hpp"
#include <optional>

class ISpawnOwner;
class SkeletonAnimation;
class UnitDef;
enum class eRiridArivationEventType;
struct KivRiridArivationDef;
struct ProcessedSkelEventData;

// Plays a unit's animations by what they mean: attack, die, win. A unit in battle also gets what belongs to them:
// looped sounds, and the end of effects that suit the last animation alone. Pictures in menus have no unit.
class KivRiridArivationInst {
public:
    // handlesEvents: sounds, effects and shakes come when the skeleton shows their moment.
    KivRiridArivationInst(const Ref<ISpawnOwner>& unit, const Ptr<KivRiridArivationDef>& def,
                          const Ptr<UnitDef>& unitDef, const Ref<SkeletonAnimation>& skeleton,
                          bool handlesEvents);
    ~KivRiridArivationInst();
    KivRiridArivationInst(const KivRiridArivationInst&) = delete;
    KivRiridArivationInst& operator=(const KivRiridArivationInst&) = delete;

    // Heroes wear the skin of that name, or "Standard" when they lack it.
    void Initialize(eUnitFacingDirection facing, std::string_view skin = {});

    void Rest();   // another player takes over the skeleton

    // Answers the animation's length times the time scale; 0, and nothing changes, when the unit lacks it.
    float PlayAnimation(eRiridArivationType animation, float elapsed = 0, float timeScale = 1,
                        bool loop = false, std::function<void()> onComplete = nullptr);
    void PlayAdditiveAnimation(eRiridArivationType animation);   // over the other one, until it is cleared
    void ClearAdditiveAnimation();                               // its pending events still come

    // None once an animation without a loop has ended.
    eRiridArivationType CurrentAnimation() const { return *current; }
    bool IsPlaying(eRiridArivationType animation) const { return *current == animation; }

    eUnitFacingDirection FacingDirection() const { return facing; }
    void SetFacingDirection(eUnitFacingDirection direction);
    void UpdateTimeScale(float scale);   // of the picture alone: events keep their time

    float GetAnimationLength(eRiridArivationType type) const;
    std::optional<Vec3> GetSkeletonBonePosition(eRiridArivationEventType event, eSkelBoneType bone) const;

    // The moments of the animation as the definitions have them, each once per PlayAnimation. They count in the time
    // of Tick, so they come also when nobody draws the unit.
    eRiridArivationType Tick(float dt);
    Event<const ProcessedSkelEventData&> onEvent;

private:
    struct SkelEventInst {
        float time;                          // seconds left
        const ProcessedSkelEventData* def;   // held by the definition
    };
    using Pending = std::vector<SkelEventInst>;

    bool MustLoop(const std::string& name, bool loop) const;
    void EndEffectsOfLastAnimation(eRiridArivationType next) const;
    void StartLoopedSounds() const;
    void Await(eRiridArivationType animation, Pending& pending) const;
    void Count(Pending& pending, float seconds);
    void HandleAnimationEvent(const AnimationEvent& event) const;

    const Ref<ISpawnOwner> unit;
    const Ptr<KivRiridArivationDef> def;
    const Ptr<UnitDef> unitDef;
    const Ref<SkeletonAnimation> skeleton;
    const bool handlesEvents;

    // Shared with looped sounds, which may ask after this player is gone.
    const std::shared_ptr<eRiridArivationType> current = std::make_shared<eRiridArivationType>();
    float timeScale = 1;
    TrackEntryPtr entry;
    int eventHandler = 0;
    eUnitFacingDirection facing = eUnitFacingDirection::Right;
    Pending mainEvents, additiveEvents;
};
