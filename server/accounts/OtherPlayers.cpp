/*
 * Answers what a player asks about others: profiles, reports and leaderboards. A profile is made
 * from the other player's account or, for a computer opponent, from what the last match knew of
 * it. The boards are worked out anew for each request: one pass over all accounts collects the
 * rows, which are then sorted, numbered and cut to length.
 */
#include "server/accounts/OtherPlayers.hpp"
#include "account/records/FriendServiceRecords.hpp"
#include "account/records/ProfileServiceRecords.hpp"
#include "account/records/RecordLists.hpp"
#include "definitions/DefManager.hpp"
#include "definitions/GlobalGameDefs.hpp"
#include "definitions/SeasonDef.hpp"
#include "definitions/SeasonsDataFile.hpp"
#include "server/Api.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/matches/MatchServers.hpp"

constexpr uint32_t COMPUTER_ID = 0;   // as which every computer opponent plays

// It has no account: what it brought to the match is all there is to tell.
static Ptr<PlayerProfileData> ProfileOf(const MatchPlayer& computer, DateTime now) {
    // A temporary player is filled in so that the ordinary profile code can serve for computers
    // too.
    PlayerClientData player;
    player.name = computer.name;
    player.trophies = player.highestTrophies = computer.trophies;
    player.tier = player.highestTier = computer.tier;
    player.level = computer.level;
    player.profileIconId = computer.profileIconId;
    // Enters the card with its level among the player's cards and returns its id, so that the team
    // below refers only to cards that are there.
    const auto own = [&](const MatchCard& card) {
        Hold(player.cards, &CardInst::cardDefId, card.cardDefId)->level = card.level;
        return card.cardDefId;
    };
    // Stored under the player's own teamId, which makes it the team in use.
    const auto team = Hold(player.teams, &TeamInst::teamIndex, player.teamId);
    team->ruvududoCardDefId = own(computer.hero);
    team->engineCardDefId = own(computer.engine);
    for (const MatchCard& card : computer.deck) team->equippedCardsDefIds.push_back(own(card));
    return ProfileOf(player, now);
}

// The best of them, the first one with rank 1, and the row of the player who asks.
static std::vector<Ptr<LBEntry>> Rank(std::vector<Ptr<LBEntry>> entries, uint32_t playerId,
                                      Ptr<LBEntry>& own) {
    // Equal scores keep the order of the accounts but still get different ranks: 50, 50 and 30
    // become 1, 2 and 3.
    std::ranges::stable_sort(entries, [](auto& a, auto& b) { return a->score > b->score; });
    for (size_t i = 0; i < entries.size(); ++i) {
        entries[i]->rank = entries[i]->rowId = int(i) + 1;
        // Taken before the list is cut, so a player far below the last row shown still learns
        // their true rank.
        if (entries[i]->playerId == playerId) own = entries[i];
    }
    // The smaller of the two sizes, since growing the list would add null rows.
    entries.resize(std::min(entries.size(), size_t(DefManager::globalGameDefs->leaderboardSelectCount)));
    return entries;
}

static void FillBoards(const Account& asker, AccountStore& accounts, GetLBRResponse& response) {
    const auto& seasons = DefManager::seasonsDataFile;
    // Null when there is no season data or no season is running; everyone then has 0 points on the
    // season board.
    const auto current = seasons ? seasons->CurrentSeason(asker.Now()) : nullptr;
    const uint32_t id = asker.player.id;
    std::vector<Ptr<LBEntry>> all, season, friends;
    for (const auto& other : accounts.All()) {
        const PlayerClientData& player = other->player;
        // Makes a new row at each call. Rank writes into the rows, so boards that shared one would
        // overwrite each other's ranks.
        const auto entry = [&](int64_t score) {
            auto row = Ptr<LBEntry>::Make(player.name, 0, int(score), player.profileIconId,
                                          player.facebookData->facebookId);
            row->playerId = player.id;
            return row;
        };
        all.push_back(entry(player.trophies));
        // Who has not been here since an earlier season still has its points.
        const bool takesPart = current && player.seasonInst->seasonId == current->id;
        season.push_back(entry(takesPart ? player.seasonInst->totalSp : 0));
        // The asker is added here because they are not in their own list of friends.
        if (player.id == id || Find(asker.player.friendData->friends, &FriendData::id, player.id))
            friends.push_back(entry(player.trophies));
    }
    response.lbEntries = Rank(std::move(all), id, response.ourEntry);
    response.lbSeasonEntries = Rank(std::move(season), id, response.ourSeasonEntry);
    response.lbSocialEntries = Rank(std::move(friends), id, response.ourSocialEntry);
}

// The handlers keep references to the accounts and matches, which therefore have to outlive the
// Api.
void AddOtherPlayerOperations(Api& api, AccountStore& accounts, const MatchServers& matches) {
    api.AddForPlayer<ViewPlayerProfileRequest, ViewPlayerProfileResponse>(
        "player/viewPlayer", [&](Account& account, auto& request, auto& response) {
            const MatchPlayer* computer = matches.Games().LastComputerOpponentOf(account.player.id);
            // An account is looked for first; the computer's id counts only if this player has had
            // a computer opponent.
            if (const auto other = accounts.Find(request.otherPlayerId)) {
                response.profileData = ProfileOf(other->player, account.Now());
                // Looks in the other player's invites for the asker, so it tells of an invitation
                // that the asker has sent.
                response.profileData->hasPendingInvite =
                    Find(other->player.friendData->invites, &FriendData::id, account.player.id) != nullptr;
            } else if (computer && request.otherPlayerId == COMPUTER_ID) {
                response.profileData = ProfileOf(*computer, account.Now());
            } else {
                response.success = false;
            }
        });
    api.AddForPlayer<ReportPlayerRequest, BaseServerResponse>(
        "player/reportPlayer", [&accounts](Account&, auto& request, auto& response) {
            // The computer is let through by its id, as it has no account to be found.
            response.success = request.otherPlayerId == COMPUTER_ID || accounts.Find(request.otherPlayerId);
        });
    api.AddForPlayer<AuthenticatedServerRequest, GetLBRResponse>(
        "leaderboard/getLeaderboardData",
        [&accounts](Account& account, auto&, auto& response) { FillBoards(account, accounts, response); });
}
