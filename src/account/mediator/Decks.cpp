#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "hub/ScreenOverlay.hpp"

void PlayerDataMediator::SetCurrentTeam(int teamIndex) {
    Ask<BaseServerResponse>("player/setCurrentTeam", With<SetCurrentTeamRequest>(teamIndex), nullptr,
                            nullptr);
}

bool PlayerDataMediator::IsSavingTeams() {
    return KivApiServer::Holds<SaveTeamRequestData>() || KivApiServer::Holds<SetCurrentTeamRequest>();
}

void PlayerDataMediator::UpdateTeamInstRequest(const Ptr<TeamInst>& team) {
    const auto request = With<SaveTeamRequestData>(team->teamIndex, team->ruvududoCardDefId,
                                                   team->engineCardDefId, team->equippedCardsDefIds);
    Ask<SaveTeamInstanceResponse>("player/saveTeam", request, nullptr, nullptr, [team](auto& answer) {
        if (IsSavingTeams()) answer.team = team;   // the player has gone on since
    });
}

void PlayerDataMediator::CopyDeck(int slotIndex, const TeamInst& team, Callback<bool> callback) {
    const auto request = With<CopyDeckRequest>(slotIndex, team.ruvududoCardDefId, team.equippedCardsDefIds,
                                               team.engineCardDefId);
    Ask<CopyDeckResponse>(
        "player/copyDeck", request, [callback](auto&) { SafeInvoke(callback, true); },
        [callback] { SafeInvoke(callback, false); });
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
