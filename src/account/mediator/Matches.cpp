#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle_hud/PopupMatchResults.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

// What a match has brought is news in the first answer that counts it. Later ones say it again.
static bool CountsNewMatch(MatchResultsResponse& answer) {
    const PlayerClientData& player = *PlayerManager::playerData;
    if (player.wins + player.losses + player.draws < answer.newWins + answer.newLosses + answer.newDraws)
        return true;
    answer.newChestId = answer.softCurrency = answer.crownsToSpawn = answer.spEarned = 0;
    answer.maxGoldReached = false;
    return false;
}

// To who left a match, or lost touch with it. A new player goes on to the next lesson, however the last battle ended.
static void TellOfUnseenMatches(const char* outcome, int counted, int& seen) {
    const int unseen = counted - std::exchange(seen, std::max(seen - counted, 0));
    if (unseen <= 0 || TutorialManager::InNewFTUE()) return;
    WhenHubIsFree([outcome] { Morvane::QueuePopupDialogue(OkMessage(outcome, "ui_match_ended_so")); });
}

static void TakeMatchResults(MatchResultsResponse& answer) {
    PlayerClientData& player = *PlayerManager::playerData;
    const bool isCounted = CountsNewMatch(answer);
    const bool isNews = Morvane::AwaitsResults() && (isCounted || !answer.notReady);
    if (isCounted) player.lostPreviousMatch = player.losses < answer.newLosses;
    if (isNews) {
        TellOfUnseenMatches("ui_popup_match_results_victory", answer.newWins - player.wins,
                            Morvane::seenWins);
        TellOfUnseenMatches("ui_popup_match_results_defeat", answer.newLosses - player.losses,
                            Morvane::seenLosses);
        TellOfUnseenMatches("ui_popup_match_results_draw", answer.newDraws - player.draws,
                            Morvane::seenDraws);
    }
    if (player.wins < answer.newWins) TutorialManager::LogFtueBattleAction("Won");
    if (player.highestTier < answer.newTier) {
        PlayerManager::persistentDeviceData->showUnlockedTier = true;
        PlayerManager::persistentDeviceData->Save();
    }
    const bool isPaid = player.softCurrency != answer.newSoftCurrencyBalance ||
                        player.hardCurrency != answer.newHardCurrencyBalance;
    if (isPaid && ScreenOverlay::instance) ScreenOverlay::instance->KeepForHub();
    TakeAnswer(&answer, TypeOf<MatchResultsResponse>());
    if (!answer.notReady) Morvane::ResultsCame();
    if (isNews && !KivUI::IsShowingUI<PopupMatchResults>()) ShowChangesOnHub();
}

void PlayerDataMediator::CheckMatchResults(Callback<const MatchResultsResponse&> callback,
                                           Callback<> otherwise) {
    const auto take = [callback](MatchResultsResponse& answer) {
        if (answer.success) TakeMatchResults(answer);
        SafeInvoke(callback, answer);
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
