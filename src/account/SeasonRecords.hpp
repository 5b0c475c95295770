#pragma once
#include "engine/core/Ptr.hpp"
#include <vector>

enum class eSeasonChallengeSchemaType { None, Daily, Weekly, COUNT };

struct SeasonChallengeInst {
    int schemaId = 0;   // the season's place for a challenge; tells challenges apart
    int challengeDefId = 0;
    eSeasonChallengeSchemaType type = eSeasonChallengeSchemaType::None;
    int typeId = 0;
    int progress = 0;
    int goal = 0;
    bool collected = false;
};

struct PlayerSeasonInst {
    bool valid = false;   // without it the rest says nothing
    int seasonId = 0;
    int level = 0;
    int sp = 0;   // season points inside the level
    int totalSp = 0;
    int overdriveBasicLevel = 0;
    int overdriveBasicSP = 0;
    int overdrivePremLevel = 0;
    int overdrivePremSP = 0;
    int seasonPassId = 0;   // -1: none
    int collectedBasicRewardLevel = 0;
    int collectedPremRewardLevel = 0;
    int collectedOverdriveBasicRewardLevel = 0;
    int collectedOverdrivePremRewardLevel = 0;
    int spBonusPercent = 0;
    bool newSeason = false;
    bool levelledUp = false;
    std::vector<Ptr<SeasonChallengeInst>> challenges;
};

struct PlayerQuestInst {
    int questScheduleId = 0;
    int tier = 0;
    int level = 0;
    int progress = 0;
    bool collected = false;

    int koNumber = 0;   // counted by the battle's quest drops; not sent
};

struct DailyBonusInitiativeData {
    int DBIId = 0;
    int collectedStep = 0;
    int rewardStep = 0;
};
