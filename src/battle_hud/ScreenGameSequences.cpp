/*
 * Runs the timed parts of a battle on screen: camera entry, intro, announcements, overtime and the
 * way to the results. A routine that is yielded is waited for, while one passed to StartRoutine or
 * StartCR runs beside its caller. The HUD comes up either through StartIntro or at once through
 * CatchUpOnIntro, and introStarted keeps the first from running after the second. Announcements
 * share one banner skeleton and one label, so they have to follow one another.
 */
#include "app/Morvane.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpArenaTitle.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/HudSide.hpp"
#include "battle_hud/ManaBar.hpp"
#include "battle_hud/PopupMatchResults.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/draw/Camera.hpp"
#include "engine/ui/Label.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/GAME.hpp"
#include "ui/KivLabel.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"

// Seconds.
constexpr float TITLE_DELAY = 0.4f, INTRO_PAUSE = 0.5f;
constexpr float TIMER_COUNT_TIME = 0.5f, HP_BAR_FILL_WAIT = 0.5f, HP_BAR_FILL_TIME = 0.75f;
// An announcement takes 0.1 + 0.75 + 0.25 = 1.1 seconds; the stellar one, with its wait and longer
// hold, 0.5 + 0.1 + 1.25 + 0.25 = 2.1.
constexpr float WORDS_IN = 0.1f, WORDS_HOLD = 0.75f, WORDS_OUT = 0.25f;
constexpr float STELLAR_VICTORY_WAIT = 0.5f, STELLAR_VICTORY_HOLD = 1.25f;
constexpr float AFTER_PRACTICE = 4;

// Units.
constexpr float WORDS_ABOVE_BANNER = 30, OVERTIME_BELOW_TIMER = 180;

Routine ScreenGame::TransInCR() {
    StartRoutine(RoutineHost::DelayedFunctionCR(
        [this] {
            // Checked only after the delay, because the battle can move on meanwhile; past the
            // intro neither title nor spinner may appear.
            if (game->gameState > eGameState::IntroAnimation) return;
            cmpTitle->PlayIntro();
            // An intro that began during the delay has already hidden the spinner, which must not
            // come back.
            waitingSpinner->SetActiveTo(!introStarted);
        },
        TITLE_DELAY));
    co_yield CameraPanCR();
    if (Morvane::instance) Morvane::instance->SendClientLoaded();
    co_yield NextFrame{};
}

Routine ScreenGame::CameraPanCR() {
    const GameDef& tuning = GameDefinition();
    const Ref<Transform> camera = KivUI::cameraWorld->transform;
    // Read before the move starts: the resting place is the goal, and the move begins at it plus
    // the offset.
    const Vec3 end = camera->LocalPosition();
    RoutineHost::StartCR(KivCR::Move(camera, end + tuning.initialCameraOffset, end,
                                     tuning.initialCameraMoveTime, tuning.initialCameraMoveCurve, false, 0,
                                     nullptr, [] { return !Game::Running(); }));
    // On the overlay, which sees it through also when the battle is lost meanwhile.
    const Ref<ScreenOverlay> overlay = ScreenOverlay::instance;
    co_yield overlay->StartRoutine(overlay->FadeOverlayCR(Color::WHITE, 1, 0, tuning.overlayFadeInTime));
}

void ScreenGame::StartIntro() {
    if (!std::exchange(introStarted, true)) StartRoutine(IntroAnimationCR());
}

// Castles slide in, heroes appear, then the bars and buttons come.
Routine ScreenGame::IntroAnimationCR() {
    waitingSpinner->SetActiveTo(false);
    co_yield Seconds{INTRO_PAUSE};
    co_yield MoveEnginesInCR(game->engines);
    cmpTitle->PlayOutro();
    const std::vector heroes{game->currentRuvududoAvatar, game->opponentRuvududoAvatar};
    co_yield SpawnHeroesCR(heroes);

    ShowHud();
    StartRoutine(FillBarsCR());
    const int length = int(DefManager::battleDefsFile->matchLength);
    // Captures by value, as the counter is a routine of its own and may outlast this one: it takes
    // 0.5 seconds, just like the pause below.
    const auto showTime = [timer = BattleOverlay::instance->TimerLabel_KivLabel, length](int seconds) {
        timer->label().SetNumber(std::min(seconds, length));   // the curve shoots over its goal
    };
    StartRoutine(KivCR::IntCounter(showTime, 0, length, TIMER_COUNT_TIME, KivUI::curves().transIn));
    co_yield Seconds{INTRO_PAUSE};
    cmpTitle->Hide();
}

// Starts all first and then waits for one after the other, so intros of 1 and 2 seconds take 2
// together, not 3. The list is a copy because a routine can outlive the call's arguments. An
// engine that vanishes or dies ends its wait, or the intro would hang.
Routine ScreenGame::MoveEnginesInCR(std::vector<Ref<EngineAvatar>> engines) {
    for (const auto& engine : engines) RoutineHost::StartCR(engine->PlayEngineIntroSequenceCR());
    for (const auto& engine : engines)
        while (engine && !engine->dead && !engine->finishedIntroAnimation) co_yield NextFrame{};
}

Routine ScreenGame::SpawnHeroesCR(std::vector<Ref<UnitAvatar>> heroes) {
    for (const auto& hero : heroes)
        if (hero) RoutineHost::StartCR(hero->PlayRuvududoIntroSequenceCR());
    for (const auto& hero : heroes)
        while (hero && !hero->dead && !hero->doneRuvududoIntro) co_yield NextFrame{};
}

// Brings the overlay to its starting state before it is shown; the overlay must exist. Once the
// match is over, the playing parts are not switched on.
void ScreenGame::ShowHud() {
    BattleOverlay& overlay = *BattleOverlay::instance;
    overlay.SetNextCardIcon(game->myPlayerData.nextCardDefId);
    overlay.ManaSection_ManaBar->Empty();
    Hide(overlay.FtueHeroPointer_Transform);
    SetHPBars(0);
    if (game->gameState < eGameState::PostMatch) GAME::ShowOverlayBits(ScreenOverlay::PLAYING_SHOW_MASK);
}

Routine ScreenGame::FillBarsCR() {
    // Runs without the screen object, so what it calls has to stay static. Particles go with the
    // moving bar: a share of 0.5 turns them on, 0.005 or 0.8 off.
    const auto fill = [](float share) {
        SetHPBars(share);
        for (const bool left : {true, false}) SetBarParticles(left, share > 0.01f && share < 0.7f ? 1 : 0);
    };
    co_yield KivCR::FloatCounter(fill, 0, 1, HP_BAR_FILL_TIME, KivUI::curves().reallyFastToSlow,
                                 HP_BAR_FILL_WAIT);
    inHpFillEffect = false;
    for (const bool left : {true, false}) BattleOverlay::instance->Side(left).FlashBars();
}

// For a player who was ready only when the intro was over.
void ScreenGame::CatchUpOnIntro() {
    // Makes a later StartIntro do nothing, and keeps the delayed step in TransInCR from showing
    // the spinner.
    introStarted = true;
    inHpFillEffect = false;
    waitingSpinner->SetActiveTo(false);
    cmpTitle->Hide();
    ShowHud();
    BattleOverlay::instance->TimerLabel_KivLabel->label().SetNumber(
        int(DefManager::battleDefsFile->matchLength));
}

// The sounds are played here, at the start of the words, because ShowStatusLabel plays its own
// only after the hold.
Routine ScreenGame::ShowReadyFightCR() {
    KivAudio::PlaySound(eSoundFXType::UI_Ready);
    co_yield ShowBannerCR(KivLoc::GetText("ui_battle_ready"), 0, eSoundFXType::None);
    KivAudio::PlaySound(eSoundFXType::UI_Fight);
    co_yield ShowStarCR(KivLoc::GetText("ui_battle_fight"), 0);
}

Routine ScreenGame::ShowBannerCR(std::string text, float y, eSoundFXType sound) {
    PlayBanner("Ready", y, y + WORDS_ABOVE_BANNER);
    co_yield ShowStatusLabel(text, sound, WORDS_HOLD);
}

Routine ScreenGame::ShowStarCR(std::string text, float y) {
    PlayBanner("Start", y, y);
    co_yield ShowStatusLabel(text, eSoundFXType::None, WORDS_HOLD);
}

Routine ScreenGame::ShowCalloutCR(std::string text, float y, eSoundFXType sound) {
    PlayBanner("Callout", y, y + WORDS_ABOVE_BANNER);
    co_yield ShowStatusLabel(text, sound, WORDS_HOLD);
}

Routine ScreenGame::ShowStellarVictoryCR(std::string text, float y, eSoundFXType sound) {
    co_yield Seconds{STELLAR_VICTORY_WAIT};
    PlayBanner("StellarVictory", y, y + WORDS_ABOVE_BANNER);
    co_yield ShowStatusLabel(text, sound, STELLAR_VICTORY_HOLD);
}

// Plays the animation once on track 0 and lets the completion callback hide the skeleton, so
// callers have nothing to clean up.
static void PlayOnce(const Ref<SkeletonAnimation>& skeleton, const char* animation) {
    Show(skeleton);
    skeleton->State().Set(0, animation, false)->onComplete = [skeleton](TrackEntry&) { Hide(skeleton); };
    skeleton->Advance(0);
}

void ScreenGame::PlayBanner(const char* animation, float y, float labelY) {
    PlayOnce(Banner_SkeletonAnimation, animation);
    SetLocalY(Banner_SkeletonAnimation->transform, y);
    SetLocalY(StatusLabel_Label->transform, labelY);
}

// The sound comes between hold and fade-out: with a hold of 0.75 it starts about 0.85 seconds in.
Routine ScreenGame::ShowStatusLabel(std::string text, eSoundFXType sound, float holdTime) {
    StatusLabel_Label->SetText(text);
    KivCR::Pop(StatusLabel_Label->transform, 2 * WORDS_IN, 0.4f);
    co_yield KivCR::FadeCR(StatusLabel_Label, 0, 1, WORDS_IN);
    co_yield Seconds{holdTime};
    if (sound != eSoundFXType::None) KivAudio::PlaySound(sound);
    co_yield KivCR::FadeCR(StatusLabel_Label, 1, 0, WORDS_OUT);
}

Routine ScreenGame::ShowOvertimeCR() {
    const Ref<BattleOverlay> overlay = BattleOverlay::instance;
    lastGameTime = 0;
    // The callout is placed from the timer: at a height of 400 the banner stands at 220 and its
    // words at 250.
    const float timerY =
        LocalYRelativeTo(Banner_SkeletonAnimation->transform, overlay->TimerLabel_KivLabel->transform);
    SetLocalY(StarBurst_SkeletonAnimation->transform, timerY);
    PlayOnce(StarBurst_SkeletonAnimation, "Start_old");
    KivAudio::PlaySound(eSoundFXType::UI_Fight);
    co_yield ShowCalloutCR(KivLoc::GetText("ui_overtime_next_ko_wins"), timerY - OVERTIME_BELOW_TIMER);
    // The match can end during the callout, so this asks afresh.
    overlay->TurnOnOvertimeEffect(!game->IsGameOver());
}

// Buttons and emote menu are shut before the first wait. A deck test has no results popup: it goes
// back to the team page, after 4 seconds unless the player left. The other modes wait and then
// queue the results, so game->results must be there by then.
Routine ScreenGame::OnGameFinishCR(bool leftGame) {
    for (const auto& button : abilityButtons) button->Cleanup();
    for (const auto& button : cardButtons) button->Cleanup();
    BattleOverlay::instance->CloseEmoteMenu();
    const eGameMode mode = game->roomData.gameMode;
    if (mode == eGameMode::TestDeck) {
        if (!leftGame) co_yield Seconds{AFTER_PRACTICE};
        co_yield PopupMatchResults::GoToMainMenu(eMainSelectionType::Team);
        co_return;
    }
    co_yield Seconds{GameDefinition().resultPopupDelay};
    BattleOverlay::instance->HideScore();   // of the last knock-out: it would stand over the results
    KivUI::Queue<PopupMatchResults>(PopupMatchResultContent{*game->results, mode == eGameMode::DirectChallenge
                                                                                ? eMainSelectionType::Social
                                                                                : eMainSelectionType::Home});
}
