#include "battle/BattleHud.hpp"
#include "battle/Game.hpp"
#include "battle_hud/CmpDamage.hpp"
#include "battle_hud/CmpEmote.hpp"
#include "battle_hud/CmpHpBar.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"

void BattleHud::OnPhase(eGameState phase, eGameMode) {
    const auto& screen = ScreenGame::instance;
    if (!screen) return;
    if (phase == eGameState::IntroAnimation) screen->StartIntro();
    if (phase == eGameState::TutorialTips) Game::instance->SendClosedTutorialTips();
    if (phase == eGameState::ReadyFight) screen->ShowReadyFight();
    if (phase == eGameState::Overtime) screen->ShowOvertime();
}
void BattleHud::OnLastRound() {}   // once: shownIncreasedManaEffect, ExtraManaBell

Routine BattleHud::ShowCalloutCR(const char* token) {
    if (ScreenGame::instance) co_yield ScreenGame::instance->ShowCalloutCR(KivLoc::GetText(token));
}
Routine BattleHud::ShowStellarVictoryCR() { return ShowCalloutCR("ui_screen_game_victory"); }
Routine BattleHud::OnGameFinishCR(bool) {
    if (ScreenGame::instance) ScreenGame::instance->OnGameFinish();
    co_return;
}
void BattleHud::HideButtons() {
    if (ScreenGame::instance) ScreenGame::instance->HideControls();
}
void BattleHud::CleanupButtons() {}

void BattleHud::OnSummonAnswer(const fb::SummonTeamFighterResponse& answer) {
    if (ScreenGame::instance) ScreenGame::instance->HandleSummonTeamFighterResponse(answer);
}
void BattleHud::CastSpell(int slot, Vec3 place) { Game::instance->SendSpellData(slot, place); }
void BattleHud::CancelTargettedSpells() {}

Ref<CmpHpBar> BattleHud::SpawnHpBar(UnitAvatar& unit) {
    return ScreenGame::instance ? CmpHpBar::Spawn(ScreenGame::instance->HealthBars(), &unit) : nullptr;
}
void BattleHud::ShowSelected(CmpHpBar&, bool) {}
void BattleHud::ShakeHPBar(UnitAvatar& unit, float impact) { ScreenGame::ShakeHPBar(unit, impact * 1000); }
void BattleHud::SetBarParticles(bool, float) {}
void BattleHud::DamageNumber(const UnitAvatar& unit, float amount) {
    CmpDamage::ShowDamage(unit.transform, amount, unit.ourUnit);
}
void BattleHud::HealNumber(const UnitAvatar& unit, float amount) {
    CmpDamage::ShowHealed(unit.transform, amount, unit.ourUnit);
}
void BattleHud::ManaNumber(const UnitAvatar& unit, float amount) {
    CmpDamage::ShowMana(unit.transform, amount);
}

void BattleHud::SetKOS(int, int) {}
void BattleHud::ShowRespawnTimer(float) {}
Ref<Transform> BattleHud::Portrait(bool) { return {}; }

Ref<CmpEmote> BattleHud::SpawnEmote() {
    return ScreenGame::instance ? CmpEmote::Spawn(ScreenGame::instance->HealthBars()) : nullptr;
}
void BattleHud::ShowEmote(CmpEmote& bubble, int emoteId, int, const Ref<UnitAvatar>& hero) {
    bubble.SetContent(emoteId, hero);
}
void BattleHud::CloseEmoteMenu() {}
bool BattleHud::ShowsTutorialTips() { return false; }
void BattleHud::ShowMuted(bool) {}

std::optional<Vec3> BattleHud::ManaPlace() { return {}; }
std::optional<Vec3> BattleHud::ReadyAbilityPlace() { return {}; }
