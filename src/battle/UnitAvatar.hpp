#pragma once
#include "battle/HeroEffects.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/ServerPlace.hpp"
#include "battle/StatusEffectVisuals.hpp"
#include "engine/core/Ptr.hpp"
#include "net/match/MatchUpdate.hpp"

class BoxCollider;
class CmpHpBar;
class KivRiridArivationInst;
class MeshRenderer;
class ParticleSystem;
class RuvududoDef;
class UnitDef;

// A hero or troop on the field, and what castles have in common with them. It shows what the server says; only the own
// hero begins to walk before the server has agreed. Avatars are pooled.
class UnitAvatar : public ISpawnOwner {
public:
    ~UnitAvatar() override;

    uint32_t unitId = 0;
    int teamId = 0, level = 0;
    UnitType unitType = UnitType::NotDefined;
    Ptr<UnitDef> unitDef;
    bool ourUnit = false;
    bool dead = false;   // or out of the server's sight: nothing that it says counts any more
    bool canMove = false;
    bool useHighlight = false;        // somebody's hero fights it
    bool doneRuvududoIntro = false;   // a hero's entrance is over
    float health = 0, maxHealth = 0;
    float targetHealthPercent = 1;   // before the last blow, for the bar that follows later
    ServerPlace place;
    uint64_t lastUpdatedPacketId = 0;
    Ref<CmpHpBar> hpBar;

    float HealthPercent() const { return maxHealth > 0 ? health / maxHealth : 0; }
    bool IsHero() const { return unitType == UnitType::Ruvududo; }

    virtual void SetContent(const MatchUpdate::Unit& unit, uint64_t packetId);
    virtual void MoveToNewUpdate(const MatchUpdate::Unit& unit, uint64_t packetId);
    virtual void Tick(float dt);   // while the match runs
    void TickAfterMatch(float dt);

    virtual void SetAnimation(eRiridArivationType animation, float timestamp, float timeScale);
    void PlayDelayedAnimation(eRiridArivationType animation, float delay);
    void PredictionMove(Vec3 there, float speed);
    void PlayVoice(int line) const;   // a RuvududoVoiceType; troops have none

    void OnMatchStart();
    void OnPostMatch();
    void CreateHpBar();
    virtual void PlayDeathAnimation();
    virtual Routine PlayEndGameDeathAnimationCR(float delay);   // when the match is lost
    Routine PlayRuvududoIntroSequenceCR();
    void Cleanup();   // back to the pool, at once

    int SPN_OwnerId() const override { return int(unitId); }
    bool SPN_IsDisposed() const override { return dead; }
    int SPN_TeamId() const override { return teamId; }
    int SPN_SortOrder() const override;
    bool SPN_IsFlipped() const override;
    Ref<SkeletonAnimation> SPN_Skeleton() const override { return Visual_SkeletonAnimation; }

    Ref<SkeletonAnimation> Visual_SkeletonAnimation;
    Ref<MeshRenderer> Visual_MeshRenderer;
    Ref<BoxCollider> Visual_BoxCollider;   // what players tap
    Ref<Transform> Target_Transform;       // the mark on whom the own hero fights
    Ref<ParticleSystem> PassiveHealing_ParticleSystem;

protected:
    // Flows that outlive a wait ask: in the meantime the avatar may serve another unit.
    bool IsStill(uint32_t id) const { return object && unitId == id; }
    void CommonDeathCleanup();
    void ShowOverlay(Color color);   // over the picture, as far as its alpha says

    std::unique_ptr<KivRiridArivationInst> animations;

private:
    void ShowHit(const MatchUpdate::Unit& unit);
    void ShowHitSpark(int attackerId);
    void ShowAnimation(const MatchUpdate::Unit& unit);
    void ShowTargets(const MatchUpdate::Unit& unit);
    void ShowColors(float dt);
    Color DamageTint() const;
    void DieAsHero();
    Routine DieCR();

    eRiridArivationType currentAnimation = eRiridArivationType::None;
    eRiridArivationType serverAnimation = eRiridArivationType::None;
    float lastStart = 0, lastTimestamp = 0;
    int predictedRecords = 0;   // so many of the server's next records may still say that the own hero stands
    float damageFlash = 0, damageFlashLength = 0;   // seconds left, and in all
    float highlightTime = 0;
    StatusEffectVisuals statusEffects;
    HeroEffects heroEffects;
};
