#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "hub/ScreenOverlay.hpp"

void PlayerDataMediator::SetCurrentTeam(int teamIndex) {
    KivApiServer::SendRequest("player/setCurrentTeam", With<SetCurrentTeamRequest>({{}, teamIndex}), {});
}

void PlayerDataMediator::UpdateTeamInstRequest(const TeamInst& team) {
    const auto request = With<SaveTeamRequestData>(
        {{}, team.teamIndex, team.ruvududoCardDefId, team.engineCardDefId, team.equippedCardsDefIds});
    // What the player has changed while the answer was on its way is newer than the answer.
    const auto merge = [sent = team](auto& answer) {
        const auto held = PlayerManager::teams.GetInst(sent.teamIndex);
        if (!held || (held->ruvududoCardDefId == sent.ruvududoCardDefId &&
                      held->equippedCardsDefIds == sent.equippedCardsDefIds))
            PlayerManager::CreateUpdateTeamInstance(answer.team);
    };
    Ask<SaveTeamInstanceResponse>("player/saveTeam", request, merge, nullptr);
}

void PlayerDataMediator::CopyDeck(int slotIndex, const TeamInst& team, Callback<bool> callback) {
    const auto request = With<CopyDeckRequest>(
        {{}, slotIndex, team.ruvududoCardDefId, team.equippedCardsDefIds, team.engineCardDefId});
    Ask<CopyDeckResponse>(
        "player/copyDeck", request,
        [callback](auto& answer) {
            for (const auto& deck : answer.decks) PlayerManager::CreateUpdateTeamInstance(deck);
            SafeInvoke(callback, true);
        },
        [callback] { SafeInvoke(callback, false); });
}

void PlayerDataMediator::UpgradeCard(const CardInst& card, Callback<const UpgradeCardResponse&> callback,
                                     Callback<> otherwise) {
    Ask<UpgradeCardResponse>(
        "player/upgradeCard", With<UpgradeCardRequest>({{}, card.cardDefId}),
        [callback](auto& answer) {
            PlayerManager::SetPlayerLevelAndXpFromServer(answer.newLevel, answer.newXp);
            PlayerManager::UpdateCardInstance(answer.card);
            for (const auto& wildcard : answer.wildcards) PlayerManager::UpdateWildcardInst(wildcard);
            if (ScreenOverlay::instance) ScreenOverlay::instance->RefreshWildcards();
            PlayerManager::SetSoftCurrencyFromServer(answer.newSoftCurrencyBalance);
            PlayerManager::SyncStats(answer.stats);
            PlayerSeasonInst& season = *PlayerManager::playerData->seasonInst;
            if (season.seasonId == answer.seasonInst->seasonId) OverwriteInst(season, *answer.seasonInst);
            SafeInvoke(callback, answer);
        },
        std::move(otherwise));
}

void PlayerDataMediator::EquipSkin(int cardDefId, int skinId, Callback<> callback, Callback<> otherwise) {
    Ask<EquipSkinResponse>(
        "player/equipSkin", With<EquipSkinRequest>({{}, cardDefId, skinId}),
        [callback](auto& answer) {
            for (const auto& skin : answer.equippedSkins) PlayerManager::UpdateCardSkinEquipInstance(skin);
            SafeInvoke(callback);
        },
        std::move(otherwise));
}
