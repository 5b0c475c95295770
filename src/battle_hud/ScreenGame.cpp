/*
 * Feeds the battle overlay from a running Game: timer, mana, card and ability buttons, health bars
 * and the look after the own engine has fallen. SetContent stores the game, Init resets what
 * belongs to one battle and builds the buttons, Tick copies the game's state to the widgets each
 * frame, and Cleanup lets go of it all. SetContent has to come before Init, and
 * BattleOverlay::instance has to exist from Init through Cleanup, as neither is checked. Two
 * states steer Tick: inHpFillEffect holds back engines and mana, and engineDeath, once set, takes
 * over the mana and the tint of the cards.
 */
#include "battle_hud/ScreenGame.hpp"
#include "account/records/MorvanePlayerSettings.hpp"
#include "app/Morvane.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpArenaTitle.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/ManaBar.hpp"
#include "content/KivLoc.hpp"
#include "content/KivRes.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/KivMath.hpp"
#include "core/ListExtensions.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "engine/anim/SkeletonAnimation.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "net/match/Messages.hpp"
#include "platform/InputManager.hpp"
#include "tuning/GameDef.hpp"
#include "ui/CmpSpinner.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivLabel.hpp"
#include "ui/WidgetExtensions.hpp"

KV_RECORD(ScreenGameContent, void)
KV_RECORD(ScreenGame, UIBase, onLowTimeShake, onLowTimeHighlight, onLowTimeStarHighlight,
          Banner_SkeletonAnimation, StarBurst_SkeletonAnimation, StatusLabel_Label,
          WaitingSpinnerContainer_Transform)

constexpr int SLOTS_WITH_ACTIONS = 3;
// From this share downwards the overlay grows as health falls, see TickHeroes.
constexpr float DAMAGE_OVERLAY_START = 0.1f;   // share of the own hero's health

// Spinner and title are made once and kept from battle to battle; Cleanup only switches the
// spinner off.
void ScreenGame::OnCreated() {
    waitingSpinner = CmpSpinner::Spawn(WaitingSpinnerContainer_Transform);
    cmpTitle = CmpArenaTitle::Spawn(transform);
    Reset(cmpTitle->transform);
}

void ScreenGame::SetContent(const UIContent& content) {
    game = content.As<ScreenGameContent>()->game;
    cmpTitle->SetContent(game->roomData.arenaId);
    cmpTitle->Hide();
}

// The screen object can be shown again, so whatever the last battle left behind is reset here.
// currentWaitingIndex is left alone on purpose of the rotation in ShowWaitingText.
void ScreenGame::Init() {
    UIBase::Init();
    KivRes::UnloadUnused();
    instance = this;
    engineDeath.reset();
    ourEngineDied = introStarted = shownIncreasedManaEffect = false;
    // While this is set Tick skips TickEnginesAndMana, so currentMana stays at 0 and no engine
    // death can begin.
    inHpFillEffect = true;
    currentMana = 0;
    lastGameTime = 0;
    GAME::ShowOverlayBits(OverlayElementType::None);

    BattleOverlay& overlay = *BattleOverlay::instance;
    overlay.SetUp(game->preferLeftSide, int(game->myPlayerData.maxMana));
    overlay.ShowPing(Morvane::localSettings && Morvane::localSettings->enableShowPing);
    CreateTeamFighterButtons(cardButtons, game->myPlayerData);
    CreateAbilityButtons(abilityButtons, game->myPlayerData);
    SetProfileIcons(*game);
    StatusLabel_Label->SetText("");
    Hide(Banner_SkeletonAnimation);
    Hide(StarBurst_SkeletonAnimation);
    ShowWaitingText();
    if (Morvane::instance) Morvane::instance->OnServerEvent.Add(this, &ScreenGame::OnServerEvent);
}

// Another one in each battle.
void ScreenGame::ShowWaitingText() {
    std::vector<std::string> tokens;
    KivLoc::GetTokensBeginningWith("ui_screen_game_waiting_for_opponent_", tokens);
    // The empty check also keeps the modulo from dividing by zero. With three tokens the index
    // runs 0, 1, 2, 0 over successive battles.
    cmpTitle->SetPrepareText(tokens.empty() ? ""
                                            : KivLoc::GetText(tokens[currentWaitingIndex++ % tokens.size()]));
}

// Also when the stack is cleared, which knows no closing transition.
void ScreenGame::Cleanup() {
    // The listener goes first because OnServerEvent dereferences game, which is null by the end.
    // The buttons go before game is released, since they were built on its player data.
    if (Morvane::instance) Morvane::instance->OnServerEvent.Remove(this, &ScreenGame::OnServerEvent);
    CleanupButtons();
    waitingSpinner->SetActiveTo(false);
    BattleOverlay::instance->Cleanup();
    game = nullptr;
    instance = nullptr;
}

// A lost connection is announced only as long as the battle has no results; a new connection takes
// the notice away in either case.
void ScreenGame::OnServerEvent(eServerConnectionEvent event, ConnectionState&) {
    if (event == eServerConnectionEvent::Connect) BattleOverlay::instance->ShowReconnecting(false);
    if (event == eServerConnectionEvent::Disconnect)
        BattleOverlay::instance->ShowReconnecting(!game->HasResults());
}

// The sibling index is the list's size before the push, so the first button gets 0 and the next 1,
// and the order under the grid matches the order in the list.
template <class T> static Ref<T> AddButton(std::vector<Ref<T>>& list, const Grid& grid) {
    const auto button = T::Spawn(grid.transform);
    button->transform->SetSiblingIndex(int(list.size()));
    list.push_back(button);
    return button;
}

// The slot handed to each card is also its index in the list, which GetCardButton and the key
// actions in TickButtons count by.
void ScreenGame::CreateTeamFighterButtons(std::vector<Ref<CmpCardButton>>& list,
                                          const RuvududoPlayerData& player) {
    Grid& grid = *BattleOverlay::instance->TeamFighters_Grid;
    KivCmp::CleanupKivCmpList(list);
    for (int slot = 0; slot < int(player.cardButtons.size()); ++slot)
        AddButton(list, grid)->SetContent(player, player.cardButtons[size_t(slot)], slot);
    // Once is enough, after the last button has been added.
    grid.Reposition();
}

void ScreenGame::CreateAbilityButtons(std::vector<Ref<CmpAbilityButton>>& list,
                                      const RuvududoPlayerData& player) {
    Grid& grid = *BattleOverlay::instance->Abilities_Grid;
    KivCmp::CleanupKivCmpList(list);
    for (const auto& ability : player.abilityButtons) AddButton(list, grid)->SetContent(ability);
    grid.Reposition();
}

// An answer for which there is no card button is dropped.
void ScreenGame::HandleSummonTeamFighterResponse(const fb::SummonTeamFighterResponse& answer) {
    if (const auto card = GetCardButton(int(answer.Index()))) card->HandleSummonTeamFighterResponse(answer);
}

Ref<CmpCardButton> ScreenGame::GetCardButton(int index) const {
    return GetValueOrDefaultAt(cardButtons, index);
}

// Compares addresses, so exactly the button that was passed in keeps its queue.
void ScreenGame::UnQueueOtherCards(const CmpCardButton& thisCard) {
    for (const auto& card : cardButtons)
        if (card.Get() != &thisCard) card->UnQueue();
}

void ScreenGame::CleanupButtons() {
    BattleOverlay::instance->CloseEmoteMenu();
    KivCmp::CleanupKivCmpList(abilityButtons);
    KivCmp::CleanupKivCmpList(cardButtons);
}

void ScreenGame::FadeInContainer(const Ref<Widget>& container, float seconds) {
    Show(container);
    StartRoutine(KivCR::FadeCR(container, 0, 1, seconds));
}

// The order counts: TickEnginesAndMana may create engineDeath, and TickEngineDeath then greys the
// cards in the same frame.
void ScreenGame::Tick(float dt) {
    BattleOverlay& overlay = *BattleOverlay::instance;
    const eGameState phase = game->gameState;
    // Reached when the battle is first seen here after its intro phase, so the intro was never
    // started.
    if (!introStarted && phase > eGameState::IntroAnimation) CatchUpOnIntro();
    // SetKOS takes the left side first. With preferLeftSide false, 2 lives of ours and 1 of theirs
    // are passed as 1, 2. The range test relies on the order of the eGameState values.
    if (phase >= eGameState::IntroAnimation && phase <= eGameState::Overtime) {
        const int ours = game->myPlayerData.heroLives, theirs = game->theirPlayerData.heroLives;
        overlay.SetKOS(game->preferLeftSide ? ours : theirs, game->preferLeftSide ? theirs : ours);
    }
    // After the end the timer keeps its last number.
    if (!game->IsGameOver()) TickTimer();
    if (phase >= eGameState::PostMatch) overlay.HideMessages();

    if (!inHpFillEffect) TickEnginesAndMana(dt);
    if (engineDeath) TickEngineDeath(dt);
    const int nextCard = game->myPlayerData.nextCardDefId;
    // -1 means there is no next card. Comparing with what the overlay shows avoids starting the
    // change anew in each frame.
    if (nextCard != -1 && nextCard != overlay.CurrentlyShowingNextCard()) overlay.ChangeNextCard(nextCard);
    TickButtons(dt);
    TickHeroes();
    RefreshTeamInfoSections(*game);

    const auto& connection = Morvane::serverConnection;
    if (Morvane::localSettings && Morvane::localSettings->enableShowPing && connection &&
        connection->HasPeer())
        overlay.SetPing(int(connection->RoundTripMs()), connection->PacketLoss(),
                        connection->connectedToServerName);
    UIBase::Tick(dt);
}

void ScreenGame::TickTimer() {
    const GameDef& tuning = GameDefinition();
    const BattleDefsFile& rules = *DefManager::battleDefsFile;
    const BattleOverlay& overlay = *BattleOverlay::instance;
    const Ref<Label> label = overlay.TimerLabel_KivLabel->GetComponent<Label>();
    const bool overtime = game->gameState == eGameState::Overtime;
    const float length = overtime ? rules.overtimeLength : rules.matchLength;
    const int seconds = std::max(int(std::floor(length - game->MatchTime())), 0);
    const int before = std::exchange(lastGameTime, seconds);
    // After 0 any number is taken as it is. Otherwise a rise shows one frame late: going from 3 to
    // 60 the label still gets 3, and 60 in the next frame, when lastGameTime holds it.
    label->SetNumber(before == 0 ? seconds : std::min(seconds, before));
    if (seconds == before) return;

    overlay.TimerBacker_Sprite->SetColor(overtime ? tuning.overTimeStar : tuning.normalTimerStar);
    WidgetEffects::ClearHighlight(label);
    // With a finalWarning of 10, 11 still has the ordinary colour and 10 is the first to get the
    // hurry-up colour.
    if (seconds > rules.finalWarning)
        return label->SetColor(overtime ? tuning.overTimeVal : tuning.normalTimerVal);
    overlay.TimerLabel_KivLabel->SetColor(eLabelColorType::HurryUpHue);
    // A number that went up, or the first one after 0, gets the colour but no flash, shake or
    // sound: those belong to a second that has just run out.
    if (seconds > before) return;
    GAME::FlashAndPop(label, 0.4f, 0.2f, &onLowTimeHighlight);
    GAME::Shake(label->transform, onLowTimeShake);
    WidgetEffects::Highlight(overlay.TimerBacker_Sprite, onLowTimeStarHighlight);
    KivAudio::PlaySound(eSoundFXType::UI_FinalCountDown);
}

void ScreenGame::TickEnginesAndMana(float dt) {
    const RuvududoPlayerData& player = game->myPlayerData;
    for (const auto& engine : game->engines) {
        // Stays set even if the engine is no longer in the list later.
        if (engine->teamId == player.team && engine->dead) ourEngineDied = true;
        EngineVisualUpdate(*engine);
    }
    // Runs once per battle, because engineDeath stays filled from here on.
    if (ourEngineDied && !engineDeath) {
        engineDeath.emplace();
        game->CancelTargettedSpell();
    }
    // After the fall the mana first stands still at its last value, then drains to 0. The wait
    // begins to run in the very frame of the fall: with steps of 0.25 it is 0.75, 0.5, 0.25, and
    // the fourth frame starts draining. It goes on below 0, which TickEngineDeath reads as the
    // sign to show.
    if (!engineDeath)
        currentMana = game->IsGameOver() ? 0 : player.Mana();
    else if ((engineDeath->wait -= dt) <= 0)
        currentMana = WidgetExtensions::SmoothTo(currentMana, 0, engineDeath->manaVelocity,
                                                 GameDefinition().hpBarDepleteSmoothing);
    UpdateManaSection(dt, currentMana, player.maxMana, ourEngineDied, engineDeath ? engineDeath->wait : 0);
}

// Grey at once. After a second the mana bursts and everything turns red, and in the end it pulses and sparks.
void ScreenGame::TickEngineDeath(float dt) {
    const GameDef& tuning = GameDefinition();
    BattleOverlay& overlay = *BattleOverlay::instance;
    ManaBar& mana = *overlay.ManaSection_ManaBar;
    EngineDeath& death = *engineDeath;
    const bool shows = death.wait <= 0;
    // shownFor grows at the end of this method, so the first frame that shows has t at 0 and a
    // white tint, and the colour builds up from there.
    const float t = shows ? KivMath::Share(death.shownFor, 0, tuning.engineDeadTransTime) : 0;
    Color tint = Lerp(Color::WHITE, tuning.engineDeadColorTint, t);
    if (t >= 1) {
        death.pulseTime += dt * tuning.engineDeadPulseSpeed;
        tint.a = Lerp(tint.a, 0.5f, KivMath::PingPong(death.pulseTime, 0.5f));
        mana.GlowChunks(tuning.engineDeadColorTint, KivMath::PingPong(death.pulseTime, 1));
        // untilSpark starts at 0, so the first spark comes with the first pulse, and the following
        // ones engineDeadSparkTime apart. Once the game is over there are none.
        if ((death.untilSpark -= dt) <= 0 && !game->IsGameOver()) {
            death.untilSpark = tuning.engineDeadSparkTime;
            mana.Spark();
        }
    }
    // Cards are grey during the wait and take the tint afterwards; the second value falls from 1
    // to 0 as t rises. The next card gets the tint in both cases, which is white during the wait.
    for (const auto& card : cardButtons) card->ShowEngineDead(shows ? tint : Colors::cooldownGray, 1 - t);
    overlay.ShowNextCardDead(true, tint);
    if (!shows) return;
    // The exchange lets the burst happen once, while ShowBroken has to follow the changing tint in
    // each frame.
    if (!std::exchange(death.exploded, true)) mana.Explode();
    mana.ShowBroken(tint);
    death.shownFor += dt;
}

// Each button ticks before its key is looked at, so a press meets this frame's state. Slots from
// SLOTS_WITH_ACTIONS on have no key: a fourth card, slot 3, is never summoned from here.
void ScreenGame::TickButtons(float dt) {
    const auto isPressed = [](eInputAction first, int slot) {
        return slot < SLOTS_WITH_ACTIONS && Morvane::input &&
               Morvane::input->HasDownAction(ActionOfSlot(first, slot));
    };
    for (int slot = 0; slot < int(abilityButtons.size()); ++slot) {
        CmpAbilityButton& button = *abilityButtons[size_t(slot)];
        button.Tick(dt);
        if (isPressed(eInputAction::Ability1, slot) && !button.IsTutorialLocked()) button.Clicked();
    }
    for (int slot = 0; slot < int(cardButtons.size()); ++slot) {
        CmpCardButton& button = *cardButtons[size_t(slot)];
        button.Tick(dt);
        if (isPressed(eInputAction::Card1, slot)) button.Summon();
    }
}

// A hero that isn't there is skipped, and its bar is left as it was. Ours goes to the preferred
// side, the opponent's to the other.
void ScreenGame::TickHeroes() {
    const auto show = [this](const Ref<UnitAvatar>& hero, bool left) {
        if (!hero) return;
        RuvududoVisualUpdate(left, hero->healthPercent, hero->targetHealthPercent, inHpFillEffect);
        hero->lastHPPercent = hero->healthPercent;
    };
    show(game->currentRuvududoAvatar, game->preferLeftSide);
    show(game->opponentRuvududoAvatar, !game->preferLeftSide);
    // Health of 0.1 or more gives 0, 0.05 gives 0.5 and 0 gives 1. The end of the game clears the
    // overlay, even with the hero at no health.
    if (const auto& hero = game->currentRuvududoAvatar)
        BattleOverlay::SetDamageOverlayAmount(
            game->IsGameOver() ? 0 : Clamp01(1 - hero->healthPercent / DAMAGE_OVERLAY_START));
}
