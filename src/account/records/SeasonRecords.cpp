/*
 * Joins the stored progress of seasons, challenges, quests and daily bonuses with their
 * definitions, and answers from both what can be shown or collected. The records hold ids;
 * definitions are looked up anew at each call and may be null, as may DefManager::seasonsDataFile,
 * the source of season levels and rewards. A quest is reached in two steps, schedule and then
 * template, and its stages are what CanCollect and TakeDrop work with.
 */
#include "account/records/SeasonRecords.hpp"
#include "account/PlayerManager.hpp"
#include "content/KivLoc.hpp"
#include "core/ListExtensions.hpp"
#include "definitions/DailyBonusDef.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/QuestDef.hpp"
#include "definitions/SeasonChallengeDef.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonPassDef.hpp"
#include "definitions/SeasonRewardDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eSeasonChallengeSchemaType, None, Daily, Weekly, COUNT)
KV_RECORD(SeasonChallengeInst, void, schemaId, challengeDefId, type, typeId, progress, goal, collected)
KV_RECORD(PlayerSeasonInst, void, valid, seasonId, level, sp, totalSp, overdriveBasicLevel, overdriveBasicSP,
          overdrivePremLevel, overdrivePremSP, seasonPassId, collectedBasicRewardLevel,
          collectedPremRewardLevel, collectedOverdriveBasicRewardLevel, collectedOverdrivePremRewardLevel,
          spBonusPercent, newSeason, levelledUp, challenges, weeksToCollect)
KV_RECORD(PlayerQuestInst, void, questScheduleId, tier, level, progress, collected, (koNumber, NotSaved))
KV_RECORD(DailyBonusInitiativeData, void, DBIId, collectedStep, rewardStep)

Ptr<SeasonChallengeDef> SeasonChallengeInst::Def() const {
    return KivDefinition::LookupDefinition<SeasonChallengeDef>(challengeDefId);
}
std::string SeasonChallengeInst::Name() const {
    const auto def = Def();
    return def ? def->Name() : "";
}
std::string SeasonChallengeInst::Desc() const {
    const auto def = Def();
    return def ? def->Desc() : "";
}
// The mark is kept on the device under schemaId, not challengeDefId; ClearNew has to use the same
// key.
bool SeasonChallengeInst::IsNew() const {
    return PlayerManager::persistentDeviceData->IsSeasonChallengeNew(schemaId);
}
void SeasonChallengeInst::ClearNew() const {
    PlayerManager::persistentDeviceData->ClearNewSeasonChallenges(schemaId);
}

Ptr<SeasonDef> PlayerSeasonInst::Def() const { return KivDefinition::LookupDefinition<SeasonDef>(seasonId); }

// Asks for the level after the one reached: at level 4, the definition of level 5.
Ptr<SeasonLevelDef> PlayerSeasonInst::LevelDef() const {
    const auto& seasons = DefManager::seasonsDataFile;
    return seasons ? seasons->GetLevelDef(level + 1) : nullptr;
}

Ptr<SeasonPassDef> PlayerSeasonInst::PassDef() const {
    return KivDefinition::LookupDefinition<SeasonPassDef>(seasonPassId);
}

int PlayerSeasonInst::BonusPercent() const {
    const auto pass = PassDef();
    return spBonusPercent + (pass ? pass->BonusPercent() : 0);
}

// Any difference between the level reached and the level collected means that rewards wait. At
// level 12 with premium rewards collected up to 10, the premium side counts only with a pass.
// Overdrive is looked at only from the last level on.
bool PlayerSeasonInst::HasPendingRewards() const {
    if (!weeksToCollect.empty()) return true;
    const bool hasPass = HasPass();
    if (level != collectedBasicRewardLevel || (hasPass && level != collectedPremRewardLevel)) return true;
    const auto& seasons = DefManager::seasonsDataFile;
    if (!seasons || level < seasons->MaxLevel()) return false;
    return overdriveBasicLevel != collectedOverdriveBasicRewardLevel ||
           (hasPass && overdrivePremLevel != collectedOverdrivePremRewardLevel);
}

int PlayerSeasonInst::PotentialVIPRewardCount() const {
    const auto& seasons = DefManager::seasonsDataFile;
    if (!seasons) return 0;
    const auto& rewards = seasons->GetRewardListForSeason(seasonId);
    // A negative level must become 0 before the cast, or size_t would turn it into a huge number.
    // With 30 rewards, level 40 stops at 30.
    const auto reached = std::min(rewards.size(), size_t(std::max(level, 0)));
    return int(std::count_if(rewards.begin(), rewards.begin() + ptrdiff_t(reached),
                             [](auto& reward) { return bool(reward->PremiumReward()); }));
}

Ptr<PlayerSeasonInst> PlayerSeasonInst::Clone() const {
    auto copy = Ptr<PlayerSeasonInst>::Make(*this);
    // The copied list still points to the original's challenges; without this step a change to one
    // would show in both seasons.
    for (auto& challenge : copy->challenges) challenge = challenge->Clone();
    return copy;
}

Ptr<QuestScheduleDef> PlayerQuestInst::ScheduleDef() const {
    return KivDefinition::LookupDefinition<QuestScheduleDef>(questScheduleId);
}
Ptr<QuestTemplateDef> PlayerQuestInst::QuestDef() const {
    const auto schedule = ScheduleDef();
    return schedule ? KivDefinition::LookupDefinition<QuestTemplateDef>(schedule->questTemplateId) : nullptr;
}

Ptr<QuestRewardDef> PlayerQuestInst::Stage(int index) const {
    const auto quest = QuestDef();
    return quest && !quest->Rewards().empty() ? ClampedElement(quest->Rewards(), index) : nullptr;
}

// After its last stage or, once it is over, after any.
bool PlayerQuestInst::CanCollect(DateTime now) const {
    const auto quest = QuestDef();
    if (!quest || quest->progressiveGrowth || quest->Rewards().empty() || collected) return false;
    // With three stages, level 2 is too low before the end but enough from endDateTime on, when 1
    // suffices. ScheduleDef() cannot be null here, because QuestDef() found its quest through it.
    return level >= (now >= ScheduleDef()->endDateTime ? 1 : int(quest->Rewards().size()));
}

int PlayerQuestInst::TakeDrop() {
    const auto stage = Stage(0);
    // With value 10, growth 2 and koNumber 3 the drop is 16, but only 10 if progress is 90 of 100.
    // The outer max keeps progress from falling once it is past the goal. koNumber rises even when
    // nothing is gained, and the quest must have a stage.
    const int gain =
        std::max(std::min(stage->value + stage->growth * koNumber++, stage->GoalAt(tier) - progress), 0);
    progress += gain;
    return gain;
}

std::string PlayerQuestInst::Name() const {
    const auto quest = QuestDef();
    return quest ? KivLoc::GetText(quest->nameToken) : "";
}
std::string PlayerQuestInst::Desc() const {
    const auto quest = QuestDef();
    return quest ? KivLoc::GetText(quest->descToken) : "";
}

Ptr<DailyBonusInitiativeDef> DailyBonusInitiativeData::Def() const {
    return KivDefinition::LookupDefinition<DailyBonusInitiativeDef>(DBIId);
}

// Compares in the three-way manner: sort orders 2 and 5 give -3, which puts a before b.
int DailyBonusInitiativeData::Sort(const DailyBonusInitiativeData& a, const DailyBonusInitiativeData& b) {
    const auto first = a.Def(), second = b.Def();
    return first && second ? first->sortOrder - second->sortOrder : -1;
}
