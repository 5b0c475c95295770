#pragma once
#include "battle/UnitAvatar.hpp"
#include "engine/anim/AnimationState.hpp"

enum class eEngineVisualState { Closed, Opening, Open, Closing };   // of a castle's gate

// The castle of a side: its gate opens when a troop is about to come, it cracks as it loses health, and it ends in
// explosions. It chooses its animations itself.
class EngineAvatar : public UnitAvatar {
public:
    bool finishedIntroAnimation = false;

    void SetContent(const MatchUpdate::Unit& unit, uint64_t packetId) override;
    void MoveToNewUpdate(const MatchUpdate::Unit& unit, uint64_t packetId) override;
    void OnMatchStart() override;
    void SetAnimation(eRiridArivationType, float, float, eUnitFacingDirection facing, bool = false) override;
    void PlayDeathAnimation(bool playAnimationsAndSounds = true) override;
    Routine PlayEndGameDeathAnimationCR(float delay) override;
    Routine PlayEngineIntroSequenceCR();

    // Its own two bars, which the screen feeds in every frame.
    void ShowEngineHPBar(float delay = 0);
    // Shares of health that are lost; the second one follows slowly.
    void SetHpBar(float above, float below);
    void HideEngineHPBar();

    // The gate of a battle without a server.
    void TutorialSetTimeUntilNextSpawn(float nextTime) { timeUntilNextSpawn = nextTime; }
    void TutorialTick(float /*dt*/) { UpdateEngineDoorState(); }
    eEngineVisualState VisualState() const { return doors; }

    Ref<Transform> Visual3D_Transform;   // everything that moves in the entrance
    Ref<ParticleSystem> FireEmberParticles_ParticleSystem, SmallFlameParticles_ParticleSystem,
        SmokeParticles_ParticleSystem;
    Ref<SkeletonAnimation> HpBarAbove_SkeletonAnimation, HpBarBelow_SkeletonAnimation;

private:
    void UpdateEngineDoorState();
    void MoveDoors(eEngineVisualState moving, eEngineVisualState moved);
    void UpdateEngineDamageState();
    void EnableDamageParticles(bool active);
    void PrepareHpBars(bool ours);
    Routine FirstFillCR();
    void FadeHpBars(bool show, float delay);
    void SetHpBarAlpha(float alpha);

    eEngineVisualState doors = eEngineVisualState::Closed;
    float timeUntilNextSpawn = -1;   // seconds; below 0 none is in sight
    size_t currentDamageStateIndex = 0;
    TrackEntryPtr aboveAnim, belowAnim;
    float barAlpha = 0, belowVal = 0, belowValV = 0;
    bool barsAreWanted = false;
    RoutineHandle barFadeCR, barFillCR;
};
