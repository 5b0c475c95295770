/*
 * Flies one projectile from a pooled object, with one effect in the air and another on the floor.
 * SetContent starts a use, server updates set the place right and reset the clock of silence, and
 * Tick moves the projectile and its effects. OnDeath plays the impact, while a second of silence
 * ends the flight without one; both go through Cleanup, which gives the object back to the pool.
 */
#include "battle/ProjectileAvatar.hpp"
#include "battle/AutoDepth.hpp"
#include "battle/BattleStage.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/KivObjectPooling.hpp"
#include "content/audio/KivAudio.hpp"
#include "core/CallbackExtensions.hpp"
#include "core/RoutineHost.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/ProjectileDef.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(ProjectileAvatar, ISpawnOwner)

// The object of one that has ended may show another effect by now.
static bool IsShown(const KSpawner::Item& effect) {
    return effect && effect->state != eSpawnState::Dead && effect->IsValid();
}

int ProjectileAvatar::SPN_SortOrder() const { return AutoDepth::Calculate(0, transform->Position().z); }

void ProjectileAvatar::SetContent(const MatchUpdate::Projectile& created) {
    BeginNextUse();
    def = KivDefinition::LookupDefinition<ProjectileDef>(created.defId);
    teamId = created.teamId;
    ours = Game::IsOurTeam(teamId);
    flipped = created.facingDirection == eUnitFacingDirection::Left;
    // Comes before the spawns below, which name this as owner and can ask SPN_IsDisposed.
    disposed = false;
    timeSinceServerUpdate = currentFlightTime = 0;
    totalFlightTime = created.flightTime;
    firstAngle.reset();
    place.Begin(created.position);
    place.destination = created.destination;
    place.velocity = created.velocity;
    transform->SetPosition(created.position);

    // Far into its flight, as when the first snapshots were lost, the hand has nothing to do with it any more.
    const auto owner =
        created.spawnBone == eSkelBoneType::None ? nullptr : Game::instance->GetUnit(created.ownerId);
    // A bone at (2.3, 1.2, 0) and a server place of (2, 0, 0) give (0.3, 1.2, 0), which Tick adds
    // to the picture alone.
    visualOffset = owner ? owner->GetBonePosition(created.spawnBone) - created.position : Vec3(0);
    if (glm::length(visualOffset) > ServerPlace::JUMP_DISTANCE) visualOffset = Vec3(0);
    const Vec3 hand = created.position + visualOffset;
    KSpawner::Spawn(def->onSpawnPrefabEffect, this, {.atPos = hand});
    flying = KSpawner::Spawn(def->prefabEffect, this, {.atPos = hand});
    const Vec3 below = def->spawnFloorEffectAtDestination ? created.destination : created.position;
    onFloor =
        KSpawner::Spawn(def->floorPrefabEffect, {}, {.useBlue = ours, .atPos = Vec3(below.x, 0, below.z)});
    // Tick does not touch an effect at the destination, so a negative show height hides that one
    // for the whole flight.
    if (onFloor) SetActiveTo(onFloor->refs, def->floorEffectShowHeight >= 0);
    KivAudio::PlaySound(def->onSpawnSFX);
    TurnAlongWay();
    if (flying) flying->refs->transform->SetRotation(transform->Rotation());
}

void ProjectileAvatar::DirectUpdate(const MatchUpdate::Projectile& projectile) {
    timeSinceServerUpdate = 0;
    place.Begin(projectile.position);
    place.destination = projectile.destination;
    transform->SetPosition(projectile.position);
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
    currentFlightTime += dt;
    TurnAlongWay();
    if (IsShown(flying)) {
        flying->refs->transform->SetPosition(transform->Position() + visualOffset);
        flying->refs->transform->SetRotation(transform->Rotation());
    }
    if (IsShown(onFloor) && !def->spawnFloorEffectAtDestination) {
        const Vec3 here = transform->Position();
        onFloor->refs->transform->SetPosition({here.x, 0, here.z});
        // At a show height of 2 the effect is hidden while the projectile is at 3 and shown at
        // 1.5.
        SetActiveTo(onFloor->refs, here.y <= def->floorEffectShowHeight);
    }
    timeSinceServerUpdate += dt;
    if (timeSinceServerUpdate >= FALL_BACK_DESTROY_TIME) Cleanup();
}

// Its picture points upwards. It turns from where it set out to where it heads, as the flight goes on.
void ProjectileAvatar::TurnAlongWay() {
    const Vec3& way = place.velocity;
    // A flight straight up or down keeps the rotation it has.
    if (!def->alignToVelocity || way.x == 0) return;
    // A way of (1, 0) gives -90 degrees, (-1, 1) gives 45.
    const float angle = -std::atan2(way.x, way.y) * RAD_TO_DEG;
    if (!firstAngle) firstAngle = angle;
    // From -30 to -90 degrees, half the flight time gives -60. Without a flight time the current
    // angle is taken whole.
    const float flown = totalFlightTime > 0 ? Clamp01(currentFlightTime / totalFlightTime) : 1;
    transform->SetLocalEuler({0, 0, Lerp(*firstAngle, angle, flown)});
}

void ProjectileAvatar::OnDeath(Vec3 there) {
    if (disposed) return;
    // Set first, since Cleanup puts the flying effect there.
    transform->SetPosition(there);
    Cleanup();
    // Spawned without an owner, as this one is disposed by now; the team colour is passed instead.
    for (const eSpawnType impact : {def->onDeathPrefabEffect, def->onDeathPrefabEffect2})
        KSpawner::Spawn(impact, {}, {.useBlue = ours, .atPos = there});
    KivAudio::PlaySound(def->onDeathSFX);
    SafeInvoke(BattleStage::shakeScreen, def->onDeathShake);
}

void ProjectileAvatar::Cleanup() {
    if (std::exchange(disposed, true)) return;
    if (IsShown(flying)) {   // a frame more, in which its trail reaches the impact
        // Drops the sideways part of the offset: (0.3, 1.2, 0) becomes (0, 1.2, 0).
        flying->refs->transform->SetPosition(transform->Position() + visualOffset * Vec3(0, 1, 1));
        flying->hadValidOwnerAtSpawn = false;
        flying->owner = {};
        // Holds the effect itself, not this, whose object may be in another use by then.
        RoutineHost::RunNextFrame([effect = flying] { KSpawner::Despawn(effect); });
    }
    KSpawner::DespawnNow(onFloor);
    KivObjectPooling::Despawn(object);
}
