/*
 * Plain data about other players: friends and invites, who is online, open challenges, the profile
 * page and leaderboard rows. Most of it is only carried; a profile is filled in by ProfileOf or by
 * an answer, and a leaderboard entry can put its own picture on a widget.
 */
#pragma once
#include "account/records/CollectionRecords.hpp"

// Declared only, as SetProfileIcon takes them by reference; whoever calls it needs the full types.
class Sprite;
class TextureWidget;
template <class T> class Ref;

enum class eFriendSectionType { Request, Friend, Facebook };

enum class eSocialMediaPlatform { None, Facebook, Twitter, Instagram, Discord };

struct PlayerFacebookLink {
    std::string facebookId;
    std::string guid;

    // Half a link counts as none: both ids must be there.
    bool IsPresent() const { return !facebookId.empty() && !guid.empty(); }
};

struct FriendData {
    eFriendSectionType type = eFriendSectionType::Request;   // set by the game
    uint32_t id = 0;
    std::string name;
    int trophies = 0;
    int profileIconId = 0;
    std::string facebookId;
    std::string guildName;
    int crownsContributed = 0;
};

struct PlayerFriendData {
    std::vector<Ptr<FriendData>> invites;   // received
    std::vector<Ptr<FriendData>> friends;
};

struct FriendPresenceData {
    uint32_t id = 0;
    bool online = false;
    std::string version;   // of the friend's game
    bool inBattle = false;
};

struct FriendChallengeData {
    // Of the challenge itself; the two players have their own ids below.
    uint32_t id = 0;
    uint32_t challengerId = 0;
    uint32_t challengeeId = 0;
    std::string serverAddress;   // of the matchmaking server on which both meet
    std::string serverAddressIP6;
    uint16_t serverPort = 0;
};

struct FriendListPingData {
    std::vector<Ptr<FriendPresenceData>> presenceInfo;
    std::vector<Ptr<FriendChallengeData>> challenges;
};

struct PlayerProfileData {
    uint32_t playerId = 0;
    std::string playerCode;
    std::string name;
    int64_t trophies = 0;
    int64_t highestTrophies = 0;
    int level = 0;
    int tier = 0;
    int wins = 0;
    int losses = 0;
    int draws = 0;
    int stellarWins = 0;
    int profileIconId = 0;
    bool verified = false;
    // ProfileOf puts 1 here for a player without a current season, and otherwise the level being
    // climbed.
    int seasonLevel = 0;
    int seasonChallengesComplete = 0;
    bool hasPendingInvite = false;
    std::string facebookId;
    // Seen ones, whether collected or not.
    int secretsFound = 0;
    // ProfileOf adds castles whose arena was reached to the cards owned.
    int cardCount = 0;
    // -1 when ProfileOf finds no hero among the cards.
    int mostUsedHeroCardDefId = 0;
    Ptr<TeamInst> deck = Ptr<TeamInst>::Make();
    std::string guildName;
    bool isOurProfile = false;

    std::string WinPercent() const;   // 67%
};

struct LBEntry {
    LBEntry() = default;
    // Leaves rowId and playerId at 0, so set them afterwards where a row must lead to a player.
    LBEntry(std::string name, int rank, int score, int profileId, std::string facebookId)
        : name(std::move(name)), rank(rank), score(score), profileId(profileId),
          facebookId(std::move(facebookId)) {}

    std::string name;
    int rank = 0;
    int score = 0;
    int profileId = 0;   // icon
    int rowId = 0;
    uint32_t playerId = 0;
    std::string facebookId;

    void SetProfileIcon(const Ref<Sprite>& sprite, const Ref<TextureWidget>& texture) const;
};
