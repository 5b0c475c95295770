#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "hub/ScreenOverlay.hpp"

void PlayerDataMediator::SetCurrentTeam(int teamIndex) {
    isChoiceEdited = false;
    ++teamsOnTheirWay;
    Ask<BaseServerResponse>(
        "player/setCurrentTeam", With<SetCurrentTeamRequest>(teamIndex), [](auto&) { --teamsOnTheirWay; },
        [] {
            --teamsOnTheirWay;
            isChoiceEdited = true;
        });
}

void PlayerDataMediator::SaveEditedTeams() {
    if (isChoiceEdited) SetCurrentTeam(PlayerManager::playerData->teamId);
    for (const auto& team : PlayerManager::teams.GetList())
        if (team->isEdited) UpdateTeamInstRequest(team);
}

void PlayerDataMediator::UpdateTeamInstRequest(const Ptr<TeamInst>& team) {
    const auto request = With<SaveTeamRequestData>(team->teamIndex, team->ruvududoCardDefId,
                                                   team->engineCardDefId, team->equippedCardsDefIds);
    team->isEdited = false;
    ++teamsOnTheirWay;
    Ask<SaveTeamInstanceResponse>(
        "player/saveTeam", request, [](auto&) { --teamsOnTheirWay; },
        [team] {
            --teamsOnTheirWay;
            team->isEdited = true;
        },
        [team, request](auto& answer) {
            const bool isNewer = team->ruvududoCardDefId != request->ruvududoCardDefId ||
                                 team->equippedCardsDefIds != request->equippedCardsDefIds;
            if (isNewer) answer.team = team;   // it has been sent again, and this answer may be a late one
        });
}

void PlayerDataMediator::CopyDeck(int slotIndex, const TeamInst& team, Callback<bool> callback) {
    SaveEditedTeams();   // where the player lacks a card, the deck keeps its own
    const auto request = With<CopyDeckRequest>(slotIndex, team.ruvududoCardDefId, team.equippedCardsDefIds,
                                               team.engineCardDefId);
    Ask<CopyDeckResponse>(
        "player/copyDeck", request, [callback](auto&) { SafeInvoke(callback, true); },
        [callback] { SafeInvoke(callback, false); },
        [slotIndex](auto&) { PlayerManager::teams.GetInst(slotIndex)->isEdited = false; });
}

void PlayerDataMediator::UpgradeCard(const CardInst& card, Callback<const UpgradeCardResponse&> callback,
                                     Callback<> otherwise) {
    // A season that has begun meanwhile is told by the answers that announce it.
    const auto keepSeason = [](UpgradeCardResponse& answer) {
        if (answer.seasonInst->seasonId != PlayerManager::playerData->seasonInst->seasonId)
            answer.seasonInst->valid = false;
    };
    Ask<UpgradeCardResponse>(
        "player/upgradeCard", With<UpgradeCardRequest>(card.cardDefId),
        [callback](auto& answer) {
            if (ScreenOverlay::instance) ScreenOverlay::instance->RefreshWildcards();
            SafeInvoke(callback, answer);
        },
        std::move(otherwise), keepSeason);
}

void PlayerDataMediator::EquipSkin(int cardDefId, int skinId, Callback<> callback, Callback<> otherwise) {
    Ask<EquipSkinResponse>(
        "player/equipSkin", With<EquipSkinRequest>(cardDefId, skinId),
        [callback](auto&) { SafeInvoke(callback); }, std::move(otherwise));
}
