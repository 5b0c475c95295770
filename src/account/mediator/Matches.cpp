/*
 * Works out which match results the player has not been told yet and reports them on the hub.
 * KnownMatches, kept on the device, holds the wins, losses, draws and highest tier he knows of;
 * ExpectResults sets it, SeeOutcome counts an outcome he has seen, and TellTheRest compares it
 * with the server's totals and clears it. CheckMatchResults fetches those totals and passes them
 * through TakeMatchResults before the caller gets them.
 */
#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/GameServiceRecords.hpp"
#include "account/records/MatchResultRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "app/Morvane.hpp"
#include "battle_hud/PopupMatchResults.hpp"
#include "engine/core/Settings.hpp"
#include "hub/HubState.hpp"
#include "hub/ScreenMain.hpp"
#include "hub/ScreenOverlay.hpp"
#include "tutorial/TutorialManager.hpp"
#include "ui/KivUI.hpp"
#include "ui/popups/PopupDialogue.hpp"

static KnownMatches& Known() { return PlayerManager::persistentDeviceData->knownMatches; }

// The counts belong to one player on one server; after a change of either they no longer apply,
// and ExpectResults starts afresh.
bool PlayerDataMediator::ExpectsResults() {
    return Known().playerId == PlayerManager::PlayerId() && Settings::Is("server", Known().server);
}

// Counts already kept for this player are left alone, so results missed since then still show up
// as a difference.
void PlayerDataMediator::ExpectResults() {
    if (ExpectsResults()) return;
    const PlayerClientData& player = *PlayerManager::playerData;
    Known() = {player.id,         player.wins, player.losses, player.draws, Settings::Get("server"),
               player.highestTier};
    PlayerManager::persistentDeviceData->Save();
}

KnownMatches PlayerDataMediator::SeeOutcome(bool won, bool drawn) {
    ExpectResults();
    // If 10 known wins become 11 here and the server then reports 11, 11 < 11 is false and
    // TellTheRest shows no victory. won takes precedence over drawn.
    ++(won ? Known().wins : drawn ? Known().draws : Known().losses);
    PlayerManager::persistentDeviceData->Save();
    return Known();
}

// To who left a match, or lost touch with it. A new player goes on to the next lesson, however the last battle ended.
static void TellTheRest(const MatchResultsResponse& answer) {
    if (!PlayerDataMediator::ExpectsResults()) return;
    // Emptied and saved before anything is shown, so that a later answer is not compared with
    // these counts again.
    const KnownMatches known = std::exchange(Known(), {});
    PlayerManager::persistentDeviceData->Save();
    if (TutorialManager::InNewFTUE()) return;
    if (known.losses < answer.newLosses) PlayerManager::playerData->lostPreviousMatch = true;
    // More than one of the three can apply; each that does queues its own popup.
    for (const auto& [isNew, outcome] :
         {std::pair(known.wins < answer.newWins, "ui_popup_match_results_victory"),
          {known.losses < answer.newLosses, "ui_popup_match_results_defeat"},
          {known.draws < answer.newDraws, "ui_popup_match_results_draw"}})
        if (isNew)
            WhenHubIsFree(
                [outcome] { Morvane::QueuePopupDialogue(OkMessage(outcome, "ui_match_ended_so")); });
}

static void TakeMatchResults(MatchResultsResponse& answer) {
    PlayerClientData& player = *PlayerManager::playerData;
    // With 10 wins, 5 losses and 1 draw known and 10, 6 and 1 reported, 16 < 17 means a new match,
    // and 5 < 6 marks it as lost. Equal totals mean nothing new.
    if (player.wins + player.losses + player.draws < answer.newWins + answer.newLosses + answer.newDraws)
        player.lostPreviousMatch = player.losses < answer.newLosses;
    else
        answer.spEarned = 0;   // the last match was told before
    if (player.wins < answer.newWins) TutorialManager::LogFtueBattleAction("Won");
    // A login since the match has told its arena already.
    int& knownTier = PlayerDataMediator::ExpectsResults() ? Known().highestTier : player.highestTier;
    if (knownTier < answer.newTier) {
        knownTier = answer.newTier;
        PlayerManager::persistentDeviceData->showUnlockedTier = true;
        PlayerManager::persistentDeviceData->Save();
    }
    const bool isPaid = player.softCurrency != answer.newSoftCurrencyBalance ||
                        player.hardCurrency != answer.newHardCurrencyBalance;
    // Called while the account still has the old balances; TakeAnswer gets the new ones only
    // afterwards.
    if (isPaid && ScreenOverlay::instance) ScreenOverlay::instance->KeepForHub();
    TakeAnswer(&answer, TypeOf<MatchResultsResponse>());
    if (answer.notReady || !ScreenMain::instance) return;   // the hub asks again
    const bool seesResults = KivUI::IsShowingUI<PopupMatchResults>();
    const bool isInMatch = Morvane::serverConnection && !Morvane::serverConnection->battle.expired();
    if (seesResults || !isInMatch) TellTheRest(answer);   // or after the next match
    if (!seesResults) ShowChangesOnHub();
}

// An answer without success skips TakeMatchResults but still reaches the callback. After a success
// the callback sees the answer as changed there, for example with spEarned set to 0.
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

// Only a report: the handler is empty, so nothing here reacts to the answer.
void PlayerDataMediator::LogFailedToConnect(int selectedServerIndex,
                                            std::vector<PingServerResults> pingResults,
                                            std::vector<std::string> debugLog) {
    KivApiServer::SendRequest(
        "game/failedToConnect",
        With<LogFailedToConnectRequest>(selectedServerIndex, std::move(pingResults), std::move(debugLog)),
        {});
}
