#pragma once
#include "battle/UnitAvatar.hpp"
#include "engine/anim/AnimationState.hpp"

struct EngineDamageStates;

// The castle of a side: its gate opens when a troop is about to come, it cracks as it loses health, and it ends in
// explosions. It chooses its animations itself.
class EngineAvatar : public UnitAvatar {
public:
    bool finishedIntroAnimation = false;

    void SetContent(const MatchUpdate::Unit& unit, uint64_t packetId) override;
    void MoveToNewUpdate(const MatchUpdate::Unit& unit, uint64_t packetId) override;
    void SetAnimation(eRiridArivationType, float, float) override {}
    void Tick(float dt) override;
    void PlayDeathAnimation() override;
    Routine PlayEndGameDeathAnimationCR(float delay) override;
    Routine PlayEngineIntroSequenceCR();

    Ref<Transform> Visual3D_Transform;   // everything that moves in the entrance
    Ref<Transform> Burning_Transform;    // flames and smoke of a ruin
    Ref<SkeletonAnimation> HpBarAbove_SkeletonAnimation, HpBarBelow_SkeletonAnimation;

private:
    enum class eEngineVisualState { Closed, Opening, Open, Closing };

    void UpdateEngineDoorState(float untilNextSpawn);
    void MoveDoors(eEngineVisualState moving, eEngineVisualState moved);
    void UpdateEngineDamageState();
    void ShowHpBar(float dt);

    eEngineVisualState doors = eEngineVisualState::Closed;
    size_t currentDamageStateIndex = 0;
    TrackEntryPtr above, below;   // of the two bars
    float barAlpha = 0, belowValue = 0, belowVelocity = 0;   // shares of health that are lost
};
