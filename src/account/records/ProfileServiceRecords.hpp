#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/FriendRecords.hpp"
#include "account/records/RewardRecords.hpp"

// Who the player is to others, and what the player has found out.

enum class eReportReason { None, Name, Suspicious, Abuse };

bool IsNameCharacter(char32_t c);   // plain letters, digits, and . _ - ( ) and the blank

struct ChangeNameRequest : AuthenticatedServerRequest {
    std::string newName;
};
struct ChangeNameResponse : BaseServerResponse {
    int64_t changeNameAfterUnix = 0;   // the next change is possible from then on
    std::string errorToken;            // why the name was refused
};

struct ChangeProfileIconIdRequest : AuthenticatedServerRequest {
    int newId = 0;
};
struct ChangeProfileIconIdResponse : BaseServerResponse {
    int finalIconId = 0;
};

struct ViewPlayerProfileRequest : AuthenticatedServerRequest {
    uint32_t otherPlayerId = 0;
};
struct ViewPlayerProfileResponse : BaseServerResponse {
    Ptr<PlayerProfileData> profileData = Ptr<PlayerProfileData>::Make();
};

struct ReportPlayerRequest : AuthenticatedServerRequest {
    uint32_t otherPlayerId = 0;
    eReportReason reason = eReportReason::None;
};

struct SocialFollowRequest : AuthenticatedServerRequest {
    eSocialMediaPlatform socialPlatformId = eSocialMediaPlatform::None;
};
struct SocialFollowResponse : BaseServerResponse {
    std::vector<eSocialMediaPlatform> socialPlatforms;   // all that the player follows
    Ptr<RewardData> reward = Ptr<RewardData>::Make();
};

struct LinkFacebookRequest : AuthenticatedServerRequest {
    std::string guid;
    std::string facebookIdentifier;
};
struct LinkFacebookResponse : BaseServerResponse {
    bool platformIdInUse = false;   // by another player
    Ptr<PlayerFacebookLink> facebookLink = Ptr<PlayerFacebookLink>::Make();
};
struct FacebookUnlinkAccountRequest : AuthenticatedServerRequest {
    std::string guid;
    std::string facebookIdentifier;
};

struct FoundSecretRequest : AuthenticatedServerRequest {
    eSecretType secret = eSecretType::None;
};
struct CollectSecretRequest : AuthenticatedServerRequest {
    eSecretType secret = eSecretType::None;
};
struct CollectSecretResponse : BaseServerResponse {
    int64_t newShardBalance = 0;   // hard currency
    int shardAmount = 0;           // of which this was given now
};

struct SkipTutorialRequest : AuthenticatedServerRequest {
    int64_t tutorialId = 0;
};
