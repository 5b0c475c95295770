/*
 * Lists the fields of the season, quest and daily bonus records for KV_ENUM and KV_RECORD,
 * mirroring the structs in the header. Only koNumber is marked NotSaved, since the battle counts
 * it itself.
 */
#include "account/SeasonRecords.hpp"
#include "engine/core/Record.hpp"

// Same names in the same order as the enum in the header; keep the two in step.
KV_ENUM(eSeasonChallengeSchemaType, None, Daily, Weekly, COUNT)
KV_RECORD(SeasonChallengeInst, void, schemaId, challengeDefId, type, typeId, progress, goal, collected)
KV_RECORD(PlayerSeasonInst, void, valid, seasonId, level, sp, totalSp, overdriveBasicLevel, overdriveBasicSP,
          overdrivePremLevel, overdrivePremSP, seasonPassId, collectedBasicRewardLevel,
          collectedPremRewardLevel, collectedOverdriveBasicRewardLevel, collectedOverdrivePremRewardLevel,
          spBonusPercent, newSeason, levelledUp, challenges)
KV_RECORD(PlayerQuestInst, void, questScheduleId, tier, level, progress, collected, (koNumber, NotSaved))
KV_RECORD(DailyBonusInitiativeData, void, DBIId, collectedStep, rewardStep)
