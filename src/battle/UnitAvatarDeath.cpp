#include "battle/Game.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "battle/UnitAvatar.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/query/Collider.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"

constexpr float FADE_SECONDS = 2;   // of a body
constexpr float ENTRANCE_FADE_SECONDS = 0.2f;
constexpr float ENTRANCE_PAUSE = 0.5f;

void UnitAvatar::CommonDeathCleanup() {
    dead = true;
    health = 0;
    useHighlight = false;
    ShowOverlay(Color::CLEAR);
    SetEnabledTo(Visual_BoxCollider, false);
    SetActiveTo(Target_Transform, false);
    OnPostMatch();
    KSpawner::DespawnAll(eSpawnType::None, SPN_OwnerId());
}

void UnitAvatar::PlayDeathAnimation() {
    if (dead) return;
    animations->ClearAdditiveAnimation();
    CommonDeathCleanup();
    if (IsHero()) DieAsHero();
    RoutineHost::StartCR(DieCR());
}

void UnitAvatar::DieAsHero() {
    GAME::KOShake();
    const auto& player = ourUnit ? Game::instance->myPlayerData : Game::instance->theirPlayerData;
    const bool comesBack = player.info.heroLivesLeft > 1;   // this life still counts
    PlayVoice(int(ourUnit && !comesBack ? RuvududoVoiceType::FinalKO : RuvududoVoiceType::KO));
    KSpawner::Spawn(eSpawnType::Smoke_Death_Blue, {}, {.useBlue = ourUnit, .atPos = SPN_Position()});
    if (!comesBack) return;
    const float seconds = DefManager::battleDefsFile->ruvududoRespawn - GameDefinition().respawnEffectTime;
    RoutineHost::DelayedFunction(
        [team = teamId, battle = std::weak_ptr(Game::instance)] {
            if (const auto running = battle.lock())
                KSpawner::Spawn(eSpawnType::ReviveFX, {}, {.atPos = running->RuvududoSpawnPos(team)});
        },
        seconds);
}

// Falls with a flash, lies there, and fades.
Routine UnitAvatar::DieCR() {
    const GameDef& tuning = GameDefinition();
    const uint32_t id = unitId;
    KivAudio::PlaySound(unitDef->deathSound);
    const float length = animations->PlayAnimation(eRiridArivationType::Death);
    const float flash = tuning.damageFlashBaseTime;
    for (float since = 0; since < std::max(length, flash); since += RoutineHost::dt) {
        Color color = tuning.onDeathFlash.color();
        color.a = since < flash
                      ? tuning.onDeathFlash.curve.At(since / flash) * tuning.onDeathFlash.highlightMax
                      : 0;
        ShowOverlay(color);
        co_yield NextFrame{};
        if (!IsStill(id)) co_return;
    }
    if (Game::instance->gameState == eGameState::PostMatch) co_return;   // it lies there until the end
    Game::CreateUnitDeathParticles(SPN_Position(), teamId);
    for (float since = 0; since < FADE_SECONDS; since += RoutineHost::dt) {
        Visual_SkeletonAnimation->GetSkeleton().color.a = 1 - since / FADE_SECONDS;
        co_yield NextFrame{};
        if (!IsStill(id)) co_return;
    }
    Game::instance->DestroyUnit(*this);
}

Routine UnitAvatar::PlayEndGameDeathAnimationCR(float delay) {
    const uint32_t id = unitId;
    CommonDeathCleanup();
    co_yield Seconds{delay};
    if (!IsStill(id)) co_return;
    KSpawner::Spawn(eSpawnType::Smoke_Death_NoKO, {}, {.useBlue = ourUnit, .atPos = SPN_Position()});
    KivAudio::PlaySound(unitDef->deathSound);
    const float length = animations->PlayAnimation(eRiridArivationType::Death);
    for (float since = 0; since < length; since += RoutineHost::dt) {
        Visual_SkeletonAnimation->GetSkeleton().color.a = 1 - since / length;
        co_yield NextFrame{};
        if (!IsStill(id)) co_return;
    }
    Game::instance->DestroyUnit(*this);
}

Routine UnitAvatar::PlayRuvududoIntroSequenceCR() {
    const uint32_t id = unitId;
    heroEffects.Begin(*this);
    for (float since = 0; since < ENTRANCE_FADE_SECONDS; since += RoutineHost::dt) {
        const float share = since / ENTRANCE_FADE_SECONDS;
        Visual_SkeletonAnimation->GetSkeleton().color = {share, share, share, share};
        co_yield NextFrame{};
        if (!IsStill(id)) co_return;
    }
    Visual_SkeletonAnimation->GetSkeleton().color = Color::WHITE;
    KivAudio::PlaySound(eSoundFXType::HeroSpawn);
    co_yield Seconds{ENTRANCE_PAUSE};
    if (!IsStill(id)) co_return;
    if (ourUnit) PlayVoice(int(RuvududoVoiceType::Spawn));
    doneRuvududoIntro = true;
}

void UnitAvatar::Cleanup() {
    OnPostMatch();
    KSpawner::DespawnAll(eSpawnType::None, SPN_OwnerId());
    dead = true;
    unitId = 0;
    KivObjectPooling::Despawn(Ref<Component>(this));
}
