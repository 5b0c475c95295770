#include "account/DevicePersistentData.hpp"
#include "engine/core/Record.hpp"
#include "platform/LocalFiles.hpp"

KV_RECORD(SavedInputData, void, UseRightStick)
KV_RECORD(DevicePersistentData, void, cards, seenNews, skins, emotes, seasonChallenges, disabledNotifGroups, Input,
          lastSeenDailyItemsUnixStamp, lastSeenAdEndUnixStamp, currentIcons, highestArenaSeen, showUnlockedTier,
          shownBountysUnlocked, shownQuestDialog, seenVIPShardAmount, seenFriendInvites, cachedFriends, hasNewFriends,
          hasNewRequests)

void DevicePersistentData::Save() const { LocalFiles::SaveDataFile(LocalFiles::GetDevicePersistentDataPath(), *this, false); }
