/*
 * Moves particle systems along with the bones of a skeleton, once on construction and again on
 * each Tick, which its owner has to call.
 */
#include "battle/SkelBoneParticleJunction.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/scene/Transform.hpp"

SkelBoneParticleJunction::SkelBoneParticleJunction(const Ref<SkeletonAnimation>& skeleton,
                                                   std::vector<int> bones,
                                                   std::vector<Ref<ParticleSystem>> particleSystems,
                                                   Vec3 offset)
    : skeleton(skeleton), bones(std::move(bones)), particleSystems(std::move(particleSystems)),
      offset(offset) {
    Tick();
}

void SkelBoneParticleJunction::Tick() const {
    if (!skeleton) return;
    // Pairs end with the shorter list, and an empty reference leaves its bone without particles.
    for (size_t i = 0; i < std::min(bones.size(), particleSystems.size()); ++i)
        if (particleSystems[i])
            particleSystems[i]->transform->SetPosition(skeleton->BonePosition(bones[i]) + offset);
}
