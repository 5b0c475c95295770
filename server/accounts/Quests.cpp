/*
 * Keeps the player's quest records in step with the schedule and turns knock-outs into progress
 * and pay. BeginQuests drops spent records and adds one for each slot that runs; CountForQuests
 * only advances records that are there already, so it has to come second. A quest of progressive
 * growth pays while it counts; the others climb through stages and pay when the player collects.
 */
#include "server/accounts/Quests.hpp"
#include "account/records/RecordLists.hpp"
#include "account/records/SeasonServiceRecords.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/QuestDataFile.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/Challenges.hpp"
#include "server/accounts/Rewards.hpp"

void BeginQuests(PlayerClientData& player, DateTime now) {
    const auto& file = DefManager::questDataFile;
    if (!file || player.highestTier < file->questUnlockArenaTier) return;
    // A slot that is over keeps its record while there is still something to collect. QuestDef()
    // is asked first, so the schedule of a quest without a definition is not touched.
    std::erase_if(player.quests, [&](const Ptr<PlayerQuestInst>& quest) {
        return !quest->QuestDef() || (now > quest->ScheduleDef()->endDateTime && !quest->CanCollect(now));
    });
    for (const auto& slot : file->schedule) {
        if (!slot->IsRunning(now) || Find(player.quests, &PlayerQuestInst::questScheduleId, slot->id))
            continue;
        player.quests.push_back(Ptr<PlayerQuestInst>::Make(
            PlayerQuestInst{.questScheduleId = slot->id, .tier = std::max(player.tier, 1)}));
    }
}

// Each knock-out pays at once, until the goal is paid out.
static void Drop(Account& account, PlayerQuestInst& quest, const QuestRewardDef& stage, int knockOuts) {
    // The pay is the gain in progress, not an amount of the stage: from 40 to 55 it is 15. The
    // loop below counts in the record itself and ends only because TakeDrop moves koNumber on.
    const int before = quest.progress;
    for (quest.koNumber = 0; quest.koNumber < knockOuts;) quest.TakeDrop();
    if (quest.progress >= stage.GoalAt(quest.tier)) {
        quest.level = 1;
        quest.collected = true;
    }
    if (quest.progress > before)
        GiveRewards(account.player, {MakeReward(stage.rewardType, stage.typeDefId, quest.progress - before)},
                    account.Now());
}

// Progress counts within the current stage, and level is the number of stages finished. With goals
// of 5 and 10, a progress of 3 and 4 more knock-outs make 7: the first stage takes 5, level goes
// from 0 to 1, and 2 are left for the next.
static void Climb(PlayerQuestInst& quest, const std::vector<Ptr<QuestRewardDef>>& stages, int knockOuts) {
    quest.progress += knockOuts;
    for (; quest.level < int(stages.size()); ++quest.level) {
        const int goal = stages[size_t(quest.level)]->GoalAt(quest.tier);
        if (quest.progress < goal) return;
        quest.progress -= goal;
    }
    quest.progress = 0;
}

void CountForQuests(Account& account, int knockOuts) {
    for (const auto& quest : account.player.quests) {
        const auto def = quest->QuestDef();
        if (!def || def->Rewards().empty() || quest->collected ||
            !quest->ScheduleDef()->IsRunning(account.Now()))
            continue;
        if (def->progressiveGrowth)
            Drop(account, *quest, *def->Rewards().front(), knockOuts);
        else
            Climb(*quest, def->Rewards(), knockOuts);
    }
}

void AddQuestOperations(Api& api) {
    api.AddAccountControl("quest", "KNOCKOUTS: for the quest that runs", [](Account& account, auto& words) {
        if (words.size() != 1) return false;
        BeginQuests(account.player, account.Now());
        CountForQuests(account, DevControls::Number(words[0]));
        return true;
    });
    api.AddForPlayer<CollectQuestRewardRequest, CollectQuestRewardResponse>(
        "player/collectQuestReward", [](Account& account, auto& request, auto& response) {
            const auto quest =
                Find(account.player.quests, &PlayerQuestInst::questScheduleId, request.questId);
            response.success = quest && quest->CanCollect(account.Now());
            if (!response.success) return;
            quest->collected = true;
            CountForChallenges(account.player, eSeasonChallengeType::CompleteQuests, 1);
            // level - 1 is the highest stage finished, and its reward is the one paid.
            response.rewardData = GiveRewards(
                account.player, {quest->Stage(quest->level - 1)->RewardAt(quest->tier)}, account.Now());
        });
}
