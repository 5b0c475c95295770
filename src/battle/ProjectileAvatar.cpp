#include "battle/ProjectileAvatar.hpp"
#include "battle/AutoDepth.hpp"
#include "battle/BattleStage.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ProjectileDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(ProjectileAvatar, ISpawnOwner)

int ProjectileAvatar::SPN_SortOrder() const { return AutoDepth::Calculate(0, transform->Position().z); }

void ProjectileAvatar::SetContent(const MatchUpdate::Projectile& created) {
    def = KivDefinition::LookupDefinition<ProjectileDef>(created.defId);
    teamId = created.teamId;
    ours = Game::IsOurTeam(teamId);
    flipped = created.facingDirection == eUnitFacingDirection::Left;
    disposed = false;
    timeSinceServerUpdate = 0;
    place.Begin(created.position);
    place.destination = created.destination;
    place.velocity = created.velocity;
    transform->SetPosition(created.position);

    visualOffset = Vec3(0);
    const auto owner = Game::instance->GetUnit(created.ownerId);
    if (owner && created.spawnBone != eSkelBoneType::None) {
        const auto& skeleton = owner->SPN_Skeleton();
        const int bone = skeleton->FindBone(NameOf(created.spawnBone));
        if (bone >= 0) visualOffset = skeleton->BonePosition(bone) - created.position;
    }
    const Vec3 hand = created.position + visualOffset;
    KSpawner::Spawn(def->onSpawnPrefabEffect, this, {.atPos = hand});
    flying = KSpawner::Spawn(def->prefabEffect, this, {.atPos = hand});
    const Vec3 below = def->spawnFloorEffectAtDestination ? created.destination : created.position;
    onFloor =
        KSpawner::Spawn(def->floorPrefabEffect, {}, {.useBlue = ours, .atPos = Vec3(below.x, 0, below.z)});
    KivAudio::PlaySound(def->onSpawnSFX);
    TurnAlongWay();
}

void ProjectileAvatar::MoveToNewUpdate(const MatchUpdate::Projectile& projectile) {
    timeSinceServerUpdate = 0;
    place.velocity = projectile.velocity;
    place.destination = projectile.destination;
    place.Correct(projectile.position);
}

void ProjectileAvatar::Tick(float dt) {
    if (disposed) return;
    transform->SetPosition(place.Advance(dt));
    TurnAlongWay();
    if (flying && flying->IsValid()) {
        flying->refs->transform->SetPosition(transform->Position() + visualOffset);
        flying->refs->transform->SetRotation(transform->Rotation());
    }
    if (onFloor && onFloor->IsValid() && !def->spawnFloorEffectAtDestination) {
        const Vec3 here = transform->Position();
        onFloor->refs->transform->SetPosition({here.x, 0, here.z});
        SetActiveTo(onFloor->refs, here.y <= def->floorEffectShowHeight);
    }
    timeSinceServerUpdate += dt;
    if (timeSinceServerUpdate >= FALL_BACK_DESTROY_TIME) Cleanup();
}

// Its picture points upwards.
void ProjectileAvatar::TurnAlongWay() {
    const Vec3& way = place.velocity;
    if (!def->alignToVelocity || way.x == 0) return;
    transform->SetLocalEuler({0, 0, std::atan2(way.y, way.x) * RAD_TO_DEG - 90});
}

void ProjectileAvatar::OnDeath(Vec3 there) {
    if (disposed) return;
    Cleanup();
    for (const eSpawnType impact : {def->onDeathPrefabEffect, def->onDeathPrefabEffect2})
        KSpawner::Spawn(impact, {}, {.useBlue = ours, .atPos = there});
    KivAudio::PlaySound(def->onDeathSFX);
    if (BattleStage::shakeScreen) BattleStage::shakeScreen(def->onDeathShake);
}

void ProjectileAvatar::Cleanup() {
    if (std::exchange(disposed, true)) return;
    KSpawner::Despawn(flying);
    KSpawner::DespawnNow(onFloor);
    KivObjectPooling::Despawn(Ref<Component>(this));
}
