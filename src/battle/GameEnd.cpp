/*
 * Plays the end of a match, from the last blow or the end of time to the handover to the results.
 * GameFinishedCR picks one of the sequences by `results` and waits for it. The sequence of a final
 * knock-out slows the clock, and PlayLastKOZoomInEffect, to which it hands over, sets the clock
 * back to normal. The sequences start delayed animations, voices and music on the units still
 * listed in `currentUnits`. Side routines go through Run, so that Cleanup stops them too.
 */
#include "battle/BattleHud.hpp"
#include "battle/CmpTip.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/RuvududoDef.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Random.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/scene/Transform.hpp"
#include "tuning/GameDef.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

constexpr float PAUSE_BEFORE_RESULTS = 2;              // seconds
constexpr float FARTHEST_ZOOM = 2.6f;                  // from the middle: beyond it the field ends
constexpr uint32_t STELLAR_KNOCKOUTS = 3;              // against none
constexpr int ARENA_MASTER_STELLAR_VICTORY = 100000;   // a voice

using enum eRiridArivationType;

// Drawn anew for each unit, so that they do not all move in step.
static float SomeDelay() {
    const GameDef& tuning = GameDefinition();
    return Random::shared.Range(tuning.gameOverAnimationMinDelay, tuning.gameOverAnimationMaxDelay);
}

// Reaches castles and dead units as well; callers that want to spare them go through the list
// themselves.
void Game::PlayForAll(eRiridArivationType animation) const {
    for (const auto& unit : currentUnits) unit->SetAnimation(animation, 0, 1, unit->FacingDirection());
}

// Its first step runs while `update` is still the snapshot that ended the match.
Routine Game::GameFinishedCR() {
    CmpTip::HideAll();
    CancelTargettedSpell();
    KSpawner::DespawnAll();
    // Tested first because a practice that was left needs no look at `results`, which the other
    // branches read.
    if (roomData.gameMode == eGameMode::TestDeck && sentLeaveTestDeck)
        PlayForAll(Idle);
    else if (results->winningTeam < 0)
        co_yield GameDrawSequenceCR();
    else if (results->finalKO)
        co_yield ShowFinalKOSequenceCR();
    else
        co_yield ShowTimesUpSequenceCR();
    co_yield Seconds{PAUSE_BEFORE_RESULTS};
    BattleHud::OnGameFinish(sentLeaveTestDeck);
}

Routine Game::GameDrawSequenceCR() {
    PlayForAll(Idle);
    KivAudio::PlaySound(eSoundFXType::TimesUp);
    co_yield BattleHud::ShowCalloutCR("ui_battle_times_up");
    KivAudio::PlaySound(eSoundFXType::UI_Ready);
    co_yield BattleHud::ShowCalloutCR("ui_battle_draw");
    // A draw counts as not won in HaveWon(), so the music of defeat plays here.
    PlayEndingMusic();
    PlayForAll(Defeat);
}

Routine Game::ShowTimesUpSequenceCR() {
    PlayForAll(Idle);
    KivAudio::PlaySound(eSoundFXType::TimesUp);
    co_yield BattleHud::ShowCalloutCR("ui_battle_times_up");
    KivAudio::PlaySound(eSoundFXType::UI_Ready);
    // After a defeat no second callout follows, and the music starts right away.
    if (HaveWon()) co_yield BattleHud::ShowCalloutCR("ui_screen_game_victory");
    PlayEndingMusic();
    for (const auto& unit : currentUnits) {
        if (unit->dead) continue;
        // The voice comes at once, while the animation waits for its random delay.
        if (unit->ourUnit)
            unit->PlayVoice(HaveWon() ? RuvududoVoiceType::Victory : RuvududoVoiceType::FinalKO);
        unit->PlayDelayedAnimation(unit->teamId == results->winningTeam ? Victory : Defeat, SomeDelay());
    }
}

// When a castle has ended the match, its hero may be anywhere, or away.
Routine Game::ShowFinalKOSequenceCR() {
    HideUIAndSetTimeScale();
    const int losers = HaveWon() ? TheirTeamId() : OurTeamId();
    const auto castle = GetEngine(losers);
    const auto hero = HaveWon() ? opponentRuvududoAvatar : currentRuvududoAvatar;
    Vec3 target(0);
    // The castle is shown just where its fall decides the match. Otherwise the view goes to the
    // losing hero, and without one to the middle of the field.
    if (castle && castle->dead && DefManager::battleDefsFile->engineDeathVictory) {
        target = castle->Position();
    } else if (hero) {
        target = hero->Position();
        // Precedes the death animation, since ShowLastBlow passes over a hero who is dead. No wait
        // may be put before it either: it reads `update`, which the next snapshot replaces.
        ShowLastBlow(*hero);
        hero->PlayDeathAnimation();
    }
    co_yield PlayLastKOZoomInEffect(target, losers);
}

void Game::ShowLastBlow(UnitAvatar& hero) const {
    const auto record = std::ranges::find(update.units, hero.unitId, &MatchUpdate::Unit::unitId);
    // Nothing is shown for a hero whom the last snapshot leaves out or reports without damage. The
    // test for the end must stay ahead of the look into the record.
    if (hero.dead || record == update.units.end() || record->damageTaken == 0) return;
    const GameDef& tuning = GameDefinition();
    BattleHud::ShakeHPBar(
        hero, ImpactOf(record->damageTaken, tuning.minTroopDmgHpShake, tuning.maxTroopDmgHpShake));
    BattleHud::DamageNumber(hero, record->damageTaken);
}

// The clock stays slow until PlayLastKOZoomInEffect or Cleanup sets it back, so a caller must go
// on to the zoom.
void Game::HideUIAndSetTimeScale() {
    BattleHud::HideButtons();
    Clock::timeScale = GameDefinition().lastKOData.slowMoTimeScale;
}

// The last blow from near, then the losers fall one after the other.
Routine Game::PlayLastKOZoomInEffect(Vec3 target, int dyingTeamId) {
    const LastKOData& tuning = GameDefinition().lastKOData;
    // Starts from where the camera stands at the time of the call, so the way out continues from
    // the end of the way in.
    const auto moveCamera = [](Vec3 to, float seconds) {
        const Ref<Transform> view = KivUI::cameraWorld ? KivUI::cameraWorld->transform : nullptr;
        return KivCR::Move(view, view ? view->Position() : to, to, seconds, KivUI::curves().reallyFastToSlow);
    };
    // A hero at x = 4 is viewed from 2.6; z is left as it is.
    const Vec3 seen{std::clamp(target.x, -FARTHEST_ZOOM, FARTHEST_ZOOM), target.y, target.z};
    // Shrinks the usual offset: a factor of 0.5 brings the camera to half its distance from the
    // target.
    co_yield moveCamera(seen + initialCameraOffset * tuning.zoomInFactor, tuning.zoomInTime);
    // Real time, because the game's clock is slowed here.
    co_yield RealSeconds{tuning.zoomInPauseTime};

    // A list of its own, so that units leaving `currentUnits` while the routines start do not
    // disturb the walk.
    std::vector<Ref<UnitAvatar>> dying;
    for (const auto& unit : currentUnits)
        if (!unit->dead && unit->teamId == dyingTeamId && unit->unitType == UnitType::TeamFighter)
            dying.push_back(unit);
    // The nearest to the blow fall first. With a delay of 0.2 seconds the first three start at 0,
    // 0.2 and 0.4.
    std::ranges::sort(dying, {}, [&](const auto& unit) { return glm::distance(unit->Position(), target); });
    // Run does not wait for them, so they fall while the camera moves back.
    for (size_t i = 0; i < dying.size(); ++i)
        Run(dying[i]->PlayEndGameDeathAnimationCR(float(i) * tuning.losingTeamDeathDelay));
    co_yield moveCamera(initialCameraOffset, tuning.zoomOutTime);

    Clock::timeScale = 1;
    PlayForAll(Idle);
    PlayEndingMusic();
    // Without results there is no winning team to compare with, so the units stay idle.
    if (!results) co_return;
    for (const auto& unit : currentUnits) {
        if (unit->dead || unit->unitType == UnitType::Engine) continue;
        if (unit->teamId == results->winningTeam)
            PlayVictoryAnimation(*unit);
        else
            unit->PlayDelayedAnimation(Defeat, SomeDelay());   // a hero who has lost the castle
    }
}

// Needs exactly three knock-outs against none: 3 to 0 is stellar, 3 to 1 and 2 to 0 are not. The
// records are matched by their team, not by their position.
static bool IsStellar(const MatchUpdate::MatchEndData& end) {
    const bool firstWon = end.Team0Data.Team == end.winningTeam;
    return (firstWon ? end.Team0Data : end.Team1Data).HeroKOs == STELLAR_KNOCKOUTS &&
           (firstWon ? end.Team1Data : end.Team0Data).HeroKOs == 0;
}

void Game::PlayVictoryAnimation(UnitAvatar& winner) {
    winner.PlayDelayedAnimation(Victory, SomeDelay());
    // Called for each winning unit, but just the own hero goes on to the voices, so that they are
    // not heard once per troop.
    if (!winner.IsHero() || !winner.ourUnit) return;
    if (!results || !HaveWon() || !IsStellar(*results)) return winner.PlayVoice(RuvududoVoiceType::Victory);
    // Here the arena master speaks in place of the hero. The callout runs beside the animations
    // and nobody waits for it.
    Run(BattleHud::ShowStellarVictoryCR());
    KivAudio::PlayVoice(ARENA_MASTER_STELLAR_VICTORY);
}

void Game::PlayEndingMusic() const {
    KivAudio::StopMusic();
    if (!HaveWon())
        KivAudio::PlayMusic(eMusicType::DefeatLoop);
    else if (roomData.gameMode == eGameMode::TestDeck)
        KivAudio::PlayMusic(eMusicType::VictoryFanFare);
    else
        KivAudio::PlayMusic(eMusicType::VictoryFanFare,
                            {.fadeOutCurrent = true, .nextTrackId = int(eMusicType::MusicVictoryLoopActual)});
}
