#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"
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
#include "ui/GAME.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

constexpr float PAUSE_BEFORE_RESULTS = 2;   // seconds
constexpr float FARTHEST_ZOOM = 2.6f;       // from the middle: beyond it the field ends

template <class F> void Game::ForEachLiving(F&& action) const {
    for (const auto& [id, unit] : units)
        if (!unit->dead) action(*unit);
}

void Game::PlayForAll(eRiridArivationType animation) const {
    ForEachLiving([&](UnitAvatar& unit) { unit.SetAnimation(animation, 0, 1); });
}

Routine Game::GameFinishedCR() {
    CancelTargettedSpell();
    KSpawner::DespawnAll();
    if (results->winningTeam >= 0 && results->finalKO)
        co_yield ShowFinalKOSequenceCR();
    else
        co_yield ShowTimesUpSequenceCR();
    co_yield Seconds{PAUSE_BEFORE_RESULTS};
    ScreenGame::instance->OnGameFinish();
}

static float SomeDelay() {
    const GameDef& tuning = GameDefinition();
    return Random::shared.Range(tuning.gameOverAnimationMinDelay, tuning.gameOverAnimationMaxDelay);
}

Routine Game::ShowTimesUpSequenceCR() {
    const bool isDraw = results->winningTeam < 0;
    PlayForAll(eRiridArivationType::Idle);
    KivAudio::PlaySound(eSoundFXType::TimesUp);
    co_yield ScreenGame::instance->ShowCalloutCR(KivLoc::GetText("ui_battle_times_up"));
    KivAudio::PlaySound(eSoundFXType::UI_Ready);
    if (isDraw || HaveWon())
        co_yield ScreenGame::instance->ShowCalloutCR(
            KivLoc::GetText(isDraw ? "ui_battle_draw" : "ui_screen_game_victory"));
    PlayEndingMusic();
    ForEachLiving([&](UnitAvatar& unit) {
        const bool won = unit.teamId == results->winningTeam;
        unit.PlayDelayedAnimation(won ? eRiridArivationType::Victory : eRiridArivationType::Defeat,
                                  SomeDelay());
        if (unit.ourUnit && !isDraw)
            unit.PlayVoice(int(won ? RuvududoVoiceType::Victory : RuvududoVoiceType::FinalKO));
    });
}

// The last blow in slow motion and from near, then the losers fall one after the other.
Routine Game::ShowFinalKOSequenceCR() {
    const LastKOData& tuning = GameDefinition().lastKOData;
    const Ref<Transform>& view = camera->transform;
    const Curve& curve = KivUI::curves().reallyFastToSlow;
    ScreenGame::instance->HideControls();
    Clock::timeScale = tuning.slowMoTimeScale;

    const int losers = 1 - results->winningTeam;
    const auto hero = HaveWon() ? opponentRuvududoAvatar : currentRuvududoAvatar;
    const auto castle = HaveWon() ? opponentEngineAvatar : currentEngineAvatar;
    const bool castleFell = castle && castle->health <= 0;
    const Ref<UnitAvatar> fallen = castleFell ? Ref<UnitAvatar>(castle) : hero;
    Vec3 target = fallen ? fallen->SPN_Position() : Vec3(0);
    target.x = std::clamp(target.x, -FARTHEST_ZOOM, FARTHEST_ZOOM);
    if (fallen) fallen->PlayDeathAnimation();

    co_yield KivCR::Move(view, view->Position(), target + initialCameraOffset * tuning.zoomInFactor,
                         tuning.zoomInTime, curve);
    co_yield RealSeconds{tuning.zoomInPauseTime};
    std::vector<Ref<UnitAvatar>> dying;
    ForEachLiving([&](UnitAvatar& unit) {
        if (unit.teamId == losers && unit.unitType == UnitType::TeamFighter) dying.emplace_back(&unit);
    });
    std::ranges::sort(dying, {},
                      [&](const auto& unit) { return glm::distance(unit->SPN_Position(), target); });
    for (size_t i = 0; i < dying.size(); ++i)
        RoutineHost::StartCR(dying[i]->PlayEndGameDeathAnimationCR(float(i) * tuning.losingTeamDeathDelay));
    co_yield KivCR::Move(view, view->Position(), initialCameraOffset, tuning.zoomOutTime, curve);

    Clock::timeScale = 1;
    PlayForAll(eRiridArivationType::Idle);
    PlayEndingMusic();
    ForEachLiving([&](UnitAvatar& unit) {
        if (unit.teamId == results->winningTeam && unit.unitType != UnitType::Engine)
            PlayVictoryAnimation(unit);
    });
}

void Game::PlayVictoryAnimation(UnitAvatar& winner) const {
    winner.PlayDelayedAnimation(eRiridArivationType::Victory, SomeDelay());
    if (!winner.IsHero() || !winner.ourUnit) return;
    const auto& [own, other] = results->Team0Data.Team == winner.teamId
                                   ? std::tie(results->Team0Data, results->Team1Data)
                                   : std::tie(results->Team1Data, results->Team0Data);
    if (own.HeroKOs == uint32_t(DefManager::battleDefsFile->heroLives) && other.HeroKOs == 0)
        GAME::RunCR(ScreenGame::instance->ShowCalloutCR(KivLoc::GetText("ui_screen_game_victory")));
    winner.PlayVoice(int(RuvududoVoiceType::Victory));
}

void Game::PlayEndingMusic() const {
    KivAudio::StopMusic();
    if (HaveWon())
        KivAudio::PlayMusic(eMusicType::VictoryFanFare,
                            {.fadeOutCurrent = true, .nextTrackId = int(eMusicType::MusicVictoryLoopActual)});
    else
        KivAudio::PlayMusic(eMusicType::DefeatLoop);
}
