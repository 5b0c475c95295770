/*
 * Lists the fields of the friend, profile and leaderboard records, and works out the few values
 * that are shown rather than sent.
 */
#include "account/records/FriendRecords.hpp"
#include "core/NumberExtensions.hpp"
#include "engine/core/Record.hpp"
#include "ui/ProfilePicture.hpp"

// The names have to match the enumerators in the header.
KV_ENUM(eFriendSectionType, Request, Friend, Facebook)
KV_ENUM(eSocialMediaPlatform, None, Facebook, Twitter, Instagram, Discord)
KV_RECORD(PlayerFacebookLink, void, facebookId, (guid, Hidden))
KV_RECORD(FriendData, void, type, id, name, trophies, profileIconId, facebookId, guildName, crownsContributed)
KV_RECORD(PlayerFriendData, void, invites, friends)
KV_RECORD(FriendPresenceData, void, id, online, version, inBattle)
KV_RECORD(FriendChallengeData, void, id, challengerId, challengeeId, serverAddress, serverAddressIP6,
          serverPort)
KV_RECORD(FriendListPingData, void, presenceInfo, challenges)
KV_RECORD(PlayerProfileData, void, playerId, playerCode, name, trophies, highestTrophies, level, tier, wins,
          losses, draws, stellarWins, profileIconId, verified, seasonLevel, seasonChallengesComplete,
          hasPendingInvite, facebookId, secretsFound, cardCount, mostUsedHeroCardDefId, deck, guildName,
          isOurProfile)
KV_RECORD(LBEntry, void, name, rank, score, profileId, rowId, playerId, facebookId)

std::string PlayerProfileData::WinPercent() const {
    // Draws count as matches, so they lower the result: one win and one draw make 50%.
    const int matches = wins + losses + draws;
    // No matches give 0% instead of a division by zero. The factor 100.0 keeps the division out of
    // integers: 2 wins and 1 loss are 66.67, rounded to 67.
    return Localized(std::to_string(matches == 0 ? 0 : std::lround(wins * 100.0 / matches)) + "%");
}

void LBEntry::SetProfileIcon(const Ref<Sprite>& sprite, const Ref<TextureWidget>& texture) const {
    ProfilePicture::Show(profileId, sprite, texture, facebookId);
}
