/*
 * Registers the game's central tuning asset and answers lookups in it by rarity, currency,
 * attribute, unit or name. GameDefinition loads the one shared instance on first use, and the
 * getters read its lists and hand out copies, references or pointers into it. Lookups differ in
 * how they treat a missing entry: some return null or a neutral value, some fall back to the first
 * entry, and those built on Need throw. OnEnabled reports gaps in the attribute list early, before
 * a lookup meets them.
 */
#include "tuning/GameDef.hpp"
#include "content/audio/SoundTypes.hpp"
#include "core/KivLogger.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/StatusEffectDef.hpp"
#include "engine/audio/AudioClip.hpp"
#include "engine/core/Assets.hpp"
#include "engine/core/Record.hpp"
#include "engine/draw/Atlas.hpp"
#include "engine/scene/Template.hpp"
#include "engine/ui/Sprite.hpp"

// The names must match the members in the header, including the odd capitals of
// StoreNonSelectedTab and UIDamageNumbers.
KV_RECORD(DefinedColorLookupEntry, void, color, colorName)
KV_RECORD(GameDef, Asset, loadingMusic, resultPopupDelay, gameOverAnimationMinDelay,
          gameOverAnimationMaxDelay, ourColors, theirColors, damageFlashBaseTime, damageFlashMult,
          damageFlashMinDmg, damageFlashMaxDmg, tapEffectScale, tapSoundEffect, closeWindowSoundEffect,
          unitPrefab, attributeProperties, invulnerableFlashRate, statusEffectFlashRate, respawnEffectTime,
          dustMagnitudeSqr, loopingAnimations, lastKOData, engineDeathData, battleCameraSpeed,
          initialCameraOffset, initialCameraMoveCurve, initialCameraMoveTime, overlayFadeInTime,
          inGameColorHighlight, inGameHighlightMin, inGameHighlightMax, inGameHighlightSpeed, inGameTips,
          ftueHeroPointerOffset, ftueTroopPointerOffset, ftueEnginePointerOffset, ourEngineColors,
          ourRuvududoColors, theirEngineColors, theirRuvududoColors, manaBarColors, ourTroopHpBarColors,
          theirTroopHpBarColors, heroHpBarSize, hpBarDepleteSmoothing, onDamageHpBarHighlight,
          onDamageHpBarShake, onTroopHpBarShake, maxTroopHpBarBulge, troopHpBarBulgeTime, minTroopDmgHpShake,
          maxTroopDmgHpShake, minRuvududoAndEngineDmgHpShake, maxRuvududoAndEngineDmgHpShake,
          hpLowGlowPercent, hpLowColor, hpLowPulseSpeed, shieldLowGlowPercent, shieldLowColor,
          engineDeadColorTint, engineDeadTransTime, engineDeadPulseSpeed, engineDeadSparkTime,
          manaJarExplosion, uiSparks, manaGainHighlight, normalTimerVal, normalTimerStar, overTimeVal,
          overTimeStar, defaultDamageNumbers, UIDamageNumbers, healNumbers, manaNumbers, warningPing,
          warningPacketLoss, maxPing, pingPacketLossGrad, inGameScoreRecapSettings, koStarArgs, rankUpEffect,
          seasonLevelUpEffect, increasedValEffect, increasedManaEffect, overtimeEffect, stellarVictoryEffect,
          uiAtlas, troopAtlas, storeAtlas, chestAtlas, profileAtlas, emoteAtlas, skinAtlas,
          buttonClickHighlight, fullFlashHighlight, fullFlashLongHighlight, rankUpHighlight, onDeathFlash,
          onUltReadyFlash, extraLargeCamShake, largeCamShake, mediumCamShake, smallCamShake, chestOpenShake,
          heroCardOpenShake, heroCardRevealShake, ruvududoKOShake, lockedShake, onUnlockShake,
          onHeartShatterShake, rankBarMin, rankBarMax, Common, Rare, Epic, Legendary, Heroic, CommonGrad,
          RareGrad, EpicGrad, LegendaryGrad, HeroicGrad, rarityProgressBars, selectedTopColor,
          selectedBotColor, unSelectedTopColor, unSelectedBotColor, storeSelectedTab, StoreNonSelectedTab,
          currencyItemColors, storeItemColors, lockedColor, unlockedColor, leaderBoardColors, xpStarGradient,
          spGradient, softCurrencyGradient, hardCurrencyGradient, crownGradient, heroCardEndShake,
          legendaryCardEndShake, chestOpenBurst, chestSparkles, chestPipArgs, chestPipLegArgs,
          chestPipHeroArgs, levelUpPipArgs, cardPipArgs, currencyPipArgs, crownPipArgs, spPipArgs,
          softCurrencySpawnAmount, hardCurrencySpawnAmount, spSpawnAmount, xpScale1, xpScale2, xpScale3,
          teamEditColorHighlight, teamEditHighlightMin, teamEditHighlightMax, teamEditHighlightSpeed,
          legChestBurn, whiteExplosion, legChestExplosion, epicChestExplosion, menuLegChestExplosion,
          legChestSparkles, epicChestSparkles, heroChestSparkles, wildCardBacking, wildCardHitExplosion,
          commonCardBacking, rareCardBacking, epicCardBacking, legCardBacking, heroCardBacking,
          rareCardHitExplosion, epicCardHitExplosion, legCardHitExplosion, heroCardHitExplosion,
          rareChestPoof, epicChestPoof, legChestPoof, heroChestPoof, epicCardCharge, legendaryCardCharge,
          heroCardCharge, chestRaritySparkles, rarityTrail, tutorialMatchCompleteSparkles, starSparkles,
          heartShatter, legCardToUsePoof, ultReadyCallout, seasonNormalLevelUpFX, seasonBoostLevelUpFX,
          seasonBoostPurchase, speedValueTokens, trackMenuTabTaps, useInnerScreenScrolling, infoBoxScrollTime,
          rewardTrackIconSize, rewardIconSizings, fadeToWhiteTime, fadeFromWhiteTime, CinematicUI,
          chestProgSyncTime, chestProgEffectPercent, useEffectIfCanObtain, chestUnlockAllDelay,
          chestScaleAwayTime, chestShiftUpTime, chestShiftUpDelayTime, rewardCountUpTime, definedColors,
          definedCurves)

// The first entry whose member has that value.
template <class List, class Member, class Value>
static auto* Find(const List& list, Member member, Value value) {
    // The member pointer serves as the projection, so entries are compared by that one field. The
    // result points into the list itself and holds only as long as the list is not changed.
    const auto found = std::ranges::find(list, value, member);
    return found == list.end() ? nullptr : &*found;
}
template <class List, class Member, class Value>
static auto& Need(const List& list, Member member, Value value) {
    if (const auto* found = Find(list, member, value)) return *found;
    throw std::out_of_range("GameDef has no entry for " + std::string(NameOf(value)));
}

void GameDef::OnEnabled() {
    // A gap is only logged and loading goes on, but GetAttributeProperties will throw for that
    // attribute later.
    for (int i = 0; i < int(Attrib::COUNT); ++i)
        if (!Find(attributeProperties, &GlobalAttributeProperties::attribute, Attrib(i)))
            KivLogger::LogError("No attribute properties for attrib {0}", Attrib(i));
    inGameTips.OnEnabled();
}

Color GameDef::GetRarityColor(eRarityType rarity) const {
    switch (rarity) {
    case eRarityType::Common: return Common;
    case eRarityType::Rare: return Rare;
    case eRarityType::Epic: return Epic;
    case eRarityType::Legendary: return Legendary;
    case eRarityType::Heroic: return Heroic;
    // An unknown rarity gets a clear colour here, while GetRarityColorGrad below gives it the
    // common gradient.
    default: return Color::CLEAR;
    }
}

const Gradient& GameDef::GetRarityColorGrad(eRarityType rarity) const {
    switch (rarity) {
    case eRarityType::Rare: return RareGrad;
    case eRarityType::Epic: return EpicGrad;
    case eRarityType::Legendary: return LegendaryGrad;
    case eRarityType::Heroic: return HeroicGrad;
    default: return CommonGrad;
    }
}

using EffectsByRarity = std::array<const ParticleEffectArgs*, 5>;   // from common to heroic
// The rarity's number is the index, so the tables below must keep the order of the enum. A null
// entry means that the rarity has no such effect. The table itself is temporary, but its pointers
// lead to members of GameDef and outlast the call.
static const ParticleEffectArgs* Of(const EffectsByRarity& effects, eRarityType rarity) {
    return GetValueOrDefaultAt(effects, int(rarity));
}

// Common chests have no poof, so callers must be ready for null.
const ParticleEffectArgs* GameDef::GetRarityChestPoof(eRarityType rarity) const {
    return Of({nullptr, &rareChestPoof, &epicChestPoof, &legChestPoof, &heroChestPoof}, rarity);
}
const ParticleEffectArgs* GameDef::GetCardBacking(eRarityType rarity) const {
    return Of({&commonCardBacking, &rareCardBacking, &epicCardBacking, &legCardBacking, &heroCardBacking},
              rarity);
}
// Only epic and higher cards charge up; common and rare hold their places with null.
const ParticleEffectArgs* GameDef::GetCardCharge(eRarityType rarity) const {
    return Of({nullptr, nullptr, &epicCardCharge, &legendaryCardCharge, &heroCardCharge}, rarity);
}
const ParticleEffectArgs* GameDef::GetRarityCardHit(eRarityType rarity) const {
    return Of(
        {nullptr, &rareCardHitExplosion, &epicCardHitExplosion, &legCardHitExplosion, &heroCardHitExplosion},
        rarity);
}

// Builds the sparkles from one shared setting instead of one per rarity. The result is a copy, so
// changing it leaves the asset as it was.
std::optional<ParticleEffectArgs> GameDef::GetRarityChestSparkles(eRarityType rarity) const {
    if (rarity == eRarityType::Common) return {};
    ParticleEffectArgs sparkles = chestRaritySparkles;
    // Common has already returned, so its 0 is never read; it keeps the other rates at the index
    // of their rarity.
    constexpr std::array PER_SECOND{0.0f, 2.0f, 3.0f, 5.0f, 5.0f};
    constexpr float COLOR_SHARE = 0.15f;   // on a tile of the same colour more of it looks like holes
    // A rarity beyond the table gets the shared sparkles with their own rate and colour.
    if (!InBounds(PER_SECOND, int(rarity))) return sparkles;
    // Both switches are needed for the two values below to count.
    sparkles.useOverrideRateOverTime = sparkles.useOverrideColor = true;
    sparkles.overrideRateOverTime = PER_SECOND[size_t(rarity)];
    // Mostly white with a hint of the rarity: a pure red (1, 0, 0) would become (1, 0.85, 0.85).
    sparkles.overrideColor = Lerp(Color::WHITE, GetRarityColor(rarity), COLOR_SHARE);
    return sparkles;
}

// Null when the data has no bar for this rarity.
const RarityProgressBar* GameDef::GetProgressBarForRarity(eRarityType rarity) const {
    return Find(rarityProgressBars, &RarityProgressBar::rarity, rarity);
}

void GameDef::SetSelectionGradColor(const Ref<Sprite>& sprite, bool selected) const {
    selected ? sprite->SetGradient(selectedTopColor, selectedBotColor)
             : sprite->SetGradient(unSelectedTopColor, unSelectedBotColor);
}

const LeaderboarColors* GameDef::GetLBColors(int index) const {
    // An index past the end takes the last colours, so with four entries place 9 looks like index
    // 3. Clamping needs at least one entry, which is why an empty list is answered with null
    // first.
    return leaderBoardColors.empty() ? nullptr : &GetValueClampedAt(leaderBoardColors, index);
}

float GameDef::GetRewardIconScaling(eRewardType reward) const {
    const auto* sizing = Find(rewardIconSizings, &RewardIconSizing::type, reward);
    // A reward without an entry keeps its size.
    return sizing ? sizing->size : 1;
}

// Returns a reference, so a currency without an entry borrows the first one in the list. That list
// therefore needs at least one entry.
const StoreItemColorLookupEntry& GameDef::GetStoreCurrencyItemColors(eCurrencyType currencyType) const {
    const auto* entry = Find(currencyItemColors, &StoreItemColorLookupEntry::currencyType, currencyType);
    return entry ? *entry : GetValueClampedAt(currencyItemColors, 0);
}
// Works like the currency lookup and yields the same kind of entry, but searches another list by
// rarity.
const StoreItemColorLookupEntry& GameDef::GetStoreItemColors(eRarityType rarity) const {
    const auto* entry = Find(storeItemColors, &StoreItemColorLookupEntry::rarity, rarity);
    return entry ? *entry : GetValueClampedAt(storeItemColors, 0);
}

Color GameDef::GetNamedColor(eColorName color) const {
    // Runs backwards, unlike Find, which takes the first match. The index is tested before it is
    // lowered, so three entries are visited as 2, 1, 0 and the unsigned counter ends the loop
    // without wrapping into an access.
    for (size_t i = definedColors.size(); i-- > 0;)   // a later entry replaces an earlier one
        if (definedColors[i].colorName == color) return definedColors[i].color;
    return Color::WHITE;
}

// Throws when the curve is not defined, whereas an undefined colour above is simply white.
const Curve& GameDef::GetNamedCurve(eCurveName curve) const {
    return Need(definedCurves, &DefinedCurveLookupEntry::curveName, curve).curve;
}
// Throws for a unit type that has no entry. The pointer is handed out by reference and stays bound
// to the list in GameDef.
const Ptr<Template>& GameDef::GetUnitPrefab(UnitType unit) const {
    return Need(unitPrefab, &UnitPrefab::unitType, unit).unitPrefab;
}
const GlobalAttributeProperties& GameDef::GetAttributeProperties(Attrib attrib) const {
    return Need(attributeProperties, &GlobalAttributeProperties::attribute, attrib);
}

// Loops only what the data lists; an animation that is not named there plays once as far as this
// answer goes.
bool GameDef::AnimationLoops(eRiridArivationType anim) const { return Contains(loopingAnimations, anim); }

GameDef& GameDefinition() {
    // Loaded by the first call and kept for the rest of the run, so references taken from it stay
    // valid as long as its lists are not changed. Assets must be ready to load by that first call.
    // Callers share one object, and a change made through the reference is seen by the others.
    static const Ptr<GameDef> gameDef = Assets::Load<GameDef>("Data/GameDef");
    return *gameDef;
}
