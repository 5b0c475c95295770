#pragma once
#include "engine/core/Math.hpp"
#include "engine/core/Object.hpp"
#include <vector>

class ParticleSystem;
class SkeletonAnimation;

// Keeps the first particle system at the first bone, the second at the second, and so on.
class SkelBoneParticleJunction {
public:
    SkelBoneParticleJunction(const Ref<SkeletonAnimation>& skeleton, std::vector<int> bones,
                             std::vector<Ref<ParticleSystem>> particleSystems, Vec3 offset);
    void Tick() const;

private:
    Ref<SkeletonAnimation> skeleton;
    std::vector<int> bones;
    std::vector<Ref<ParticleSystem>> particleSystems;
    Vec3 offset;
};
