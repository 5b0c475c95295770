#include "battle/HeroEffects.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

constexpr Vec3 FLASH_HEIGHT{0, 0.6f, 0};   // of the flash in which units appear
constexpr Vec3 BEAM_OFFSET{0, -1.5f, 0};

void HeroEffects::CreateSpawnEffect(const UnitAvatar& unit, bool clone) {
    const Color color = Game::GetTeamColor(unit.teamId).ruvududoSpawnColor;
    const KSpawnOptions there{.atPos = unit.SPN_Position() + FLASH_HEIGHT};
    KSpawner::SetColorEX(
        KSpawner::Spawn(clone ? eSpawnType::GE_CloneSpawn : eSpawnType::GE_RuvududoSpawn, {}, there), color);
    const auto overlay = KSpawner::Spawn(
        clone ? eSpawnType::GE_CloneSpawnOverlay : eSpawnType::GE_RuvududoSpawnOverlay, {}, there);
    if (clone) KSpawner::SetColorEX(overlay, color);
}

void HeroEffects::Begin(UnitAvatar& hero) {
    if (!KSpawner::CanSpawn()) return;
    ultIsReady = false;
    const KSpawnParams above{.flags = eSpawnFlags::IsAttached, .offset = BEAM_OFFSET};
    lightBeam = KSpawner::Spawn(eSpawnType::GE_LightSilo, &hero, {.params = above});
    indicator = KSpawner::Spawn(eSpawnType::GE_RuvududoIndicator_Blue, &hero,
                                {.idleAnim = hero.ourUnit ? "IdleBlue" : "IdleRed"});
    ShowLight(hero);
    CreateSpawnEffect(hero, false);
}

void HeroEffects::ShowLight(const UnitAvatar& hero) {
    const TeamColorDef& colors = Game::GetTeamColor(hero.teamId);
    KSpawner::SetColorAtEX(
        lightBeam, ultIsReady ? colors.ruvududoUltSpotlightColorBack : colors.ruvududoSpotlightColor, 0);
    KSpawner::SetColorAtEX(
        lightBeam, ultIsReady ? colors.ruvududoUltSpotlightColorFront : colors.ruvududoSpotlightColorFront,
        1);
}

void HeroEffects::EnableUltEffects(UnitAvatar& hero, bool ready) {
    if (!KSpawner::CanSpawn() || std::exchange(ultIsReady, ready) == ready) return;
    ShowLight(hero);
    KSpawner::PlayAnimEX(indicator, 0, ready ? "Ultimate" : hero.ourUnit ? "IdleBlue" : "IdleRed", true);
    if (!ready) return;
    KivAudio::PlaySound(eSoundFXType::UltReady);
    const ParticleEffectArgs& callout = GameDefinition().ultReadyCallout;
    if (callout.prefab) CmpParticleEffect::Spawn(callout, KivUICoordinates::WorldToUI(hero.SPN_Position()));
}

void HeroEffects::SpawnWalkDust(UnitAvatar& hero, bool walks) {
    if (walks == (walkDust && walkDust->state == eSpawnState::Alive)) return;
    if (walks)
        walkDust = KSpawner::Spawn(eSpawnType::WalkDustFX, &hero);
    else
        KSpawner::Despawn(walkDust);
}
