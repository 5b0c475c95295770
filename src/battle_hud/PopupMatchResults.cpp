#include "battle_hud/PopupMatchResults.hpp"
#include "account/MatchResultRecords.hpp"
#include "account/PlayerManager.hpp"
#include "app/Morvane.hpp"
#include "battle/Game.hpp"
#include "content/KivLoc.hpp"
#include "core/NumberExtensions.hpp"
#include "engine/core/Record.hpp"
#include "engine/scene/Binding.hpp"
#include "engine/ui/Label.hpp"
#include "ui/KivButton.hpp"

KV_RECORD(PopupMatchResults, PopupWindow, titleLabel_Label, scoreLabel_Label, trophiesLabel_Label,
          coinsLabel_Label, continueButton_KivButton)

// The account has changed with the match.
static void TakeResults(const MatchResultsResponse& answer) {
    PlayerClientData& player = *PlayerManager::playerData;
    PlayerManager::SetSoftAndHardCurrencyFromServer(answer.newSoftCurrencyBalance,
                                                    answer.newHardCurrencyBalance);
    PlayerManager::SetArenaTierFromServer(answer.newTier);
    PlayerManager::SetTrophiesFromServer(answer.newTrophyAmount, answer.newHighestTrophies);
    PlayerManager::SetChests(answer.chests);
    player.crownEnergy = answer.crownEnergy;
    player.trainingBattlesWon = answer.trainingBattlesWon;
    player.wins = answer.newWins;
    player.losses = answer.newLosses;
    player.draws = answer.newDraws;
}

void PopupMatchResults::OnCreated() {
    BindChildren(*object, *this);
    continueButton_KivButton->clickCallback = [] { Morvane::instance->LeaveGame(); };
}

void PopupMatchResults::Init() {
    PopupWindow::Init();
    const Game& game = *Game::instance;
    const MatchUpdate::MatchEndData& end = *game.results;
    const bool isFirst = end.Team0Data.PlayerId == game.myPlayerData.playerId;
    const auto &own = isFirst ? end.Team0Data : end.Team1Data,
               &other = isFirst ? end.Team1Data : end.Team0Data;
    titleLabel_Label->SetText(KivLoc::GetText(end.winningTeam < 0 ? "ui_popup_match_results_draw"
                                              : end.winningTeam == own.Team
                                                  ? "ui_popup_match_results_victory"
                                                  : "ui_popup_match_results_defeat"));
    scoreLabel_Label->SetText(std::to_string(own.HeroKOs) + " : " + std::to_string(other.HeroKOs));
    trophiesLabel_Label->SetText(PlusMinusString(own.TrophyDelta));
    coinsLabel_Label->SetText("");
    KivApiServer::SendRequest<MatchResultsResponse>(
        "player/checkMatchResults", Ptr<AuthenticatedServerRequest>::Make(),
        [self = Ref(this)](MatchResultsResponse& answer) {
            if (!answer.success) return;
            TakeResults(answer);
            if (self) self->coinsLabel_Label->SetText(PlusMinusString(answer.softCurrency));
        });
}
