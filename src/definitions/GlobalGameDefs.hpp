#pragma once
#include "core/IntMap.hpp"
#include "definitions/KivJSONDefinitionFile.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Math.hpp"

class PlayerProfileIconDef;
class SettingsDef;
struct AIEaseCapabilities;

enum class ePlayerLevelUpgradeType {
    None,
    HeroPowerBonus,
    HeroHPBonus,
    HeroSpeedBonus,
    EngineHPBonus,
    TroopHPBonus,
    TroopPowerBonus,
    Count
};
enum class eRegenerationType { REGEN_Percent, REGEN_Absolute };

struct PlayerLevelDef {
    int level = 0;
    bool enabled = false;
    int xpRequired = 0;   // counted from the start of the level below
    ePlayerLevelUpgradeType upgradeType = ePlayerLevelUpgradeType::None;
    float upgradeValue = 0;   // 0.02 is two percent
    int maxCrowns = 0;        // crown energy at most
};

struct DailyCrownsDef {
    int requiredArea1Wins = 4;
    int requiredCrowns = 0;
    int refreshHours = 0;
    int chestDefId = 0;
};

struct DebugFlags {
    bool showMakeAiGoNow = false;
    bool showSearchingCount = false;
};

struct TutorialFlags {
    bool forceVeteranBattleClick = false;
    bool forceSeasonsClick = false;
    bool showSkipTutorialPopup = false;
};

// Hints of a first match, for a player who does not use a card or an ability by the time limit (seconds).
struct TutorialBattleTips {
    int battleNumber = 0;
    float cardSummonTimeLimit = 0;
    std::string cardSummonToken;
    int cardDefId = 0;
    int cardNumUses = 0;
    float abilityUseTimeLimit = 0;
    std::string abilityUseToken;
    int abilityDefId = 0;
    int abilityNumUses = 0;
};

// Rules of the account that game and server share.
class GlobalGameDefs : public KivJSONDefinitionFile<GlobalGameDefs> {
public:
    std::vector<Ptr<PlayerLevelDef>> levelDefs;
    std::vector<Ptr<AIEaseCapabilities>> AiEaseCapabilities;
    std::vector<Ptr<PlayerProfileIconDef>> profileDefs;

    int startingTrophies = 500;
    int startingCoins = 0;
    int startingStarShards = 0;
    int startingRuvududoCardDefId = 0;   // hero
    int startingEngineCardDefId = 0;
    std::vector<int> startingEquippedCardDefIds;   // -1: an empty place
    std::vector<int> startingEquippedCardDefIdsOnReset;

    std::vector<Ptr<SettingsDef>> settings;
    int minNameLength = 0;   // characters
    int maxNameLength = 0;
    int nameChangeDays = 7;

    eRegenerationType regenerationType = eRegenerationType::REGEN_Percent;
    float regenerationDelay = 0;
    float regenerationAmountPerSecond = 0;
    float regenerationLevelModifier = 0;

    int crownsPerUpdate = 0;              // crown energy that comes back
    int crownUpdateIntervalMinutes = 0;   // in this time
    int idleCrownsPerUpdate = 0;
    int idleCrownsIntervalMinutes = 0;
    bool crownForEngineKO = false;

    float cardQueueLookAhead = 0;
    int maxTeams = 0;   // decks of a player
    bool suppressRateUs = false;
    std::vector<Color> threatColorLevels;
    std::vector<float> threatValueLevels;
    bool enableAI = false;
    float AITickRate = 0.25f;
    float unitMaxUtility = 5;

    int minTrophyPerWin = 0;
    int maxTrophyPerWin = 0;
    int minTrophyPerLoss = 0;
    int maxTrophyPerLoss = 0;
    int trophyCapStart = 0;
    int trophyCapEnd = 0;
    float trophyCapCurveFactor = 0;
    int trophyCapMinAwarded = 0;
    std::vector<int> trainingWinsTrophyAmounts;   // one for each battle of the training

    DailyCrownsDef dailyCrownsDef;
    DebugFlags debugFlags;
    int leaderboardSelectCount = 100;
    bool includeAIinLeaderboard = false;
    bool showChestSlotsFullPopup = false;
    bool showNotEnoughCrownEnergyPopup = false;

    TutorialFlags tutorialFlags;
    std::vector<TutorialBattleTips> tutorialBattleTips;
    std::vector<int> initialChestDefIds;
    std::vector<int> ftueChestDefIdSequence;
    float ftueHeroTapTimer = 5;   // seconds
    float ftueMoveTipTimer = 3;   // seconds
    int aiWinsBeforeRealPlayers = 5;

    float hardToSoftCurrencyRatio = 25;   // soft currency for one piece of the hard one
    std::string privacyPolicyStartDate;   // 2026-01-31 in UTC; empty: none
    int privacyPolicyStartHour = 0;
    int privacyPolicyStartMinutes = 0;
    int maxFriends = 50;
    int maxFriendInvites = 10;
    int friendUnlocksAtTier = 1;

    DateTime privacyPolicyStartDateTime;   // who agreed to an earlier one is asked again

    void OnEnabled() override;
    // The level that a player of `level` works towards; none after the last.
    Ptr<PlayerLevelDef> GetPlayerLevelDef(uint32_t level) const;
    Ptr<SettingsDef> GetSettingsDef(int defId) const;
    int TrainingBattles() const { return int(trainingWinsTrophyAmounts.size()); }
    std::vector<std::string> ErrorCheck() const override;

private:
    IntMap<Ptr<PlayerLevelDef>> levels;   // enabled ones
};
