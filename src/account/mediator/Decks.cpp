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
    const auto keepNewer = [sent = team](SaveTeamInstanceResponse& answer) {
        const auto held = PlayerManager::teams.GetInst(sent.teamIndex);
        const bool isSame = !held || (held->ruvududoCardDefId == sent.ruvududoCardDefId &&
                                      held->equippedCardsDefIds == sent.equippedCardsDefIds);
        if (!isSame) answer.team = held;
    };
    Ask<SaveTeamInstanceResponse>("player/saveTeam", request, nullptr, nullptr, keepNewer);
}

void PlayerDataMediator::CopyDeck(int slotIndex, const TeamInst& team, Callback<bool> callback) {
    const auto request = With<CopyDeckRequest>(
        {{}, slotIndex, team.ruvududoCardDefId, team.equippedCardsDefIds, team.engineCardDefId});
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
        "player/upgradeCard", With<UpgradeCardRequest>({{}, card.cardDefId}),
        [callback](auto& answer) {
            if (ScreenOverlay::instance) ScreenOverlay::instance->RefreshWildcards();
            SafeInvoke(callback, answer);
        },
        std::move(otherwise), keepSeason);
}

void PlayerDataMediator::EquipSkin(int cardDefId, int skinId, Callback<> callback, Callback<> otherwise) {
    Ask<EquipSkinResponse>(
        "player/equipSkin", With<EquipSkinRequest>({{}, cardDefId, skinId}),
        [callback](auto&) { SafeInvoke(callback); }, std::move(otherwise));
}
