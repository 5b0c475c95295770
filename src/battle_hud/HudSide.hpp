#pragma once
#include "engine/scene/Component.hpp"

class CmpLifeContainer;
class CmpRankChevron;
class Grid;
class KivButton;
class Label;
class ParticleSystem;
class Sprite;
class TextureWidget;
struct RuvududoPlayerData;

// One player's corner of the HUD: portrait, name, the hero's health, lives and rank. The right one mirrors the left.
class HudSide : public Component {
public:
    void OnCreated() override;
    void SetUp(bool isOurs);   // for a new battle
    bool IsOurs() const { return isOurs; }

    void ShowPlayer(const RuvududoPlayerData& player);
    void ShowProfileIcon(const RuvududoPlayerData& player);
    void ShowMuted(bool muted);

    // All shares of full health. `target` is where the paler bar behind is heading.
    void ShowHeroHealth(float health, float target, bool inHpFillEffect);
    void SetHPBars(float value);
    void FlashBars();
    void SetBarParticles(float amount);   // of healing, 0 to 1
    void ShakeHeroBar(float impact);
    void ShakeEngineBar(float impact);

    void SetLives(int lives);
    void TurnOnOvertimeEffect(bool on);
    void SetCurrentRank(int rank);

    Ref<KivButton> Portrait_KivButton, RuvududoMuteButton_KivButton;

private:
    void SetBarColors();
    void InitRankContainers();

    Ref<Transform> HeroPanel_Transform, EnginePanel_Transform, RuvududoMuteIcon_Transform,
        HPBarHealingEffect_Transform;
    Ref<Sprite> Portrait_Sprite, RuvududoSprite_Sprite;
    Ref<TextureWidget> RuvududoTexture_TextureWidget;
    Ref<Sprite> RuvududoHealthBg_Sprite, RuvududoHealthBehindFill_Sprite, RuvududoHealthFill_Sprite;
    Ref<Sprite> EngineHealthBg_Sprite, EngineHealthBehindFill_Sprite, EngineHealthFill_Sprite;
    Ref<Label> RuvududoLabel_Label, RankLvVal_Label;
    Ref<ParticleSystem> HealingEffectGlowing_ParticleSystem, HealingEffectWiggleDots_ParticleSystem;
    Ref<Grid> LifeContainer_Grid, RankGrid_Grid;

    std::vector<Ref<CmpLifeContainer>> lifeContainers;
    std::vector<Ref<CmpRankChevron>> rankChevrons;
    float hpBarDepleteV = 0;
    bool isOurs = false, isLow = false;
};
