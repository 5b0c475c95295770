#pragma once
#include "battle/HeroEffects.hpp"
#include "battle/ISpawnOwner.hpp"
#include "battle/ServerPlace.hpp"
#include "battle/StatusEffectVisuals.hpp"
#include "core/Event.hpp"
#include "engine/core/Ptr.hpp"
#include "net/match/MatchUpdate.hpp"

class BoxCollider;
class CmpHpBar;
class KivRiridArivationInst;
class MeshRenderer;
class ParticleSystem;
class RuvududoDef;
class SkeletonAutoDepth;
class UnitDef;
enum class RuvududoVoiceType;
struct ProcessedSkelEventData;
struct TeamColorDef;
struct UIHighlightArgs;

constexpr float GetSignEX(eUnitFacingDirection facing) {
    return facing == eUnitFacingDirection::Left ? -1 : 1;
}

// How hard a blow shakes a bar, 0 to 1.
inline float ImpactOf(float damage, float least, float most) {
    return most > least ? Clamp01((damage - least) / (most - least)) : 1;
}

// Materials of the opponent's colours, in place of the unit's own ones.
void SwapMaterials(const UnitDef& def, SkeletonAnimation& body, bool swap);

// A hero or troop on the field, and what castles have in common with them. It shows what the server says; only the own
// hero begins to walk before the server has agreed.
//
// Avatars are pooled: whoever keeps one for a while keeps its SPN_OwnerId, too, and asks IsStill.
class UnitAvatar : public ISpawnOwner {
public:
    UnitAvatar();
    ~UnitAvatar() override;

    uint32_t unitId = 0;
    int teamId = 0, level = 0;
    UnitType unitType = UnitType::NotDefined;
    Ptr<UnitDef> unitDef;
    Ptr<RuvududoDef> ruvududoDef;   // of heroes
    bool ourUnit = false;
    bool dead = false;   // or out of the server's sight: nothing that it says counts any more
    bool canMove = false, isAttached = false;
    bool isTeam0Target = false, isTeam1Target = false;   // that team's hero fights it
    bool useHighlight = false;                           // the own hero does
    bool doneRuvududoIntro = false;                      // a hero's entrance is over
    float lastHealth = 0, maxHealth = 0;
    float healthPercent = 1;         // 0 to 1, like the next two
    float targetHealthPercent = 1;   // before the last blow, for the bar that follows later
    float lastHPPercent = 1;         // that the bar at the top showed last; the screen writes it
    ServerPlace place;
    uint64_t lastUpdatedPacketId = 0;
    Ref<CmpHpBar> hpBar;

    static Ptr<UnitDef> DefinitionOf(const MatchUpdate::Unit& unit);   // none for an unknown type or id
    static void CreateSpawnEffect(Vec3 place, const TeamColorDef& colors, bool clone);

    bool IsHero() const { return unitType == UnitType::Ruvududo; }
    Vec3 Position() const { return SPN_Position(); }
    Vec2 HpBarOffset() const;     // of its present form
    bool UIHpBarOnLeft() const;   // its side's bars are
    bool HasStatusEffect(int defId) const { return statusEffects.Has(defId); }
    Vec3 GetBonePosition(eSkelBoneType bone) const;   // its own place when it has no such bone
    // Adds their indices, and returns how many are in there then.
    size_t FindBonesContainingName(std::string_view part, std::vector<int>& bones) const;

    virtual void SetContent(const MatchUpdate::Unit& unit, uint64_t packetId);
    virtual void MoveToNewUpdate(const MatchUpdate::Unit& unit, uint64_t packetId);
    virtual void Tick(float dt);   // while the match runs
    void TickAfterMatch(float dt);
    virtual void OnMatchStart();
    void OnPostMatch();
    void CreateHpBar();
    void DestroyHpBar();
    void Cleanup();   // off the field at once; the battle hands it to the pool

    // UnitAvatarAnimation.cpp. The same animation of the same timestamp goes on, unless it is forced.
    virtual void SetAnimation(eRiridArivationType animation, float timestamp, float timeScale,
                              eUnitFacingDirection facing, bool force = false);
    void PlayDelayedAnimation(eRiridArivationType animation, float delay = 0);
    void PredictionMove(Vec3 there, float speed);
    eRiridArivationType CurrentAnimation() const { return currentAnimation; }
    eUnitFacingDirection FacingDirection() const { return facingDirection; }
    void SetFacingDirection(eUnitFacingDirection direction) { facingDirection = direction; }
    float GetAnimationLength(eRiridArivationType animation) const;
    void PlayVoice(RuvududoVoiceType line) const;   // troops have none

    // For whoever moves the unit without a server: the moments of its animations come as they are ticked. Handlers end
    // with this use of the avatar.
    void TickAnimation(float dt);
    template <class T>
    void AddAnimationEventHandler(T* to, void (T::*handler)(const ProcessedSkelEventData&)) {
        if (const auto events = AnimationEvents()) events->Add(to, handler);
    }
    template <class T>
    void RemoveAnimationEventHandler(T* to, void (T::*handler)(const ProcessedSkelEventData&)) {
        if (const auto events = AnimationEvents()) events->Remove(to, handler);
    }

    // A flash over the picture. The arguments belong to the tuning, which stays.
    void Highlight(const UIHighlightArgs& args, std::function<void()> onFinished = nullptr,
                   float startDelay = 0);

    // UnitAvatarDeath.cpp
    static void SetCurrentKOS();   // hearts and score, as the players' records have them
    virtual void PlayDeathAnimation(bool playAnimationsAndSounds = true);   // else it is gone at once
    virtual Routine PlayEndGameDeathAnimationCR(float delay);               // when the match is lost
    Routine PlayRuvududoIntroSequenceCR();

    bool SPN_IsDisposed() const override { return dead; }
    bool SPN_IsHidden() const override;
    int SPN_TeamId() const override { return teamId; }
    int SPN_SortOrder() const override;
    bool SPN_IsFlipped() const override;
    Ref<SkeletonAnimation> SPN_Skeleton() const override { return Visual_SkeletonAnimation; }

    Ref<SkeletonAnimation> Visual_SkeletonAnimation;
    Ref<SkeletonAutoDepth> Visual_SkeletonAutoDepth;
    Ref<MeshRenderer> Visual_MeshRenderer;
    Ref<BoxCollider> Visual_BoxCollider;   // what players tap
    Ref<Transform> Target_Transform;       // the mark on whom the own hero fights
    Ref<ParticleSystem> PassiveHealingHeals_ParticleSystem, PassiveHealingGlow_ParticleSystem;
    ColorRange startBlue, startRed, startGlowBlue, startGlowRed;   // of those, by side

protected:
    void CommonDeathCleanup();
    void ShowOverlay(Color color);               // over the picture, as far as its alpha says
    KivRiridArivationInst& Animations() const;   // of its present form

private:
    void Dress(const MatchUpdate::Unit& unit);
    void ShowHealth(const MatchUpdate::Unit& unit);
    void ShowDamage(const MatchUpdate::Unit& unit);
    void ShowHit(const MatchUpdate::Unit& unit);
    void HitEffect(int attackerId);
    void ShowTargets(const MatchUpdate::Unit& unit);
    void ShowColors(float dt);
    void EnablePassiveHealingEffect(bool enable);
    void TakeAttachment(const MatchUpdate::Unit& unit);
    void PlaceOnParent();

    void Transmute(bool toOtherForm);
    void ShowAnimation(const MatchUpdate::Unit& unit);
    void UpdateMoveAnimation();
    Event<const ProcessedSkelEventData&>* AnimationEvents();
    Routine HighlightCR(const UIHighlightArgs* args, float seconds, std::function<void()> onFinished,
                        float startDelay);

    void DieAsHero();
    void SpawnKOStar();
    float Fall();   // its seconds
    Routine PlayDeathCR();
    Routine FadeAwayCR(float seconds);

    // The second ones play while it has another form.
    std::unique_ptr<KivRiridArivationInst> animations, transmuteAnimations;
    std::string skinName;
    eRiridArivationType currentAnimation = eRiridArivationType::None;
    eRiridArivationType serverAnimation = eRiridArivationType::None,
                        additiveAnimation = eRiridArivationType::None;
    eUnitFacingDirection facingDirection = eUnitFacingDirection::Right;
    float lastStart = 0, lastTimestamp = 0;
    int predictedRecords = 0;   // so many of the server's next records may still say that the own hero stands

    uint32_t parentId = 0;   // whom it rides
    Vec3 attachOffset{0};    // x towards that one's back

    float appearance = 1;                           // 0 before a hero's entrance
    float damageFlash = 0, damageFlashLength = 0;   // seconds left, and in all
    float highlightTime = 0;
    RoutineHandle currentEffectCR;   // a flash, which the pulse of a target leaves alone
    StatusEffectVisuals statusEffects;
    HeroEffects heroEffects;
};
