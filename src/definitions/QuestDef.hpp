#pragma once
#include "content/KivDefinition.hpp"
#include "definitions/SharedEnums.hpp"
#include "engine/core/DateTime.hpp"
#include "engine/core/Math.hpp"

struct RewardInst;

// One stage of a quest.
struct QuestRewardDef {
    int goal = 0;
    int goalGrowth = 0;                           // for each tier of the quest above 1
    eRewardType rewardType = eRewardType::None;   // None: there is no such stage
    int typeDefId = 0;
    int value = 0;    // how much it pays
    int growth = 0;   // for each arena tier above 1; with progressiveGrowth for each further knock-out

    int GoalAt(int tier) const { return goal + goalGrowth * (tier - 1); }
    Ptr<RewardInst> RewardAt(int arenaTier) const;
};

class QuestTemplateDef : public KivDefinition {
public:
    std::string nameToken;
    std::string descToken;
    int styleDefId = 0;
    bool progressiveGrowth = false;   // one stage, which grows with each drop in battle
    std::vector<Ptr<QuestRewardDef>> rewards;

    void Init();   // its file calls it once
    // The stages that there are.
    const std::vector<Ptr<QuestRewardDef>>& Rewards() const { return validRewards; }

    std::string ToString() const override;
    std::vector<std::string> ErrorCheck() const override;

private:
    std::vector<Ptr<QuestRewardDef>> validRewards;
};

// Colours of a quest's card.
class QuestColorStyleDef : public KivDefinition {
public:
    Color backingLightColor;
    Color backingDarkColor;
    Color progressBarBg;
    Color progressBarFill;
};

// When a quest runs.
class QuestScheduleDef : public KivDefinition {
public:
    std::string startDate;   // 2026-01-31 in UTC
    int startTime = 0;       // hour
    int durationMinutes = 0;
    int questTemplateId = 0;

    DateTime startDateTime, endDateTime;   // of enabled ones

    bool IsRunning(DateTime now) const { return enabled && startDateTime <= now && now <= endDateTime; }
    std::vector<std::string> ErrorCheck() const override;
};
