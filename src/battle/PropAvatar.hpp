#pragma once
#include "battle/KSpawner.hpp"
#include "net/match/MatchUpdate.hpp"

class PropDef;
class UnitAvatar;

// What an ability or spell left on the field: a trap, a fire, a whirl.
class PropAvatar : public ISpawnOwner {
public:
    void SetContent(const MatchUpdate::Prop& created);
    void DirectUpdate(const MatchUpdate::Prop& prop);   // while nothing moves
    void Cleanup();

    // Its effect is its own and outlasts whoever left it, but looks where that one looks.
    bool SPN_IsDisposed() const override { return disposed; }
    int SPN_TeamId() const override { return teamId; }
    int SPN_SortOrder() const override;
    bool SPN_IsFlipped() const override;

private:
    bool HasOwner() const;

    Ptr<PropDef> def;
    Ref<UnitAvatar> owner;
    KSpawner::Item effect;
    int ownerUse = 0, teamId = 0;
    bool disposed = true;
};
