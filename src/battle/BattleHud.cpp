/*
 * Passes what happens in a battle on to the battle screen, the overlay and the floating numbers.
 * The calls keep no state of their own: most look up the screen or the overlay, give up quietly if
 * it is absent, and otherwise forward to it. Phases come in through OnPhase, which starts the
 * matching display, while the routines hand their waiting on to the screen's own routines.
 */
#include "battle/BattleHud.hpp"
#include "account/PlayerManager.hpp"
#include "battle/Game.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/CmpAbilityButton.hpp"
#include "battle_hud/CmpCardButton.hpp"
#include "battle_hud/CmpEmote.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/HudSide.hpp"
#include "battle_hud/ManaBar.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "battle_hud/TutorialTipBubbles.hpp"
#include "content/KivLoc.hpp"
#include "content/audio/KivAudio.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"

constexpr Color NUMBER_OUTLINE{0.102f, 0.063f, 0.220f, 1};
constexpr int RESPAWN_DOTS = 3;

// These are references to the static instances, not copies, so each check sees the screen or
// overlay that exists at that moment.
static const Ref<ScreenGame>& screen = ScreenGame::instance;
static const Ref<BattleOverlay>& overlay = BattleOverlay::instance;

void BattleHud::OnPhase(eGameState phase, eGameMode mode) {
    if (!screen) return;
    // Only the screen is checked above: the code counts on an overlay being there whenever a
    // screen is. ShowAiming and ManaPlace do the same.
    TutorialTipBubbles& tips = *overlay->TutorialTips_TutorialTipBubbles;
    if (phase > eGameState::TutorialTips) tips.HideTutorialTipBubbles();
    // Worked out again at each phase, so the button also goes away when a test battle is no longer
    // being fought.
    overlay->ShowLeaveTestDeckButton(mode == eGameMode::TestDeck && Game::IsBeingFought());
    switch (phase) {
    case eGameState::IntroAnimation: return screen->StartIntro();
    case eGameState::TutorialTips: return tips.Show(PlayerManager::TrainingBattlesWon());
    case eGameState::ReadyFight: return screen->ShowReadyFight();
    case eGameState::Overtime: return screen->ShowOvertime();
    case eGameState::PostMatch: return overlay->TurnOnOvertimeEffect(false);
    default: return;
    }
}

void BattleHud::OnLastRound() {
    // The exchange sets the flag and returns its old value, so only the first call rings the bell.
    // Without a screen the flag isn't touched.
    if (screen && !std::exchange(screen->shownIncreasedManaEffect, true))
        KivAudio::PlaySound(eSoundFXType::ExtraManaBell);
}

Routine BattleHud::ShowCalloutCR(const char* token) {
    // The routine keeps the pointer and not a copy of the text, so the token must stay valid until
    // this line has run; a string literal does.
    if (screen) co_yield screen->ShowCalloutCR(KivLoc::GetText(token));
}
Routine BattleHud::ShowStellarVictoryCR() {
    if (screen) co_yield screen->ShowStellarVictoryCR(KivLoc::GetText("ui_battle_stellar_victory"));
}
void BattleHud::OnGameFinish(bool leftGame) {
    if (screen) screen->OnGameFinish(leftGame);
}
void BattleHud::HideButtons() {
    using enum OverlayElementType;
    // Takes the two kinds out of the bits that are set now, so the rest of the overlay stays as it
    // is.
    GAME::ShowOverlayBits(Without(GAME::OverlayBits(), abilities | teamFighters));
}
void BattleHud::CleanupButtons() {
    if (screen) screen->CleanupButtons();
}

void BattleHud::OnSummonAnswer(const fb::SummonTeamFighterResponse& answer) {
    if (screen) screen->HandleSummonTeamFighterResponse(answer);
}
void BattleHud::CastSpell(int slot, Vec3 place) {
    // A missing screen and a slot without a card both end as null here, and the cast is dropped.
    if (const auto card = screen ? screen->GetCardButton(slot) : nullptr) card->SendCastSpell(place);
}
void BattleHud::ShowAiming(int slot) {
    if (!screen) return;
    // Every card is told, not just the aimed one, so that a card aimed before gives up its aiming
    // look.
    for (const auto& card : screen->cardButtons) card->ShowAiming(card == screen->GetCardButton(slot));
    overlay->UseChooseTargetLabel(slot >= 0);
}

Ref<CmpHpBar> BattleHud::SpawnHpBar(UnitAvatar& unit) {
    // The result is null without an overlay, so callers have to expect a unit that has no bar.
    const auto bar = overlay ? CmpHpBar::Spawn(BattleOverlay::HealthBars()) : nullptr;
    if (bar) bar->SetUnit(&unit);
    return bar;
}
void BattleHud::ShowSelected(CmpHpBar& bar, bool selected) { bar.ShowSelected(selected); }
void BattleHud::ShakeHPBar(UnitAvatar& unit, float impact) {
    if (unit.IsHero()) ScreenGame::ShakeRuvududoHPBar(unit, impact);
    if (unit.unitType == UnitType::Engine) ScreenGame::ShakeEngineHPBar(unit, impact);
}
void BattleHud::SetBarParticles(bool left, float amount) { ScreenGame::SetBarParticles(left, amount); }
void BattleHud::DamageNumber(const UnitAvatar& unit, float amount) {
    GAME::DamageNumber(unit.transform, amount, NUMBER_OUTLINE, unit.ourUnit ? 1 : 2);
}
void BattleHud::HealNumber(const UnitAvatar& unit, float amount) {
    GAME::HealNumber(unit.transform, amount, NUMBER_OUTLINE, unit.ourUnit ? 1 : 2);
}
void BattleHud::ManaNumber(const UnitAvatar& unit, float amount) {
    GAME::ManaNumber(unit.transform, amount, NUMBER_OUTLINE, 1);
}

void BattleHud::SetKOS(int leftLives, int rightLives) {
    if (!overlay) return;
    const int lives = DefManager::battleDefsFile->heroLives;
    overlay->SetKOS(leftLives, rightLives);
    // A side scores the lives that the other has lost: with 3 lives each and 1 left on the right,
    // the left has 2. In the new FTUE the lives are still passed on, but no score is shown.
    if (!TutorialManager::InNewFTUE()) overlay->ShowScore(lives - rightLives, lives - leftLives);
}
void BattleHud::ShowRespawnTimer(float seconds) {
    if (overlay) overlay->UseRespawnTimerLabel(seconds, RESPAWN_DOTS);
}
Ref<Transform> BattleHud::Portrait(bool left) {
    return overlay ? overlay->Side(left).Portrait_KivButton->transform : nullptr;
}

Ref<CmpEmote> BattleHud::SpawnEmote() {
    return overlay ? CmpEmote::Spawn(BattleOverlay::Numbers()) : nullptr;
}
void BattleHud::CloseEmoteMenu() {
    if (overlay) overlay->CloseEmoteMenu();
}
bool BattleHud::ShowsTutorialTips() {
    return overlay && overlay->TutorialTips_TutorialTipBubbles->IsShowing();
}
void BattleHud::ShowMuted(bool muted) {
    if (overlay) overlay->ShowMuted(muted);
}

std::optional<Vec3> BattleHud::ManaPlace() {
    if (!screen) return {};
    return overlay->ManaSection_ManaBar->LabelPosition();
}
std::optional<Vec3> BattleHud::ReadyAbilityPlace() {
    std::optional<Vec3> place;
    if (!screen) return place;
    // There is no early exit, so a later usable button overwrites an earlier one; if none can be
    // used the result stays empty.
    for (const auto& button : screen->abilityButtons)
        if (button->abilityButtonData->canUse) place = button->transform->Position();
    return place;
}
