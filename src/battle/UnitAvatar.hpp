#pragma once
#include "battle/ISpawnOwner.hpp"
#include "engine/core/Ptr.hpp"
#include "net/match/MatchUpdate.hpp"

class CmpHpBar;
class KivRiridArivationInst;
class UnitDef;

// A hero, castle or troop on the field. The server says where it is ten to twenty times a second; in between it goes on
// as it went.
class UnitAvatar : public ISpawnOwner {
public:
    ~UnitAvatar() override;

    uint32_t unitId = 0;
    int teamId = 0;
    UnitType type = UnitType::NotDefined;
    Ptr<UnitDef> def;
    float health = 0, maxHealth = 0;
    bool isDead = false;

    // None when the definitions lack it.
    static Ref<UnitAvatar> Spawn(const MatchUpdate::Unit& created);
    void Take(const MatchUpdate::Unit& unit);
    void Tick(float dt);
    bool IsGone() const { return isDead && sinceDeath > DEATH_SECONDS; }
    void Remove();

    bool SPN_IsDisposed() const override { return isDead; }
    int SPN_TeamId() const override { return teamId; }
    int SPN_SortOrder() const override;
    bool SPN_IsFlipped() const override { return isFlipped; }
    Ref<SkeletonAnimation> SPN_Skeleton() const override { return skeleton; }

    Ref<CmpHpBar> hpBar;

private:
    static constexpr float DEATH_SECONDS = 1.2f;
    void Build(const UnitDef& definition, float baseScale, float skeletonScale, int skinDefId);
    void ShowHit(const MatchUpdate::Unit& unit);
    void Play(eRiridArivationType animation);

    Ref<SkeletonAnimation> skeleton;
    std::unique_ptr<KivRiridArivationInst> animations;
    Vec3 serverPosition{0}, velocity{0}, destination{0};
    float sinceDeath = 0;
    bool isFlipped = false;   // looks to the left
};
