#include "battle_hud/ScreenGame.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/CmpEmoteButton.hpp"
#include "battle_hud/PopupMatchResults.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivCR.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/core/Record.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "hub/ScreenOverlay.hpp"
#include "net/match/Messages.hpp"
#include "tuning/GameDef.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/KivUI.hpp"
#include "ui/KivUISettings.hpp"
#include "ui/WidgetEffects.hpp"
#include "ui/WidgetExtensions.hpp"

KV_RECORD(ScreenGame, UIBase, Numbers_Transform, Cards_Transform, Abilities_Transform, EmoteMenu_Transform,
          LeftInfo_Transform, RightInfo_Transform, Timer_Transform, AbilityAnchor_Transform,
          TeamFighterAnchor_Transform, EmoteButton_KivButton, MuteButton_KivButton, LeftName_Label,
          RightName_Label, LeftLevel_Label, RightLevel_Label, TimerLabel_Label, ManaLabel_Label,
          StatusLabel_Label, RespawnLabel_Label, LeftPortrait_Sprite, RightPortrait_Sprite, LeftIcon_Sprite,
          RightIcon_Sprite, LeftBehind_Sprite, RightBehind_Sprite, LeftHealth_Sprite, RightHealth_Sprite,
          ManaFill_Sprite, ManaBehind_Sprite, NextCard_Sprite, MuteIcon_Sprite, TimerStar_Sprite,
          LeftHeart1_Sprite, LeftHeart2_Sprite, LeftHeart3_Sprite, RightHeart1_Sprite, RightHeart2_Sprite,
          RightHeart3_Sprite)

constexpr int SLOTS = 3;   // of cards, and of abilities
constexpr float WORD_IN = 0.1f, WORD_STAYS = 0.75f, WORD_OUT = 0.25f;
constexpr float CONTROLS_IN = 0.25f;
constexpr float CONTROLS_AWAY = 260;   // units beyond their edge of the screen

void ScreenGame::OnCreated() {
    instance = this;
    left = {LeftInfo_Transform, LeftName_Label,
            LeftLevel_Label,    LeftPortrait_Sprite,
            LeftIcon_Sprite,    LeftBehind_Sprite,
            LeftHealth_Sprite,  {LeftHeart1_Sprite, LeftHeart2_Sprite, LeftHeart3_Sprite}};
    right = {RightInfo_Transform, RightName_Label,
             RightLevel_Label,    RightPortrait_Sprite,
             RightIcon_Sprite,    RightBehind_Sprite,
             RightHealth_Sprite,  {RightHeart1_Sprite, RightHeart2_Sprite, RightHeart3_Sprite}};
    for (int slot = 0; slot < SLOTS; ++slot) {
        cards.push_back(CmpCardButton::Spawn(Cards_Transform->Child(slot), slot));
        abilities.push_back(CmpAbilityButton::Spawn(Abilities_Transform->Child(slot), slot));
    }
    for (int slot = 0; slot < EmoteMenu_Transform->ChildCount(); ++slot)
        emotes.push_back(CmpEmoteButton::Spawn(EmoteMenu_Transform->Child(slot), [this](int emoteId) {
            SetActiveTo(EmoteMenu_Transform, false);
            Game::instance->SendEmoteData(emoteId);
        }));
    EmoteButton_KivButton->clickCallback = [this] {
        SetActiveTo(EmoteMenu_Transform, !IsActive(EmoteMenu_Transform));
    };
    MuteButton_KivButton->clickCallback = [this] {
        Game::instance->emotesEnabled = !Game::instance->emotesEnabled;
        MuteIcon_Sprite->SetSprite(Game::instance->emotesEnabled ? "Icon_SoundOn" : "Icon_SoundOff");
    };
}

void ScreenGame::SetContent(const UIContent& content) {
    UIBase::SetContent(content);
    const bool leftSide = PlayerManager::PreferLeftSide();
    left.isOurs = leftSide;
    right.isOurs = !leftSide;
    ShowPlayer(left);
    ShowPlayer(right);
    lastWholeMana = lastGameTime = 0;
    for (const auto& word : {StatusLabel_Label, RespawnLabel_Label}) SetActiveTo(word, false);
    SetActiveTo(EmoteMenu_Transform, false);
    for (size_t slot = 0; slot < emotes.size(); ++slot)
        emotes[slot]->SetContent(PlayerManager::EmoteDefIdAtSlotIndex(int(slot)));
    MuteIcon_Sprite->SetSprite("Icon_SoundOn");
    MoveControls(false);
}

void ScreenGame::ShowPlayer(Side& side) {
    const auto& player = side.isOurs ? Game::instance->myPlayerData : Game::instance->theirPlayerData;
    side.name->SetText(player.name);
    side.level->SetNumber(player.playerLevel);
    side.lives = 0;
    side.portrait->SetSprite(side.isOurs ? "Portrait_Own" : "Portrait_Opponent");
    side.health->SetSprite(side.isOurs ? "BarFill_Blue" : "BarFill_Red");
    side.health->SetFillAmount(0);
    side.behind->SetFillAmount(0);
    if (const auto def = KivDefinition::LookupDefinition<PlayerProfileIconDef>(player.profileIconId))
        side.icon->SetSprite(def->SpriteName());
}

Routine ScreenGame::TransInCR() {
    co_yield ScreenOverlay::instance->FadeOverlayCR(Color::WHITE, 1, 0, GameDefinition().overlayFadeInTime);
    Game::instance->SendClientLoaded();
}

void ScreenGame::StartIntro() { StartRoutine(IntroAnimationCR()); }

// Castles drop in, heroes appear, then the bars and buttons come.
Routine ScreenGame::IntroAnimationCR() {
    const auto& game = *Game::instance;
    co_yield NextFrame{};   // the units come with the same snapshot
    for (const auto& castle : {game.currentEngineAvatar, game.opponentEngineAvatar})
        if (castle) RoutineHost::StartCR(castle->PlayEngineIntroSequenceCR());
    co_yield KeepWaiting([&game] {
        const auto& castle = game.currentEngineAvatar;
        return castle && !castle->finishedIntroAnimation;
    });
    for (const auto& hero : {game.currentRuvududoAvatar, game.opponentRuvududoAvatar})
        if (hero) RoutineHost::StartCR(hero->PlayRuvududoIntroSequenceCR());
    co_yield Seconds{0.5f};
    MoveControls(true);
}

void ScreenGame::MoveControls(bool in) {
    for (RoutineHandle& move : controlMoves) RoutineHost::StopCR(move);
    controlMoves.clear();
    const std::pair<Ref<Transform>, Vec3> parts[] = {{LeftInfo_Transform, {0, CONTROLS_AWAY, 0}},
                                                     {RightInfo_Transform, {0, CONTROLS_AWAY, 0}},
                                                     {Timer_Transform, {0, CONTROLS_AWAY, 0}},
                                                     {AbilityAnchor_Transform, {0, -CONTROLS_AWAY, 0}},
                                                     {TeamFighterAnchor_Transform, {0, -CONTROLS_AWAY, 0}}};
    for (const auto& [part, away] : parts)
        controlMoves.push_back(
            RoutineHost::StartCR(KivCR::Move(part, part->LocalPosition(), in ? Vec3(0) : away, CONTROLS_IN,
                                             KivUI::curves().reallyFastToSlow)));
}

void ScreenGame::ShowReadyFight() { StartRoutine(ReadyFightCR()); }

Routine ScreenGame::ReadyFightCR() {
    MoveControls(true);
    KivAudio::PlaySound(eSoundFXType::UI_Ready);
    co_yield ShowCalloutCR(KivLoc::GetText("ui_battle_ready"));
    KivAudio::PlaySound(eSoundFXType::UI_Fight);
    co_yield ShowCalloutCR(KivLoc::GetText("ui_battle_fight"));
}

void ScreenGame::ShowOvertime() {
    KivAudio::PlaySound(eSoundFXType::UI_Fight);
    StartRoutine(ShowCalloutCR(KivLoc::GetText("ui_overtime_next_ko_wins")));
}

// A word in the middle of the screen. The latest one counts.
Routine ScreenGame::ShowCalloutCR(std::string text) {
    Label& label = *StatusLabel_Label;
    label.SetText(text);
    SetActiveTo(StatusLabel_Label, true);
    KivCR::Pop(label.transform, 0.25f, 0.5f);
    co_yield KivCR::FadeCR(StatusLabel_Label, 0, 1, WORD_IN);
    co_yield Seconds{WORD_STAYS};
    co_yield KivCR::FadeCR(StatusLabel_Label, 1, 0, WORD_OUT);
    SetActiveTo(StatusLabel_Label, false);
}

void ScreenGame::OnGameFinish() { KivUI::Show<PopupMatchResults>(); }

void ScreenGame::Tick(float dt) {
    UIBase::Tick(dt);
    if (!Game::Running()) return;
    TickSide(left);
    TickSide(right);
    TickMana();
    TickTimer();
    TickRespawn();
    const auto& info = Game::instance->myPlayerData;
    for (size_t i = 0; i < cards.size(); ++i) {
        cards[i]->Tick(*info.cardButtons.at(i));
        abilities[i]->Tick(*info.abilityButtons.at(i));
    }
    const auto next = KivDefinition::LookupDefinition<CardDef>(info.nextCardDefId);
    NextCard_Sprite->SetSprite(next ? next->IconName() : "");
}

void ScreenGame::TickSide(Side& side) {
    const GameDef& tuning = GameDefinition();
    const Game& game = *Game::instance;
    const auto& hero = side.isOurs ? game.currentRuvududoAvatar : game.opponentRuvududoAvatar;
    side.health->SetFillAmount(hero ? hero->healthPercent : 0);
    WidgetExtensions::SmoothFillMatch(side.health, side.behind, side.behindVelocity,
                                      tuning.hpBarDepleteSmoothing);
    const int lives = (side.isOurs ? game.myPlayerData : game.theirPlayerData).heroLives;
    if (side.lives == lives) return;
    for (int i = 0; i < int(side.hearts.size()); ++i) {
        const auto& heart = side.hearts[size_t(i)];
        heart->SetSprite(i >= lives    ? "Icon_LostHeart"
                         : side.isOurs ? "Icon_PlayerHeart"
                                       : "Icon_EnemyHeart");
        if (i < lives || i >= side.lives) continue;   // this one has just broken
        KivAudio::PlaySound(eSoundFXType::HeartExplode);
        GAME::ShakeAndDo(heart->transform, {.args = &tuning.onHeartShatterShake,
                                            .onFinishedParticleEffect = &tuning.heartShatter});
    }
    side.lives = lives;
}

void ScreenGame::TickMana() {
    const GameDef& tuning = GameDefinition();
    const auto& player = Game::instance->myPlayerData;
    const float mana = Game::instance->IsGameOver() ? player.mana : player.Mana();
    const int whole = int(mana);
    ManaFill_Sprite->SetFillAmount(mana / DefManager::battleDefsFile->maxMana);
    WidgetExtensions::SmoothFillMatch(ManaFill_Sprite, ManaBehind_Sprite, manaVelocity,
                                      tuning.hpBarDepleteSmoothing);
    if (whole == lastWholeMana) return;
    ManaLabel_Label->SetNumber(whole);
    if (std::exchange(lastWholeMana, whole) > whole) return;
    KivCR::Pop(ManaLabel_Label->transform, 0.1f, 0.1f);
    WidgetEffects::Highlight(ManaFill_Sprite, tuning.manaGainHighlight);
}

void ScreenGame::TickTimer() {
    const GameDef& tuning = GameDefinition();
    const BattleDefsFile& rules = *DefManager::battleDefsFile;
    const Game& game = *Game::instance;
    const bool overtime = game.gameState == eGameState::Overtime;
    const float length = overtime ? rules.overtimeLength : rules.matchLength;
    const int seconds =
        game.IsGameOver() ? int(length) : std::max(int(std::floor(length - game.MatchTime())), 0);
    const int before = std::exchange(lastGameTime, seconds);
    if (before == seconds || (game.IsGameOver() && before != 0 && game.results)) return;
    TimerLabel_Label->SetNumber(seconds);
    const bool hurries = seconds <= rules.finalWarning && !game.IsGameOver();
    TimerLabel_Label->SetColor(hurries || overtime ? tuning.overTimeVal : tuning.normalTimerVal);
    TimerStar_Sprite->SetColor(overtime ? tuning.overTimeStar : Color::WHITE);
    if (!hurries || seconds > before) return;
    KivCR::Pop(TimerLabel_Label->transform, 0.2f, 0.4f);
    KivAudio::PlaySound(eSoundFXType::UI_FinalCountDown);
}

void ScreenGame::TickRespawn() {
    const int seconds = 0;
    SetActiveTo(RespawnLabel_Label, seconds > 0);
    if (seconds > 0)
        RespawnLabel_Label->SetText(
            Replaced(KivLoc::GetText("ui_respawning_in"), "{TIME}", std::to_string(seconds)));
}

void ScreenGame::UnQueueCards() {
    for (const auto& card : cards) card->UnQueue();
}

void ScreenGame::HandleSummonTeamFighterResponse(const KV::Morvane::fb::SummonTeamFighterResponse& answer) {
    if (answer.Summoned() && size_t(answer.Index()) < cards.size()) cards[size_t(answer.Index())]->Summoned();
}

void ScreenGame::ShakeHPBar(const UnitAvatar& unit, float damage) {
    if (!instance || !unit.IsHero()) return;
    const GameDef& tuning = GameDefinition();
    const float impact =
        Clamp01((damage - tuning.minRuvududoAndEngineDmgHpShake) /
                (tuning.maxRuvududoAndEngineDmgHpShake - tuning.minRuvududoAndEngineDmgHpShake));
    const Side& side = unit.ourUnit == instance->left.isOurs ? instance->left : instance->right;
    WidgetEffects::Highlight(side.health, tuning.onDamageHpBarHighlight);
    if (impact > 0) GAME::Shake(side.info, tuning.onDamageHpBarShake, impact);
}

void ScreenGame::Cleanup() {
    for (RoutineHandle& move : controlMoves) RoutineHost::StopCR(move);
    UIBase::Cleanup();
}
