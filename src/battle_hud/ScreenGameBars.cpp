/*
 * Hands battle values on to the HUD overlay. A side is picked in two ways: callers that know the
 * screen position pass `left` straight on, while those that know the owner go through SideOf.
 * Functions that need the overlay do nothing while none exists.
 */
#include "battle/EngineAvatar.hpp"
#include "battle/Game.hpp"
#include "battle_hud/BattleOverlay.hpp"
#include "battle_hud/HudSide.hpp"
#include "battle_hud/ManaBar.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "engine/draw/ParticleSystem.hpp"

// Asks the left side whose it is and flips when needed. If the left one is theirs, ours = true
// compares false with true and yields the right side, and ours = false yields the left. The
// overlay must exist, so callers check for it first.
static HudSide& SideOf(bool ours) {
    const BattleOverlay& overlay = *BattleOverlay::instance;
    return overlay.Side(overlay.Side(true).IsOurs() == ours);
}

// The last argument turns true once the engine is dead and its wait has run out: dead with 2
// seconds left gives false, dead with 0 gives true.
void ScreenGame::UpdateManaSection(float dt, float currentMana, float maxMana, bool engineDied,
                                   float engineDeathWait) {
    if (!BattleOverlay::instance) return;
    BattleOverlay::instance->ManaSection_ManaBar->Show(dt, currentMana, maxMana, engineDied,
                                                       engineDied && engineDeathWait <= 0);
}

void ScreenGame::RuvududoVisualUpdate(bool left, float health, float targetHealth, bool inHpFillEffect) {
    if (BattleOverlay::instance)
        BattleOverlay::instance->Side(left).ShowHeroHealth(health, targetHealth, inHpFillEffect);
}

// Health is a share here: 0.75 shows the bar and passes on 0.25, the missing part. At exactly 0 or
// 1 the bar is hidden, but its new value is still set first.
void ScreenGame::EngineVisualUpdate(EngineAvatar& engine) {
    const float health = engine.lastHPPercent = engine.healthPercent;
    const bool isHurt = health > 0 && health < 1;
    if (isHurt) engine.ShowEngineHPBar();
    engine.SetHpBar(1 - health, 1 - health);
    if (!isHurt) engine.HideEngineHPBar();
}

void ScreenGame::RefreshTeamInfoSections(const Game& game) {
    if (!BattleOverlay::instance) return;
    SideOf(true).ShowPlayer(game.myPlayerData);
    SideOf(false).ShowPlayer(game.theirPlayerData);
}

void ScreenGame::SetProfileIcons(const Game& game) {
    if (!BattleOverlay::instance) return;
    SideOf(true).ShowProfileIcon(game.myPlayerData);
    SideOf(false).ShowProfileIcon(game.theirPlayerData);
}

void ScreenGame::SetHPBars(float value) {
    if (!BattleOverlay::instance) return;
    for (const bool ours : {true, false}) SideOf(ours).SetHPBars(value);
}

void ScreenGame::SetBarParticles(bool left, float amount) {
    if (BattleOverlay::instance) BattleOverlay::instance->Side(left).SetBarParticles(amount);
}

void ScreenGame::SetParticleSystemColors(ParticleSystem& system, const ColorRange& start,
                                         const ColorRange& overLife) {
    system.startColor = start;
    system.colorOverLife = overLife;
}

void ScreenGame::ShakeRuvududoHPBar(const UnitAvatar& hero, float impact) {
    if (BattleOverlay::instance) SideOf(hero.ourUnit).ShakeHeroBar(impact);
}

void ScreenGame::ShakeEngineHPBar(const UnitAvatar& engine, float impact) {
    if (BattleOverlay::instance) SideOf(engine.ourUnit).ShakeEngineBar(impact);
}
