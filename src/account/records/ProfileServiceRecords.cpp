/*
 * Names the fields of the profile, social, secret and tutorial records for KV_RECORD, and decides
 * which characters a player's name may hold. A new field in the header needs its entry here as
 * well.
 */
#include "account/records/ProfileServiceRecords.hpp"
#include "engine/core/Record.hpp"

KV_ENUM(eReportReason, None, Name, Suspicious, Abuse)
KV_RECORD(ChangeNameRequest, AuthenticatedServerRequest, newName)
KV_RECORD(ChangeNameResponse, BaseServerResponse, changeNameAfterUnix, errorToken)
KV_RECORD(ChangeProfileIconIdRequest, AuthenticatedServerRequest, newId)
KV_RECORD(ChangeProfileIconIdResponse, BaseServerResponse, finalIconId)
KV_RECORD(ViewPlayerProfileRequest, AuthenticatedServerRequest, otherPlayerId)
KV_RECORD(ViewPlayerProfileResponse, BaseServerResponse, profileData)
KV_RECORD(ReportPlayerRequest, AuthenticatedServerRequest, otherPlayerId, reason)
KV_RECORD(SocialFollowRequest, AuthenticatedServerRequest, socialPlatformId)
KV_RECORD(SocialFollowResponse, BaseServerResponse, socialPlatforms, reward)
KV_RECORD(LinkFacebookRequest, AuthenticatedServerRequest, (guid, Hidden), facebookIdentifier)
KV_RECORD(LinkFacebookResponse, BaseServerResponse, platformIdInUse, facebookLink)
KV_RECORD(FacebookUnlinkAccountRequest, AuthenticatedServerRequest, (guid, Hidden), facebookIdentifier)
KV_RECORD(FoundSecretRequest, AuthenticatedServerRequest, secret)
KV_RECORD(CollectSecretRequest, AuthenticatedServerRequest, secret)
KV_RECORD(CollectSecretResponse, BaseServerResponse, newShardBalance, shardAmount)
KV_RECORD(SkipTutorialRequest, AuthenticatedServerRequest, tutorialId)

bool IsNameCharacter(char32_t c) {
    // The range check has to come first: std::isalnum is undefined for values beyond unsigned
    // char, and char(c) cuts off the high bits. Without it U+012E would shrink to 0x2E and pass as
    // a full stop.
    return c < 128 &&
           (std::isalnum(int(c)) || std::string_view("._- ()").find(char(c)) != std::string_view::npos);
}
