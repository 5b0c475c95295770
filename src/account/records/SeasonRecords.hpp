#pragma once
#include "engine/core/DateTime.hpp"
#include "engine/core/Ptr.hpp"
#include <string>
#include <vector>

class DailyBonusInitiativeDef;
class QuestScheduleDef;
class QuestTemplateDef;
class SeasonChallengeDef;
class SeasonDef;
class SeasonPassDef;
struct QuestRewardDef;
struct SeasonLevelDef;

enum class eSeasonChallengeSchemaType { None, Daily, Weekly, COUNT };

struct SeasonChallengeInst {
    int schemaId = 0;   // the season's place for a challenge; tells challenges apart
    int challengeDefId = 0;
    eSeasonChallengeSchemaType type = eSeasonChallengeSchemaType::None;
    int typeId = 0;
    int progress = 0;
    int goal = 0;
    bool collected = false;

    Ptr<SeasonChallengeDef> Def() const;
    std::string Name() const;
    std::string Desc() const;
    Ptr<SeasonChallengeInst> Clone() const { return Ptr<SeasonChallengeInst>::Make(*this); }
    bool IsReady() const { return !collected && progress >= goal; }   // to be collected
    bool IsNew() const;                                               // on this device
    void ClearNew() const;
};

struct PlayerSeasonInst {
    static constexpr int NO_PASS = -1;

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
    std::vector<int> weeksToCollect;   // finished, and their prize waits; the first week is 1

    Ptr<SeasonDef> Def() const;
    Ptr<SeasonLevelDef> LevelDef() const;   // the next level; none after the last
    bool Maxed() const { return !LevelDef(); }
    bool HasPass() const { return seasonPassId != NO_PASS; }
    Ptr<SeasonPassDef> PassDef() const;
    int BonusPercent() const;   // on season points: of rewards and of the pass
    bool HasPendingRewards() const;
    int PotentialVIPRewardCount() const;   // rewards of the reached levels that a season pass would bring
    // With challenges of its own: it stays as it is while answers come in.
    Ptr<PlayerSeasonInst> Clone() const;
};

struct PlayerQuestInst {
    int questScheduleId = 0;
    int tier = 0;
    int level = 0;
    int progress = 0;
    bool collected = false;

    int koNumber = 0;   // counted by the battle's quest drops; not sent

    Ptr<QuestScheduleDef> ScheduleDef() const;
    Ptr<QuestTemplateDef> QuestDef() const;
    Ptr<QuestRewardDef> Stage(int index) const;   // the nearest that there is
    bool CanCollect(DateTime now) const;
    int TakeDrop();   // a knock-out in a progressive quest; answers what it brings
    std::string IconName() const { return "Quest_Type_1"; }
    std::string Name() const;
    std::string Desc() const;
};

struct DailyBonusInitiativeData {
    int DBIId = 0;
    int collectedStep = 0;
    int rewardStep = 0;

    Ptr<DailyBonusInitiativeDef> Def() const;
    // Below 0 when `a` is shown first. It is no order unless both have a definition.
    static int Sort(const DailyBonusInitiativeData& a, const DailyBonusInitiativeData& b);
};
