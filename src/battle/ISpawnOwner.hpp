#pragma once
#include "engine/scene/Component.hpp"

class SkeletonAnimation;

// A unit, projectile or prop. Its effects take their place, side and depth from it, and end with it.
class ISpawnOwner : public Component {
public:
    // Another one with each use of a pooled object, and never 0.
    int SPN_OwnerId() const { return ownerId; }
    bool IsStill(int use) const { return object && ownerId == use; }   // what it was when that was its id

    virtual Vec3 SPN_Position() const;
    virtual bool SPN_IsDisposed() const = 0;              // taken down, though its object may wait in a pool
    virtual bool SPN_IsHidden() const { return false; }   // and with it what is attached
    virtual int SPN_TeamId() const = 0;
    virtual int SPN_SortOrder() const = 0;
    virtual bool SPN_IsFlipped() const = 0;
    virtual Ref<SkeletonAnimation> SPN_Skeleton() const;   // of units; others have no bones

protected:
    void BeginNextUse() { ownerId = ++lastOwnerId; }

private:
    static inline int lastOwnerId = 0;
    int ownerId = ++lastOwnerId;
};
