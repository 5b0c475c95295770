/*
 * Passes season, quest and daily bonus operations to the account server. Each method wraps its
 * arguments in a request, names the server function and hands the outcome to its two callbacks
 * through Ask; no state is kept here. Callers get the whole typed answer, except for the daily
 * bonus, where only the reward is handed over.
 */
#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/SeasonServiceRecords.hpp"

// watchedCountdown only travels to the server; nothing here depends on it.
void PlayerDataMediator::GrabSeasonInst(Callback<const FetchSeasonInstResponse&> callback,
                                        bool watchedCountdown, Callback<> otherwise) {
    Ask<FetchSeasonInstResponse>("seasons/fetchSeasonInst", With<FetchSeasonInstRequest>(watchedCountdown),
                                 std::move(callback), std::move(otherwise));
}

// The request is built without arguments, so the caller cannot name a particular challenge.
void PlayerDataMediator::StartSeasonDailyChallenge(Callback<const StartDailyChallengeResponse&> callback,
                                                   Callback<> otherwise) {
    Ask<StartDailyChallengeResponse>("seasons/startDailyChallenge", With<StartDailyChallengeRequest>(),
                                     std::move(callback), std::move(otherwise));
}

void PlayerDataMediator::CollectSeasonChallenge(int schemaId,
                                                Callback<const CollectSeasonChallengeResponse&> callback,
                                                Callback<> otherwise) {
    Ask<CollectSeasonChallengeResponse>("seasons/collectChallenge",
                                        With<CollectSeasonChallengeRequest>(schemaId), std::move(callback),
                                        std::move(otherwise));
}

// Takes no season or tier, unlike the two purchases below, so the caller cannot choose which
// rewards are collected.
void PlayerDataMediator::CollectPendingSeasonRewards(
    Callback<const CollectPendingSeasonRewardsResponse&> callback, Callback<> otherwise) {
    Ask<CollectPendingSeasonRewardsResponse>("seasons/collectRewards",
                                             With<CollectPendingSeasonRewardsRequest>(), std::move(callback),
                                             std::move(otherwise));
}

// The season comes from the caller and not from playerData, so a screen opened for season 7 still
// asks for 7 after the account has moved on to 8.
void PlayerDataMediator::PurchaseSeasonTierUp(int seasonId,
                                              Callback<const PurchaseSeasonTierBoostResponse&> callback,
                                              Callback<> otherwise) {
    Ask<PurchaseSeasonTierBoostResponse>("seasons/purchaseTierUp",
                                         With<PurchaseSeasonTierBoostRequest>(seasonId), std::move(callback),
                                         std::move(otherwise));
}

void PlayerDataMediator::PurchaseSeasonChest(int seasonId,
                                             Callback<const PurchaseSeasonChestResponse&> callback,
                                             Callback<> otherwise) {
    Ask<PurchaseSeasonChestResponse>("seasons/purchaseChest", With<PurchaseSeasonChestRequest>(seasonId),
                                     std::move(callback), std::move(otherwise));
}

// Kept with the seasons, but its server function lies under player/, as does that of the daily
// bonus.
void PlayerDataMediator::CollectQuestReward(int questScheduleId,
                                            Callback<const CollectQuestRewardResponse&> callback,
                                            Callback<> otherwise) {
    Ask<CollectQuestRewardResponse>("player/collectQuestReward",
                                    With<CollectQuestRewardRequest>(questScheduleId), std::move(callback),
                                    std::move(otherwise));
}

void PlayerDataMediator::CollectDailyBonusInitiativeReward(int DBIId,
                                                           Callback<const Ptr<RewardData>&> callback,
                                                           Callback<> otherwise) {
    // callback is captured by copy and gets the reward without the answer around it; otherwise is
    // moved straight into Ask.
    Ask<CollectDailyBonusInitiativeResponse>(
        "player/collectDBIReward", With<CollectDailyBonusInitiativeRequest>(DBIId),
        [callback](auto& answer) { SafeInvoke(callback, answer.reward); }, std::move(otherwise));
}
