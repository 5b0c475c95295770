#pragma once
#include "definitions/KivJSONDefinitionFile.hpp"
#include "definitions/SharedEnums.hpp"

struct RewardInst;

enum class eDailyBonusIncentiveType { NonConsecutive, Consecutive, Monthly };

// What the popup shows up to some day of the bonus.
struct DailyContent {
    std::string titleToken = "loginbonus_0_title";
    std::string subTitleToken = "loginbonus_0_subtitle";
    std::string descStartToken = "loginbonus_0_desc_start";
    std::string descNumber = "7";   // between the two texts
    std::string descEndToken = "loginbonus_0_desc_end";
    std::string heroImage = "Hero_3";   // both are textures of the bundle "dailyrewards"
    std::string heroBGImage = "Hero_BG_3";
    int maxDayToShowThis = 0;   // from 1 on
};

// Rewards for players who come back each day.
class DailyBonusInitiativeDef : public KivDefinition {
public:
    eDailyBonusIncentiveType initiativeType = eDailyBonusIncentiveType::NonConsecutive;
    std::string beginDate;
    std::string endDate;
    ePlayerStatType presentStatType = ePlayerStatType::None;
    int statRequired = 0;
    int sortOrder = 0;
    std::vector<DailyContent> dayContent;

    std::vector<Ptr<RewardInst>> RewardInsts() const;   // in the order of their days

    std::vector<std::string> ErrorCheck() const override;
};

class DailyBonusRewardDef : public KivDefinition {
public:
    DailyBonusRewardDef();

    int dailyBonusIncentiveDefId = 0;
    Ptr<RewardInst> reward;
    int day = 0;

    std::vector<std::string> ErrorCheck() const override;
};

class DailyBonusInitiativeDataFile : public KivJSONDefinitionFile<DailyBonusInitiativeDataFile> {
public:
    std::vector<Ptr<DailyBonusInitiativeDef>> dailyBonusInitiativeDefs;
    std::vector<Ptr<DailyBonusRewardDef>> dailyBonusRewardDefs;
};
