/*
 * Gives the defaults for owners that override nothing: the position of their transform, and no
 * skeleton.
 */
#include "battle/ISpawnOwner.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Transform.hpp"

KV_RECORD(ISpawnOwner, Component)

Vec3 ISpawnOwner::SPN_Position() const { return transform->Position(); }
Ref<SkeletonAnimation> ISpawnOwner::SPN_Skeleton() const { return {}; }
