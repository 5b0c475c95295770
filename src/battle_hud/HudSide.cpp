/*
 * Drives one player's corner of the HUD, with the same code for both sides and isOurs choosing
 * sprites, colours and the mute button. SetUp clears what the last battle left behind and builds
 * the hearts and chevrons, which the later calls for lives and rank walk through by index.
 * ShowHeroHealth moves the hero's bars and carries its smoothing speed and low-health state from
 * one call to the next. Hits shake the inner panels, and healing drives two particle systems at
 * the end of the fill.
 */
#include "battle_hud/HudSide.hpp"
#include "battle/RuvududoPlayerData.hpp"
#include "battle_hud/CmpLifeContainer.hpp"
#include "battle_hud/CmpRankChevron.hpp"
#include "battle_hud/ScreenGame.hpp"
#include "content/KivLoc.hpp"
#include "core/KivMath.hpp"
#include "core/SceneObjectExtensions.hpp"
#include "core/TransformExtensions.hpp"
#include "definitions/BattleDefsFile.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "engine/core/Clock.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/ParticleSystem.hpp"
#include "engine/ui/Grid.hpp"
#include "engine/ui/Label.hpp"
#include "engine/ui/Sprite.hpp"
#include "engine/ui/TextureWidget.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tuning/GameDef.hpp"
#include "ui/Colors.hpp"
#include "ui/GAME.hpp"
#include "ui/KivButton.hpp"
#include "ui/ProfilePicture.hpp"
#include "ui/WidgetExtensions.hpp"

KV_RECORD(HudSide, Component, Portrait_KivButton, RuvududoMuteButton_KivButton, HeroPanel_Transform,
          EnginePanel_Transform, RuvududoMuteIcon_Transform, HPBarHealingEffect_Transform, Portrait_Sprite,
          RuvududoSprite_Sprite, RuvududoTexture_TextureWidget, RuvududoHealthBg_Sprite,
          RuvududoHealthBehindFill_Sprite, RuvududoHealthFill_Sprite, EngineHealthBg_Sprite,
          EngineHealthBehindFill_Sprite, EngineHealthFill_Sprite, RuvududoLabel_Label, RankLvVal_Label,
          HealingEffectGlowing_ParticleSystem, HealingEffectWiggleDots_ParticleSystem, LifeContainer_Grid,
          RankGrid_Grid)

void HudSide::OnCreated() {
    // The healing effect rides on the end of the fill, beside which it lies in the template.
    RuvududoHealthFill_Sprite->onFilled =
        [effect = HPBarHealingEffect_Transform](Widget& fill, std::span<Vertex> vertices) {
            // Begins at the left edge, so a fill without vertices puts the effect there. For a box
            // from -100 to 100 that is half full, the rightmost vertex and the effect are at 0.
            float end = fill.LocalBox().x;
            for (const Vertex& vertex : vertices) end = std::max(end, vertex.position.x);
            SetLocalX(effect, end);
        };
}

void HudSide::SetUp(bool ours) {
    isOurs = ours;
    isLow = false;
    // A speed left from the last battle would otherwise carry into the first smoothing of this
    // one.
    hpBarDepleteV = 0;
    Reset(HeroPanel_Transform);
    Reset(EnginePanel_Transform);
    CmpLifeContainer::SpawnRow(lifeContainers, *LifeContainer_Grid, !isOurs);
    // The chevrons must exist before SetCurrentRank, which only walks through those in the list.
    InitRankContainers();
    SetCurrentRank(0);
    // With isLow already reset, ShowHeroHealth would see no change from low to healthy and would
    // leave an old glow on.
    WidgetEffects::ClearHighlight(RuvududoHealthFill_Sprite);
    WidgetEffects::ClearHighlight(EngineHealthFill_Sprite);
    SetBarColors();
    SetBarParticles(0);
    // Unmuting shows no scrolling text, so this stays silent at the start of a battle.
    ShowMuted(false);
    SetActiveTo(RuvududoMuteButton_KivButton, !isOurs);
}

void HudSide::SetBarColors() {
    const GameDef& tuning = GameDefinition();
    const BarColors& hero = isOurs ? tuning.ourRuvududoColors : tuning.theirRuvududoColors;
    const BarColors& engine = isOurs ? tuning.ourEngineColors : tuning.theirEngineColors;
    Portrait_Sprite->SetSprite(isOurs ? "Portrait_Own" : "Portrait_Opponent");
    RuvududoHealthBg_Sprite->SetColor(hero.bg);
    RuvududoHealthBehindFill_Sprite->SetColor(hero.behindFill);
    RuvududoHealthFill_Sprite->SetSprite(isOurs ? "FillBarOverdrive" : "FillBarEnemyHealth");
    RuvududoLabel_Label->SetEffectColor(hero.fontStrokeColor);
    EngineHealthBg_Sprite->SetColor(engine.bg);
    EngineHealthBehindFill_Sprite->SetColor(engine.behindFill);
    EngineHealthFill_Sprite->SetColor(engine.fill);
    ScreenGame::SetParticleSystemColors(*HealingEffectGlowing_ParticleSystem, hero.glowingStartColor,
                                        hero.glowingColorOverLife);
    ScreenGame::SetParticleSystemColors(*HealingEffectWiggleDots_ParticleSystem, hero.wiggleStartColor,
                                        hero.wiggleColorOverLife);
}

void HudSide::ShowPlayer(const RuvududoPlayerData& player) {
    RuvududoLabel_Label->SetText(player.name);
    RankLvVal_Label->SetNumber(player.playerLevel);
}

void HudSide::ShowProfileIcon(const RuvududoPlayerData& player) {
    ProfilePicture::Show(player.profileIconId, RuvududoSprite_Sprite, RuvududoTexture_TextureWidget,
                         player.facebookId);
}

void HudSide::ShowMuted(bool muted) {
    SetActiveTo(RuvududoMuteIcon_Transform, muted);
    RuvududoSprite_Sprite->SetColor(muted ? Colors::DISABLED_COLOR : Colors::NORMAL_COLOR);
    // The profile picture may use the sprite or the texture, so both take the same tint.
    RuvududoTexture_TextureWidget->SetColor(RuvududoSprite_Sprite->GetColor());
    if (muted)   // from its button: from the portrait it would leave the screen
        ScreenOverlay::instance->ShowScrollingText(KivLoc::GetText("ui_player_muted"),
                                                   RuvududoMuteButton_KivButton->transform->Position());
}

void HudSide::ShowHeroHealth(float health, float target, bool inHpFillEffect) {
    const GameDef& tuning = GameDefinition();
    const Ref<Sprite>&fill = RuvududoHealthFill_Sprite, &behind = RuvududoHealthBehindFill_Sprite;
    // During the fill effect the bars keep the amounts given through SetHPBars; only the
    // low-health glow below is still updated.
    if (!inHpFillEffect) {
        // The front bar jumps to the new health at once while the paler one follows smoothly.
        // Above 0 the paler bar heads for `target` with twice the smoothing value; at 0 it follows
        // the front bar instead.
        fill->SetFillAmount(health);
        if (health > 0)
            WidgetExtensions::SmoothFillTo(behind, target, hpBarDepleteV, 2 * tuning.hpBarDepleteSmoothing);
        else
            WidgetExtensions::SmoothFillMatch(fill, behind, hpBarDepleteV, tuning.hpBarDepleteSmoothing);
    }
    // Keeping the previous state grants one more pass after recovery, to switch the glow off. With
    // a threshold of 0.25, going from 0.2 to 0.3 makes isLow false and wasLow true, so the
    // highlight is set to 0; the next call returns early. Health exactly at the threshold counts
    // as low.
    const bool wasLow = std::exchange(isLow, health <= tuning.hpLowGlowPercent);
    if (!isLow && !wasLow) return;
    fill->SetEffect(UIEffectType::Highlight, isLow);
    fill->SetHighlight(isLow ? 0.5f * KivMath::PingPong(float(Clock::realtime) * tuning.hpLowPulseSpeed, 0.5f)
                             : 0);
}

// Front and rear bars get the same value, so no paler strip shows between them. For the hero this
// lasts only while ShowHeroHealth is told of the fill effect, as it otherwise sets the front bar
// again.
void HudSide::SetHPBars(float value) {
    for (const auto& bar : {RuvududoHealthFill_Sprite, RuvududoHealthBehindFill_Sprite,
                            EngineHealthFill_Sprite, EngineHealthBehindFill_Sprite})
        bar->SetFillAmount(value);
}

void HudSide::FlashBars() {
    for (const auto& bar : {EngineHealthFill_Sprite, RuvududoHealthFill_Sprite})
        GAME::FlashAndPop(bar, 0.1f, 0.1f, &GameDefinition().buttonClickHighlight);
}

void HudSide::SetBarParticles(float amount) {
    const BarColors& most = GameDefinition().ourRuvududoColors;
    // Rounds down to whole particles a second: a maximum of 25 at an amount of 0.5 gives 12, and
    // an amount of 0 gives none.
    HealingEffectGlowing_ParticleSystem->ratePerSecond =
        std::floor(Lerp(0.0f, float(most.glowingMaxEmission), amount));
    HealingEffectWiggleDots_ParticleSystem->ratePerSecond =
        std::floor(Lerp(0.0f, float(most.wiggleMaxEmission), amount));
}

// What shakes lies inside the part that slides, so that neither disturbs the other.
static void ShakePanel(const Ref<Transform>& panel, const Ref<Sprite>& fill, float impact) {
    const GameDef& tuning = GameDefinition();
    // Every hit lights the bar, even one with no impact; the shake needs an impact above 0 and is
    // capped at 1, so 1.7 shakes like 1.
    WidgetEffects::Highlight(fill, tuning.onDamageHpBarHighlight);
    if (impact > 0) GAME::Shake(panel, tuning.onDamageHpBarShake, Clamp01(impact));
}

void HudSide::ShakeHeroBar(float impact) {
    ShakePanel(HeroPanel_Transform, RuvududoHealthFill_Sprite, impact);
}
void HudSide::ShakeEngineBar(float impact) {
    ShakePanel(EnginePanel_Transform, EngineHealthFill_Sprite, impact);
}

void HudSide::SetLives(int lives) {
    // With three hearts and two lives, hearts 0 and 1 stay active and heart 2 is lost. A count
    // beyond the row lights all of them, and 0 or less lights none.
    for (size_t i = 0; i < lifeContainers.size(); ++i) lifeContainers[i]->SetActive(int(i) < lives, true);
}

void HudSide::TurnOnOvertimeEffect(bool on) {
    for (const auto& heart : lifeContainers) heart->SetPulsing(on);
}

void HudSide::InitRankContainers() {
    KivCmp::CleanupKivCmpList(rankChevrons);
    // The <= makes one chevron more than there are tiers: four tiers give five chevrons.
    for (size_t i = 0; i <= DefManager::battleDefsFile->experienceTiers.size(); ++i) {
        rankChevrons.push_back(CmpRankChevron::Spawn(RankGrid_Grid->transform));
        rankChevrons.back()->transform->SetSiblingIndex(int(i));
    }
    // Laid out once, after all the chevrons have their place in the order.
    RankGrid_Grid->Reposition();
}

// Lights the chevrons below `rank`. With five of them and rank 2, chevrons 0 and 1 light up at
// colour positions 0 and 0.25, and the last would have 1. A single chevron takes 0, which avoids a
// division by zero. The effect is asked for on the whole row, but chevrons whose colour stays the
// same ignore it.
void HudSide::SetCurrentRank(int rank) {
    const int count = int(rankChevrons.size());
    for (int i = 0; i < count; ++i)
        rankChevrons[size_t(i)]->SetActive(i<rank, count> 1 ? float(i) / float(count - 1) : 0, true);
}
