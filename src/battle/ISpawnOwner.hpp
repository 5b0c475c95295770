#pragma once
#include "engine/scene/Component.hpp"

class SkeletonAnimation;

// A unit, projectile or prop. Its effects take their place, side and depth from it, and end with it.
class ISpawnOwner : public Component {
public:
    virtual int SPN_OwnerId() const { return instanceId; }
    virtual Vec3 SPN_Position() const;
    virtual bool SPN_IsDisposed() const = 0;   // taken down, though its object may wait in a pool
    virtual int SPN_TeamId() const = 0;
    virtual int SPN_SortOrder() const = 0;
    virtual bool SPN_IsFlipped() const = 0;
    virtual Ref<SkeletonAnimation> SPN_Skeleton() const;   // of units; others have no bones
};
