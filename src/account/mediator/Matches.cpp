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

// To who left it, or lost touch with it. A new player goes on to the next lesson, however the last battle ended.
static void TellHowItEnded(const EndedMatch& match) {
    if (Morvane::seenMatches.erase(match.id) > 0 || TutorialManager::InNewFTUE()) return;
    const char* outcome = match.won    ? "ui_popup_match_results_victory"
                          : match.lost ? "ui_popup_match_results_defeat"
                                       : "ui_popup_match_results_draw";
    WhenHubIsFree([outcome] { Morvane::QueuePopupDialogue(OkMessage(outcome, "ui_match_ended_so")); });
}

static void TakeMatchResults(MatchResultsResponse& answer) {
    PlayerClientData& player = *PlayerManager::playerData;
    const bool isNews = Morvane::AwaitsResults() && (!answer.endedMatches.empty() || !answer.notReady);
    for (const EndedMatch& match : answer.endedMatches) {
        player.lostPreviousMatch = match.lost;
        if (isNews) TellHowItEnded(match);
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
    KivApiServer::SendRequest<MatchResultsResponse>(
        "player/checkMatchResults", Ptr<AuthenticatedServerRequest>::Make(),
        [callback = std::move(callback)](MatchResultsResponse& answer) {
            if (answer.success) TakeMatchResults(answer);
            SafeInvoke(callback, answer);
        },
        std::move(otherwise));
}

void PlayerDataMediator::LogFailedToConnect(int selectedServerIndex,
                                            std::vector<PingServerResults> pingResults,
                                            std::vector<std::string> debugLog) {
    KivApiServer::SendRequest(
        "game/failedToConnect",
        With<LogFailedToConnectRequest>(selectedServerIndex, std::move(pingResults), std::move(debugLog)),
        {});
}
