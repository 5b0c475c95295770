/*
 * Takes units out of the battle and brings heroes into it. PlayDeathAnimation serves a fall during
 * the fight: CommonDeathCleanup marks the unit dead and ends its effects, DieAsHero adds score,
 * voice and respawn timing, and PlayDeathCR lets the body fall and fade.
 * PlayEndGameDeathAnimationCR is a shorter way without the score. Both fades end in DestroyUnit
 * through FadeAwayCR. The routines take SPN_OwnerId at their start and ask IsStill after waiting,
 * since the avatar may have passed to another unit by then.
 */
#include "account/KivApiServer.hpp"
#include "account/PlayerManager.hpp"
#include "battle/BattleHud.hpp"
#include "battle/CmpTip.hpp"
#include "battle/Game.hpp"
#include "battle/KivRiridArivationInst.hpp"
#include "battle/UnitAvatar.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/QuestDef.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/query/Collider.hpp"
#include "hub/Rewards.hpp"
#include "tuning/GameDef.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"

constexpr float FADE_SECONDS = 2;     // of a body
constexpr float SCORE_DELAY = 0.4f;   // when no crown flies
constexpr float ENTRANCE_FADE_SECONDS = 0.2f;
constexpr float ENTRANCE_PAUSE = 0.5f;

void UnitAvatar::CommonDeathCleanup() {
    dead = true;
    lastHealth = healthPercent = 0;
    place.velocity = Vec3(0);
    // The effect is stopped before the overlay is cleared, or its next frame would paint the
    // colour again.
    RoutineHost::StopCR(currentEffectCR);
    ShowOverlay(Color::CLEAR);
    if (Visual_SkeletonAnimation->IsValid()) Visual_SkeletonAnimation->GetSkeleton().color = Color::WHITE;
    SetEnabledTo(Visual_BoxCollider, false);
    OnPostMatch();
    KSpawner::DespawnAll(eSpawnType::None, SPN_OwnerId());
}

void UnitAvatar::PlayDeathAnimation(bool playAnimationsAndSounds) {
    if (dead) return;
    Animations().ClearAdditiveAnimation();
    CommonDeathCleanup();
    if (IsHero()) DieAsHero();
    if (playAnimationsAndSounds)
        RoutineHost::StartCR(PlayDeathCR());
    else if (Game::instance->gameState != eGameState::PostMatch)
        Game::instance->DestroyUnit(this);
}

void UnitAvatar::DieAsHero() {
    Game& game = *Game::instance;
    SpawnKOStar();
    CmpTip::TickCurrent(0);
    GAME::KOShake();
    KSpawner::Spawn(eSpawnType::Smoke_Death_Blue, {}, {.useBlue = ourUnit, .atPos = Position()});
    // The one that ends now still counts.
    const int lives = (ourUnit ? game.myPlayerData : game.theirPlayerData).heroLives;
    // With 2 lives the hero returns for its last one; with 1 this was the last.
    const bool comesBack = lives > 1 && !game.IsGameOver();
    PlayVoice(ourUnit && !comesBack ? RuvududoVoiceType::FinalKO : RuvududoVoiceType::KO);
    if (!comesBack) return;
    const float away = DefManager::battleDefsFile->ruvududoRespawn;
    if (ourUnit) BattleHud::ShowRespawnTimer(std::floor(away));
    // The effect leads the return by respawnEffectTime: 5 seconds away and 1.5 of effect start it
    // after 3.5. The team is copied because the avatar may be gone by then, and the game may have
    // ended too.
    game.After(away - GameDefinition().respawnEffectTime, [&game, team = teamId] {
        if (!game.IsGameOver())
            KSpawner::Spawn(eSpawnType::ReviveFX, {}, {.atPos = game.RuvududoSpawnPos(team)});
    });
}

void UnitAvatar::SetCurrentKOS() {
    const Game* game = Game::Running();
    if (!game) return;
    const int ours = game->myPlayerData.heroLives, theirs = game->theirPlayerData.heroLives;
    BattleHud::SetKOS(game->preferLeftSide ? ours : theirs, game->preferLeftSide ? theirs : ours);
}

// What a knock-out brings in a progressive quest flies to the player's portrait. The results tell the true progress.
static void CheckQuestDrops(const Ref<Transform>& fallen) {
    if (Game::instance->roomData.gameMode != eGameMode::Regular) return;
    for (const auto& quest : PlayerManager::quests.GetList()) {
        const auto stage = quest->Stage(0);
        if (!stage || !quest->QuestDef()->progressiveGrowth ||
            !quest->ScheduleDef()->IsRunning(KivApiServer::CurrentDateTime()) || quest->level > 0 ||
            quest->collected)
            continue;
        // The drop is taken even when there is no portrait to fly to; only the show is left out.
        const int gain = quest->TakeDrop();
        // A koNumber of 2 in a soft-currency stage shows 20, whatever the gain above 0; from 4 on
        // the gain itself is shown.
        const bool isToken = stage->rewardType == eRewardType::SoftCurrency && quest->koNumber <= 3;
        if (const auto portrait = BattleHud::Portrait(Game::instance->preferLeftSide); portrait && gain > 0)
            Rewards::SpawnProgressiveQuestRewards(stage->rewardType, fallen,
                                                  isToken ? 10 * quest->koNumber : gain, nullptr, portrait);
    }
}

// The score changes when the crown has arrived.
void UnitAvatar::SpawnKOStar() {
    Game& game = *Game::instance;
    if (!ourUnit && TutorialManager::InNewFTUE()) ++game.ftueKillNumber;
    if (!ourUnit) CheckQuestDrops(transform);
    if (ourUnit || !game.CanSpawnCrownPip()) return game.After(SCORE_DELAY, &SetCurrentKOS);
    // Once the game is over the score does not wait for the crown: the callback is left out and
    // the line below sets it at once.
    game.EarnCrown(transform, game.IsGameOver() ? nullptr : &SetCurrentKOS);
    if (game.IsGameOver()) SetCurrentKOS();
}

float UnitAvatar::Fall() {
    KivAudio::PlaySound(transmuteAnimations ? unitDef->transmutation->deathSound : unitDef->deathSound);
    // Goes round SetAnimation, which refuses everything once dead is set. The length returned sets
    // how long the callers wait or fade.
    return Animations().PlayAnimation(eRiridArivationType::Death);
}

// Falls with a flash, lies there, and fades.
Routine UnitAvatar::PlayDeathCR() {
    const GameDef& tuning = GameDefinition();
    const int use = SPN_OwnerId();
    currentEffectCR =
        RoutineHost::StartCR(HighlightCR(&tuning.onDeathFlash, tuning.damageFlashBaseTime, nullptr, 0));
    co_yield Seconds{Fall()};
    if (!IsStill(use) || Game::instance->gameState == eGameState::PostMatch)
        co_return;   // it lies there until the end
    Game::CreateUnitDeathParticles(Position(), Game::GetTeamColor(teamId));
    co_yield FadeAwayCR(FADE_SECONDS);
}

Routine UnitAvatar::PlayEndGameDeathAnimationCR(float delay) {
    const int use = SPN_OwnerId();
    CommonDeathCleanup();
    co_yield Seconds{delay};
    if (!IsStill(use)) co_return;
    KSpawner::Spawn(eSpawnType::Smoke_Death_NoKO, {}, {.useBlue = ourUnit, .atPos = Position()});
    // Fall starts the animation and its length is the fading time, so here the body fades while it
    // falls.
    co_yield FadeAwayCR(Fall());
}

Routine UnitAvatar::FadeAwayCR(float seconds) {
    const int use = SPN_OwnerId();
    // Over 2 seconds the alpha is 0.75 after 0.5. With a length of 0 the loop is skipped, so
    // nothing is divided by it and the unit goes at once.
    for (float since = 0; since < seconds; since += RoutineHost::dt) {
        Visual_SkeletonAnimation->GetSkeleton().color.a = 1 - since / seconds;
        co_yield NextFrame{};
        if (!IsStill(use)) co_return;
    }
    Game::instance->DestroyUnit(this);
}

Routine UnitAvatar::PlayRuvududoIntroSequenceCR() {
    if (dead || doneRuvududoIntro) co_return;
    const int use = SPN_OwnerId();
    heroEffects.Begin(*this);
    while (appearance < 1 && !dead) {
        // A 0.05-second frame adds 0.25, so the hero is fully there after four.
        appearance = std::min(appearance + RoutineHost::dt / ENTRANCE_FADE_SECONDS, 1.0f);
        ShowColors(0);
        co_yield NextFrame{};
        if (!IsStill(use)) co_return;
    }
    KivAudio::PlaySound(eSoundFXType::HeroSpawn);
    co_yield Seconds{ENTRANCE_PAUSE};
    if (!IsStill(use)) co_return;
    if (ourUnit) PlayVoice(RuvududoVoiceType::Spawn);
    doneRuvududoIntro = true;
}
