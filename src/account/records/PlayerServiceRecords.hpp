/*
 * Plain data for what a logged-in player asks of the server and for some of the answers. What is
 * sent derives from AuthenticatedServerRequest, what comes back from BaseServerResponse. Settings
 * travel as the same SettingsInst records that PlayerClientData holds.
 */
#pragma once
#include "account/records/ApiRecords.hpp"
#include "account/records/FriendRecords.hpp"
#include "account/records/MorvanePlayerSettings.hpp"

// Small operations of a player who has logged in: settings, tips, friends' presence and what is only counted.

struct SaveSettingsRequestData : AuthenticatedServerRequest {
    bool musicEnabled = false;
    bool soundEnabled = false;
    bool preferLeftSide = false;
    bool enableTapFx = false;
    bool notificationsDisabled = false;
    bool initialLanguageSelected = false;
    eKivLocLanguage language = eKivLocLanguage::English;
};

struct SetSettingValueRequest : AuthenticatedServerRequest {
    std::vector<Ptr<SettingsInst>> settings;
};

struct SetSettingValueResponse : BaseServerResponse {
    std::vector<Ptr<SettingsInst>> settings;
};

struct SawPPResponse : BaseServerResponse {
    int64_t privacyPolicySeenUnix = 0;
};

struct UpdateSeenFlagsRequest : AuthenticatedServerRequest {
    // As wide as PlayerClientData::seenFlags, so the whole value fits.
    int64_t seenFlags = 0;
};

struct SendLoadTimeRequest : AuthenticatedServerRequest {
    int loadMs = 0;
    int cameFromNotifType = -1;
};

struct TrackTabClickRequest : AuthenticatedServerRequest {
    int tabId = 0;
};

struct FetchFriendsPresenceDataResponse : BaseServerResponse {
    Ptr<FriendListPingData> friendPingData = Ptr<FriendListPingData>::Make();
    // Tells an empty list that means no invites from a list that was not filled in.
    bool refreshInvites = false;   // `invites` is the whole list
    std::vector<Ptr<FriendData>> invites;
    bool refreshFriends = false;   // `friends` is
    std::vector<Ptr<FriendData>> friends;
};
