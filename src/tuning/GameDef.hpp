#pragma once
#include "definitions/KivScriptableDataFile.hpp"
#include "tuning/BattleTuning.hpp"
#include "tuning/EffectTuning.hpp"
#include "tuning/InGameTipConfig.hpp"
#include "tuning/MenuTuning.hpp"
#include "tuning/RewardTuning.hpp"
#include <optional>

class Atlas;
class AudioClip;
class Sprite;
enum class eColorName;

struct DefinedColorLookupEntry {
    Color color = Color::CLEAR;
    eColorName colorName{};
};

// How the game looks and feels: colours, effects, shakes and times that screens and battles read. It holds no rules:
// those come with the definitions. GameDefinition() hands out the one that there is.
//
// Times are seconds, lengths in the interface are its units.
class GameDef : public KivScriptableDataFile<GameDef> {
public:
    // The battle.
    Ptr<AudioClip> loadingMusic;
    float resultPopupDelay = 1;
    float gameOverAnimationMinDelay = 0, gameOverAnimationMaxDelay = 0;
    TeamColorDef ourColors, theirColors;
    float damageFlashBaseTime = 0.3f, damageFlashMult = 0.3f;   // longer by that share at the greatest damage
    float damageFlashMinDmg = 100, damageFlashMaxDmg = 500;
    float tapEffectScale = 50;
    eSoundFXType tapSoundEffect{}, closeWindowSoundEffect{};
    std::vector<UnitPrefab> unitPrefab;
    std::vector<GlobalAttributeProperties> attributeProperties;
    float invulnerableFlashRate = 1, statusEffectFlashRate = 1;
    float respawnEffectTime = 2;      // before a hero comes back
    float dustMagnitudeSqr = 0.02f;   // squared speed from which a hero raises dust
    std::vector<eRiridArivationType> loopingAnimations;
    LastKOData lastKOData;
    EngineDeathData engineDeathData;
    float battleCameraSpeed = 4;
    Vec3 initialCameraOffset{0, 4, 0};   // where the camera's way into the battle begins
    Curve initialCameraMoveCurve;
    float initialCameraMoveTime = 0.5f;
    float overlayFadeInTime = 2;
    Color inGameColorHighlight = Color::CLEAR;   // of the opponent whom the own hero fights; its alpha pulses
    float inGameHighlightMin = 0.5f, inGameHighlightMax = 0.5f, inGameHighlightSpeed = 0.5f;
    InGameTipConfig inGameTips;
    // Of the tutorial's hand.
    Vec3 ftueHeroPointerOffset{0}, ftueTroopPointerOffset{0}, ftueEnginePointerOffset{0};

    // Bars and numbers of the battle.
    BarColors ourEngineColors, ourRuvududoColors, theirEngineColors, theirRuvududoColors;
    BarColors manaBarColors;
    BarColors ourTroopHpBarColors, theirTroopHpBarColors;
    float heroHpBarSize = 1.25f;
    float hpBarDepleteSmoothing = 0.5f;
    UIHighlightArgs onDamageHpBarHighlight;
    ShakeParams onDamageHpBarShake, onTroopHpBarShake;
    float maxTroopHpBarBulge = 2, troopHpBarBulgeTime = 0.4f;
    // Damage from which a bar shakes, and that of the full shake.
    float minTroopDmgHpShake = 100, maxTroopDmgHpShake = 1000;
    float minRuvududoAndEngineDmgHpShake = 100, maxRuvududoAndEngineDmgHpShake = 1000;
    float hpLowGlowPercent = 0.2f;   // a share, 0 to 1
    Color hpLowColor{1, 0, 0, 1};
    float hpLowPulseSpeed = 1;
    float shieldLowGlowPercent = 0.2f;
    Color shieldLowColor = Color::CLEAR;
    Color engineDeadColorTint{0.509434f, 0, 0, 1};
    float engineDeadTransTime = 2, engineDeadPulseSpeed = 1, engineDeadSparkTime = 7;
    ParticleEffectArgs manaJarExplosion, uiSparks;
    UIHighlightArgs manaGainHighlight;
    Color normalTimerVal, normalTimerStar, overTimeVal, overTimeStar;
    DamageNumberConfig defaultDamageNumbers, UIDamageNumbers, healNumbers, manaNumbers;
    int warningPing = 450;            // ms
    float warningPacketLoss = 0.1f;   // a share, 0 to 1
    int maxPing = 700;                // ms, at the end of the gradient
    Gradient pingPacketLossGrad;
    InGameScoreRecapSettings inGameScoreRecapSettings;
    KOStarArgs koStarArgs;
    TextEffectConfig rankUpEffect, seasonLevelUpEffect, increasedValEffect, increasedManaEffect,
        overtimeEffect, stellarVictoryEffect;

    // Menus, rewards and the store.
    Ptr<Atlas> uiAtlas, troopAtlas, storeAtlas, chestAtlas, profileAtlas, emoteAtlas, skinAtlas;
    UIHighlightArgs buttonClickHighlight;
    UIHighlightArgs fullFlashHighlight, fullFlashLongHighlight;
    UIHighlightArgs rankUpHighlight, onDeathFlash, onUltReadyFlash;
    ShakeParams extraLargeCamShake, largeCamShake, mediumCamShake, smallCamShake;
    ShakeParams chestOpenShake, heroCardOpenShake, heroCardRevealShake, ruvududoKOShake;
    ShakeParams lockedShake, onUnlockShake, onHeartShatterShake;
    Color rankBarMin{1, 0.921569f, 0.015686f, 1}, rankBarMax{1, 0, 0, 1};
    Color Common, Rare, Epic, Legendary, Heroic;
    Gradient CommonGrad, RareGrad, EpicGrad, LegendaryGrad, HeroicGrad;
    std::vector<RarityProgressBar> rarityProgressBars;
    Color selectedTopColor, selectedBotColor, unSelectedTopColor, unSelectedBotColor;
    TabGradient storeSelectedTab, StoreNonSelectedTab;
    std::vector<StoreItemColorLookupEntry> currencyItemColors, storeItemColors;
    StoreItemColorLookupEntry lockedColor, unlockedColor;
    std::vector<LeaderboarColors> leaderBoardColors;
    Gradient xpStarGradient, spGradient, softCurrencyGradient, hardCurrencyGradient, crownGradient;
    ShakeParams heroCardEndShake, legendaryCardEndShake;
    ParticleEffectArgs chestOpenBurst, chestSparkles;   // as the lid flies open, and with each common reward
    ChestPipArgs chestPipArgs, chestPipLegArgs, chestPipHeroArgs, levelUpPipArgs, cardPipArgs,
        currencyPipArgs, crownPipArgs, spPipArgs;
    SpawnCountRatios softCurrencySpawnAmount, hardCurrencySpawnAmount, spSpawnAmount;
    float xpScale1 = 1, xpScale2 = 1.5f, xpScale3 = 2;
    Color teamEditColorHighlight = Color::CLEAR;   // it and the next three change nothing
    float teamEditHighlightMin = 0.5f, teamEditHighlightMax = 0.5f, teamEditHighlightSpeed = 0.5f;
    ParticleEffectArgs legChestBurn, whiteExplosion;
    ParticleEffectArgs legChestExplosion, epicChestExplosion, menuLegChestExplosion;
    ParticleEffectArgs legChestSparkles, epicChestSparkles, heroChestSparkles;
    ParticleEffectArgs wildCardBacking, wildCardHitExplosion;
    ParticleEffectArgs commonCardBacking, rareCardBacking, epicCardBacking, legCardBacking, heroCardBacking;
    ParticleEffectArgs rareCardHitExplosion, epicCardHitExplosion, legCardHitExplosion, heroCardHitExplosion;
    ParticleEffectArgs rareChestPoof, epicChestPoof, legChestPoof, heroChestPoof;
    ParticleEffectArgs epicCardCharge, legendaryCardCharge, heroCardCharge;
    ParticleEffectArgs chestRaritySparkles, rarityTrail;
    ParticleEffectArgs tutorialMatchCompleteSparkles, starSparkles, heartShatter, legCardToUsePoof,
        ultReadyCallout;
    ParticleEffectArgs seasonNormalLevelUpFX, seasonBoostLevelUpFX, seasonBoostPurchase;
    std::vector<ValueToken> speedValueTokens;
    bool trackMenuTabTaps = true;
    bool useInnerScreenScrolling = false;
    float infoBoxScrollTime = 3;
    float rewardTrackIconSize = 0.6f;   // changes nothing
    std::vector<RewardIconSizing> rewardIconSizings;
    float fadeToWhiteTime = 0.75f, fadeFromWhiteTime = 0.75f;
    Ptr<Template> CinematicUI;   // camera and label over a hero's film
    float chestProgSyncTime = 0.5f;
    float chestProgEffectPercent = 80;   // of its goal, from which a chest shows that it is nearly full
    bool useEffectIfCanObtain = false;   // or as soon as the player's crowns would fill it
    float chestUnlockAllDelay = 0.2f;    // between two chests
    float chestScaleAwayTime = 0.15f, chestShiftUpTime = 1, chestShiftUpDelayTime = 0.5f;
    float rewardCountUpTime = 0.4f;
    std::vector<DefinedColorLookupEntry> definedColors;
    std::vector<DefinedCurveLookupEntry> definedCurves;   // for GetNamedCurve alone

    // By rarity. Where a rarity has no effect of a kind the answer is none.
    Color GetRarityColor(eRarityType rarity) const;
    const Gradient& GetRarityColorGrad(eRarityType rarity) const;
    const ParticleEffectArgs* GetRarityChestPoof(eRarityType rarity) const;
    const ParticleEffectArgs* GetCardBacking(eRarityType rarity) const;
    const ParticleEffectArgs* GetCardCharge(eRarityType rarity) const;
    const ParticleEffectArgs* GetRarityCardHit(eRarityType rarity) const;
    std::optional<ParticleEffectArgs> GetRarityChestSparkles(eRarityType rarity) const;
    const RarityProgressBar* GetProgressBarForRarity(eRarityType rarity) const;

    void SetSelectionGradColor(const Ref<Sprite>& sprite, bool selected) const;
    const LeaderboarColors* GetLBColors(int index) const;   // the nearest row that there is
    float GetRewardIconScaling(eRewardType reward) const;
    // The first entry when none fits.
    const StoreItemColorLookupEntry& GetStoreCurrencyItemColors(eCurrencyType currencyType) const;
    const StoreItemColorLookupEntry& GetStoreItemColors(eRarityType rarity) const;
    Color GetNamedColor(eColorName color) const;   // white without an entry
    // These three need an entry.
    const Curve& GetNamedCurve(eCurveName curve) const;
    const Ptr<Template>& GetUnitPrefab(UnitType unit) const;
    const GlobalAttributeProperties& GetAttributeProperties(Attrib attrib) const;
    bool AnimationLoops(eRiridArivationType anim) const;

    void OnEnabled() override;
};

GameDef& GameDefinition();   // loaded at the first question
