#pragma once
#include "battle/KSpawner.hpp"
#include "net/match/MatchUpdate.hpp"

class PropDef;
class UnitAvatar;

// What an ability or spell left on the field: a trap, a fire, a whirl.
class PropAvatar : public ISpawnOwner {
public:
    void SetContent(const MatchUpdate::Prop& created);
    void Cleanup();

    // Its effects count as those of who left it, while that one is there.
    int SPN_OwnerId() const override;
    bool SPN_IsDisposed() const override { return disposed; }
    int SPN_TeamId() const override;
    int SPN_SortOrder() const override;
    bool SPN_IsFlipped() const override;

private:
    Ptr<PropDef> def;
    Ref<UnitAvatar> owner;
    KSpawner::Item effect;
    int teamId = 0;
    bool disposed = true;
};
