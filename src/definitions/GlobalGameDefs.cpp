/*
 * Prepares and checks the general settings of the game. OnEnabled turns the raw lists and texts of
 * the file into forms that are quick to use: a map of player levels and a ready date. What would
 * make these unusable throws there and stops the loading, while ErrorCheck merely collects
 * problems and relies on the map that OnEnabled has filled, and on the other definition files
 * being loaded.
 */
#include "definitions/GlobalGameDefs.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/AbilityDef.hpp"
#include "definitions/CardDef.hpp"
#include "definitions/ChestDef.hpp"
#include "definitions/ComputerOpponentRecords.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/DefinitionProblems.hpp"
#include "definitions/PlayerProfileIconDef.hpp"
#include "definitions/SettingsDef.hpp"
#include "engine/core/Record.hpp"
#include <stdexcept>

KV_ENUM(ePlayerLevelUpgradeType, None, HeroPowerBonus, HeroHPBonus, HeroSpeedBonus, EngineHPBonus,
        TroopHPBonus, TroopPowerBonus, Count)
KV_ENUM(eRegenerationType, REGEN_Percent, REGEN_Absolute)
KV_RECORD(PlayerLevelDef, void, level, enabled, xpRequired, upgradeType, upgradeValue, maxCrowns)
KV_RECORD(DailyCrownsDef, void, requiredArea1Wins, requiredCrowns, refreshHours, chestDefId)
KV_RECORD(DebugFlags, void, showMakeAiGoNow, showSearchingCount)
KV_RECORD(TutorialFlags, void, forceVeteranBattleClick, forceSeasonsClick, showSkipTutorialPopup)
KV_RECORD(TutorialBattleTips, void, battleNumber, cardSummonTimeLimit, cardSummonToken, cardDefId,
          cardNumUses, abilityUseTimeLimit, abilityUseToken, abilityDefId, abilityNumUses)
KV_RECORD(GlobalGameDefs, void, levelDefs, AiEaseCapabilities, profileDefs, startingTrophies, startingCoins,
          startingStarShards, startingRuvududoCardDefId, startingEngineCardDefId, startingEquippedCardDefIds,
          startingEquippedCardDefIdsOnReset, settings, minNameLength, maxNameLength, nameChangeDays,
          regenerationType, regenerationDelay, regenerationAmountPerSecond, regenerationLevelModifier,
          crownsPerUpdate, crownUpdateIntervalMinutes, idleCrownsPerUpdate, idleCrownsIntervalMinutes,
          crownForEngineKO, cardQueueLookAhead, maxTeams, suppressRateUs, threatColorLevels,
          threatValueLevels, enableAI, AITickRate, unitMaxUtility, minTrophyPerWin, maxTrophyPerWin,
          minTrophyPerLoss, maxTrophyPerLoss, trophyCapStart, trophyCapEnd, trophyCapCurveFactor,
          trophyCapMinAwarded, trainingWinsTrophyAmounts, dailyCrownsDef, debugFlags, leaderboardSelectCount,
          includeAIinLeaderboard, showChestSlotsFullPopup, showNotEnoughCrownEnergyPopup, tutorialFlags,
          tutorialBattleTips, initialChestDefIds, ftueChestDefIdSequence, ftueHeroTapTimer, ftueMoveTipTimer,
          aiWinsBeforeRealPlayers, hardToSoftCurrencyRatio, privacyPolicyStartDate, privacyPolicyStartHour,
          privacyPolicyStartMinutes, maxFriends, maxFriendInvites, friendUnlocksAtTier)

void GlobalGameDefs::OnEnabled() {
    RebuildDefs();
    // The map is not cleared first, so this is meant to run once for a file; a second run would
    // find the enabled levels there and throw.
    for (const auto& def : levelDefs) {
        // The test of enabled comes first, so a disabled level stays out of the map and may share
        // its number with an enabled one. try_emplace keeps the first entry and reports the
        // second.
        if (def->enabled && !levels.try_emplace(def->level, def).second)
            throw std::runtime_error(Formatted("Player level {0} is there twice", def->level));
    }
    if (!privacyPolicyStartDate.empty()) {
        // The day "2026-01-31" with hour 18 and minute 30 is read as "2026-01-31 18:30:00". An
        // unreadable day throws; an empty one leaves the member as it was.
        privacyPolicyStartDateTime =
            ReadDate(privacyPolicyStartDate, privacyPolicyStartHour, privacyPolicyStartMinutes);
    }
    for (const auto& icon : profileDefs) icon->SetReleaseTimes();
}

Ptr<PlayerLevelDef> GlobalGameDefs::GetPlayerLevelDef(uint32_t level) const {
    // The argument counts from 0 but the map from 1: 0 finds player level 1, and 4 finds level 5.
    return ValueOrDefault(levels, int(level) + 1);
}

Ptr<SettingsDef> GlobalGameDefs::GetSettingsDef(int defId) const {
    return KivDefinition::LookupDefinition<SettingsDef>(defId);
}

std::vector<std::string> GlobalGameDefs::ErrorCheck() const {
    DefinitionProblems problems;
    // Since the keys differ, they are exactly 1 to n when none of these n is missing. With levels
    // 1, 2 and 4 the size is 3, so 1 to 3 are tried and 3 is reported. GetPlayerLevelDef needs
    // this unbroken row.
    for (int level = 1; level <= int(levels.size()); ++level)
        problems.Unless(levels.contains(level), "player level {0} is missing", level);
    // A level may give no bonus, but one that names a bonus has to give it a value other than 0.
    // Negative values pass.
    for (const auto& [level, def] : levels)
        problems.Unless(def->upgradeType == ePlayerLevelUpgradeType::None || def->upgradeValue != 0,
                        "the bonus of player level {0} is nothing", level);
    problems.Unless(dailyCrownsDef.requiredCrowns >= 1, "dailyCrownsDef: requiredCrowns is below 1");
    problems.Unless(dailyCrownsDef.refreshHours >= 1, "dailyCrownsDef: refreshHours is below 1");
    problems.UnlessEnabled<ChestDef>(dailyCrownsDef.chestDefId, "dailyCrownsDef.chestDefId");
    // Chests that are handed out have to be enabled, not just present. An empty list is fine.
    for (const int chest : initialChestDefIds) problems.UnlessEnabled<ChestDef>(chest, "initialChestDefIds");
    for (const int chest : ftueChestDefIdSequence)
        problems.UnlessEnabled<ChestDef>(chest, "ftueChestDefIdSequence");
    // UnlessCard looks for an enabled card first and then at its type, so a disabled card of the
    // wrong type gives two problems.
    problems.UnlessCard(startingRuvududoCardDefId, "startingRuvududoCardDefId", {eCardType::Hero});
    problems.UnlessCard(startingEngineCardDefId, "startingEngineCardDefId", {eCardType::Engine});
    // Both decks follow the same rules. An id of -1 is an empty slot, and heroes and engines are
    // refused, since they have their own fields above.
    for (const auto* deck : {&startingEquippedCardDefIds, &startingEquippedCardDefIdsOnReset})
        for (const int cardId : *deck)
            if (cardId != -1)
                problems.UnlessCard(cardId, "a starting deck", {eCardType::Troop, eCardType::Spell});
    for (const TutorialBattleTips& tips : tutorialBattleTips) {
        // UnlessThere accepts disabled records, so a tip may name a card or ability that is
        // switched off.
        problems.UnlessThere<CardDef>(tips.cardDefId, "tutorialBattleTips");
        problems.UnlessThere<AbilityDef>(tips.abilityDefId, "tutorialBattleTips");
    }
    return problems.found;
}
