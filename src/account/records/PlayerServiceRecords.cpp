/*
 * Lists, record by record, the base and the fields that KV_RECORD handles for a player's small
 * operations. A field added to a struct in the header has to be named here too, or the macro knows
 * nothing of it.
 */
#include "account/records/PlayerServiceRecords.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(SaveSettingsRequestData, AuthenticatedServerRequest, musicEnabled, soundEnabled, preferLeftSide,
          enableTapFx, notificationsDisabled, initialLanguageSelected, language)
KV_RECORD(SetSettingValueRequest, AuthenticatedServerRequest, settings)
KV_RECORD(SetSettingValueResponse, BaseServerResponse, settings)
KV_RECORD(SawPPResponse, BaseServerResponse, privacyPolicySeenUnix)
KV_RECORD(UpdateSeenFlagsRequest, AuthenticatedServerRequest, seenFlags)
KV_RECORD(SendLoadTimeRequest, AuthenticatedServerRequest, loadMs, cameFromNotifType)
KV_RECORD(TrackTabClickRequest, AuthenticatedServerRequest, tabId)
KV_RECORD(FetchFriendsPresenceDataResponse, BaseServerResponse, friendPingData, refreshInvites, invites,
          refreshFriends, friends)
