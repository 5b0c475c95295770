/*
 * Sends changes of teams, outfits and cards to the server and keeps, beside the account, a copy of
 * what the server has confirmed. RememberTeams fills that copy from the player's record, and the
 * answers to later requests update it. When a change is refused, TakeBackRefused writes the copy
 * back over the account, but only after the running saves are done. RememberTeams therefore has to
 * run before a change can be refused.
 */
#include "account/Ask.hpp"
#include "account/PlayerDataMediator.hpp"
#include "account/PlayerManager.hpp"
#include "account/records/DeckServiceRecords.hpp"
#include "account/records/PlayerClientData.hpp"
#include "account/records/RecordLists.hpp"
#include "core/RoutineHost.hpp"
#include "hub/ScreenOverlay.hpp"
#include "screens/team/InnerScreenTeam.hpp"

// What the player changes here is in the account at once, and nobody waits for the server. This is what it has.
struct SavedTeams {
    int teamId = 0;
    std::vector<Ptr<TeamInst>> teams;
    std::vector<Ptr<CardSkinEquip>> outfits;

    // Assigns into the entry that Hold gives for this teamIndex instead of storing the caller's
    // pointer, so the live team and the saved one stay separate objects.
    void Keep(const TeamInst& told) { *Hold(teams, &TeamInst::teamIndex, told.teamIndex) = told; }
    void Keep(const CardSkinEquip& told) { *Hold(outfits, &CardSkinEquip::cardDefId, told.cardDefId) = told; }
};
static SavedTeams saved;

// Needs playerData. Assigning a fresh SavedTeams drops the lists of an earlier account before the
// new ones are copied in.
void PlayerDataMediator::RememberTeams() {
    const PlayerClientData& player = *PlayerManager::playerData;
    saved = {player.teamId};
    for (const auto& team : player.teams) saved.Keep(*team);
    for (const auto& outfit : player.skinsEquipped) saved.Keep(*outfit);
}

// A refused change is taken back once nothing else is on its way, and the player has put down the card that he holds.
static void TakeBackRefused(const BaseServerResponse& answer) {
    if (answer.success) return;
    const Ref<InnerScreenTeam> page = InnerScreenTeam::instance;
    const auto isCalm = [page] {
        return !PlayerDataMediator::IsSavingTeams() && !(page && page->IsHandFull());
    };
    // The copy is read when the wait ends, not when the refusal comes, so changes confirmed in
    // between are part of what is restored. The account may be gone by then, hence the test of
    // playerData.
    RoutineHost::RunWhen(isCalm, [page] {
        if (!PlayerManager::playerData) return;
        PlayerManager::playerData->teamId = saved.teamId;
        for (const auto& team : saved.teams) PlayerManager::CreateUpdateTeamInstance(team);
        // Loops over a copy of the list, because RemoveInst changes the list itself. All outfits
        // go first, so one that the server never confirmed does not stay on.
        for (const auto& outfit : std::vector(PlayerManager::skinsEquipped.GetList()))
            PlayerManager::skinsEquipped.RemoveInst(outfit);
        // Each outfit is copied, or later edits of the live one would alter the saved state.
        for (const auto& outfit : saved.outfits)
            PlayerManager::UpdateCardSkinEquipInstance(Ptr<CardSkinEquip>::Make(*outfit));
        if (page) page->ShowAnew();
    });
}

void PlayerDataMediator::SetCurrentTeam(int teamIndex) {
    AskForAnswer<BaseServerResponse>("player/setCurrentTeam", With<SetCurrentTeamRequest>(teamIndex),
                                     TakeBackRefused, nullptr,
                                     [teamIndex](auto&) { saved.teamId = teamIndex; });
}

// TakeBackRefused waits on this. A request whose change is in the account before its answer comes
// must be named here, or the restore could run while it is on its way.
bool PlayerDataMediator::IsSavingTeams() {
    return KivApiServer::Holds<SaveTeamRequestData>() || KivApiServer::Holds<SetCurrentTeamRequest>() ||
           KivApiServer::Holds<EquipSkinRequest>();
}

void PlayerDataMediator::UpdateTeamInstRequest(const Ptr<TeamInst>& team) {
    const auto request = With<SaveTeamRequestData>(team->teamIndex, team->ruvududoCardDefId,
                                                   team->engineCardDefId, team->equippedCardsDefIds);
    const auto keep = [team](SaveTeamInstanceResponse& answer) {
        // Saved first, then replaced: the other way round would record the player's newer,
        // unconfirmed team as the server's.
        saved.Keep(*answer.team);
        if (IsSavingTeams()) answer.team = team;   // the player has gone on since
    };
    AskForAnswer<SaveTeamInstanceResponse>("player/saveTeam", request, TakeBackRefused, nullptr, keep);
}

void PlayerDataMediator::CopyDeck(int slotIndex, const TeamInst& team, Callback<bool> callback) {
    // engineCardDefId comes last in this request, but before the equipped cards in
    // SaveTeamRequestData.
    const auto request = With<CopyDeckRequest>(slotIndex, team.ruvududoCardDefId, team.equippedCardsDefIds,
                                               team.engineCardDefId);
    Ask<CopyDeckResponse>(
        "player/copyDeck", request, [callback](auto&) { SafeInvoke(callback, true); },
        [callback] { SafeInvoke(callback, false); },
        [](auto& answer) {
            for (const auto& deck : answer.decks) saved.Keep(*deck);
        });
}

void PlayerDataMediator::UpgradeCard(const CardInst& card, Callback<const UpgradeCardResponse&> callback,
                                     Callback<> otherwise) {
    // A season that has begun meanwhile is told by the answers that announce it.
    const auto keepSeason = [](UpgradeCardResponse& answer) {
        // With season 7 in the account and 8 in the answer, the answer's season is marked as not
        // valid; with 7 in both it is left alone. Both seasonInst pointers must be set.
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
    // A refusal reaches otherwise through this handler, a failed request reaches it directly; only
    // the refusal takes the outfit back.
    const auto heard = [callback, otherwise](const EquipSkinResponse& answer) {
        SafeInvoke(answer.success ? callback : otherwise);
        TakeBackRefused(answer);
    };
    const auto keep = [](EquipSkinResponse& answer) {
        for (const auto& outfit : answer.equippedSkins) saved.Keep(*outfit);
    };
    AskForAnswer<EquipSkinResponse>("player/equipSkin", With<EquipSkinRequest>(cardDefId, skinId), heard,
                                    otherwise, keep);
}
