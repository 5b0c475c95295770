/*
 * Dresses a hero with a light beam, a ring, walking dust and the show for a ready ultimate. Begin
 * spawns beam and ring once, and EnableUltEffects changes nothing until it has run. ultIsReady
 * holds the last state taken over, and ShowLight picks its colours by it, so it has to be set
 * first.
 */
#include "battle/HeroEffects.hpp"
#include "battle/Game.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUICoordinates.hpp"
#include "ui/effects/CmpParticleEffect.hpp"

constexpr int FIRST_BATTLE_WITH_ULTIMATE = 2;   // of a new player, from 0
constexpr Vec3 BEAM_OFFSET{0, -1.5f, 0};

static const char* RingOf(const UnitAvatar& hero, bool ultIsReady) {
    return ultIsReady ? "Ultimate" : hero.ourUnit ? "IdleBlue" : "IdleRed";
}

void HeroEffects::Begin(UnitAvatar& hero) {
    if (std::exchange(hasBegun, true) || !KSpawner::CanSpawn()) return;
    const KSpawnParams above{.flags = eSpawnFlags::IsAttached, .offset = BEAM_OFFSET};
    lightBeam = KSpawner::Spawn(eSpawnType::GE_LightSilo, &hero, {.params = above});
    // Only the player's own hero can begin with the ultimate ring; an opponent starts with
    // IdleRed.
    indicator = KSpawner::Spawn(eSpawnType::GE_RuvududoIndicator_Blue, &hero,
                                {.idleAnim = RingOf(hero, hero.ourUnit && Game::instance->hasUltimateReady)});
    ShowLight(hero);
    UnitAvatar::CreateSpawnEffect(hero.Position(), Game::GetTeamColor(hero.teamId), false);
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
    // The exchange runs last, so a call before Begin does not use up the change, and a later call
    // still sees it.
    if (!hasBegun || !KSpawner::CanSpawn() || std::exchange(ultIsReady, ready) == ready) return;
    if (ready && TutorialManager::InAnyTutorial() &&
        TutorialManager::ftueBattleNumber != FIRST_BATTLE_WITH_ULTIMATE)
        return;
    ShowLight(hero);
    KSpawner::PlayAnimEX(indicator, 0, RingOf(hero, ready), true);
    // Losing the ultimate resets only light and ring; flash, sound and callout belong to gaining
    // it.
    if (!ready) return;
    hero.Highlight(GameDefinition().onUltReadyFlash);
    KivAudio::PlaySound(eSoundFXType::UltReady);
    const ParticleEffectArgs& callout = GameDefinition().ultReadyCallout;
    if (callout.prefab && KivUI::uiOverlay)
        CmpParticleEffect::Spawn(callout, KivUICoordinates::WorldToUI(hero.SPN_Position()));
}

void HeroEffects::SpawnWalkDust(UnitAvatar& hero, bool walks) {
    // Dust that is no longer Alive counts as none, so it is spawned anew while the hero walks on.
    if (walks == (walkDust && walkDust->state == eSpawnState::Alive)) return;
    if (walks)
        walkDust = KSpawner::Spawn(eSpawnType::WalkDustFX, &hero);
    else
        KSpawner::Despawn(walkDust);
}
