#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle_hud/PopupMatchResults.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUI.hpp"

// The hub shows the old balances until the player is back there, and counts up to the new ones.
static void LetHubCountUp(int64_t softCurrency, int64_t hardCurrency) {
    const PlayerClientData& player = *PlayerManager::playerData;
    const auto& overlay = ScreenOverlay::instance;
    if (!overlay || (player.softCurrency == softCurrency && player.hardCurrency == hardCurrency)) return;
    overlay->useGoalCurrencys = true;
    overlay->goalSoftCurrency = softCurrency - player.softCurrency;
    overlay->goalHardCurrency = hardCurrency - player.hardCurrency;
}

static void MergeMatchResults(const MatchResultsResponse& answer) {
    PlayerClientData& player = *PlayerManager::playerData;
    const int highestTier = player.highestTier;
    PlayerManager::SetChests(answer.chests);
    LetHubCountUp(answer.newSoftCurrencyBalance, answer.newHardCurrencyBalance);
    PlayerManager::SetSoftAndHardCurrencyFromServer(answer.newSoftCurrencyBalance,
                                                    answer.newHardCurrencyBalance);
    PlayerManager::SetArenaTierFromServer(answer.newTier);
    PlayerManager::SetTrophiesFromServer(answer.newTrophyAmount, answer.newHighestTrophies);
    PlayerManager::SyncStats(answer.stats);
    PlayerManager::UpdateQuests(answer.quests);
    PlayerManager::SetFtueStepFromServer(answer.newFtueStep);
    if (player.wins < answer.newWins) TutorialManager::LogFtueBattleAction("Won");
    PlayerSeasonInst& season = *player.seasonInst;
    if (!season.valid || season.seasonId == answer.season->seasonId) OverwriteInst(season, *answer.season);
    for (const auto& bonus : answer.dailyBonusInitiatives) PlayerManager::dbis.AddInst(bonus, true);

    player.lostPreviousMatch = player.losses < answer.newLosses;
    player.wins = answer.newWins;
    player.losses = answer.newLosses;
    player.draws = answer.newDraws;
    player.longestStreak = answer.newLongestStreak;
    player.stellarWins = answer.newStellarWins;
    player.trainingBattlesWon = answer.trainingBattlesWon;
    player.crownEnergy = answer.crownEnergy;
    PlayerManager::UpdatePlayerScheduledOffers(answer.scheduledOfferData);

    if (player.highestTier <= highestTier) return;
    PlayerManager::persistentDeviceData->showUnlockedTier = true;
    PlayerManager::persistentDeviceData->Save();
}

void PlayerDataMediator::CheckMatchResults(Callback<const MatchResultsResponse&> callback,
                                           Callback<> otherwise) {
    const auto take = [callback](MatchResultsResponse& answer) {
        if (answer.success) MergeMatchResults(answer);
        const bool isNew = answer.success && Morvane::AwaitsResults();
        if (isNew) Morvane::ResultsCame();
        SafeInvoke(callback, answer);
        if (!isNew || KivUI::IsShowingUI<PopupMatchResults>()) return;
        Morvane::spEarned = answer.spEarned;   // the player has stopped waiting: the hub shows all of it
        ShowChangesOnHub();
    };
    KivApiServer::SendRequest<MatchResultsResponse>("player/checkMatchResults",
                                                    Ptr<AuthenticatedServerRequest>::Make(), take,
                                                    std::move(otherwise), take);
}

void PlayerDataMediator::LogFailedToConnect(int selectedServerIndex,
                                            std::vector<PingServerResults> pingResults,
                                            std::vector<std::string> debugLog) {
    KivApiServer::SendRequest(
        "game/failedToConnect",
        With<LogFailedToConnectRequest>(selectedServerIndex, std::move(pingResults), std::move(debugLog)),
        {});
}
