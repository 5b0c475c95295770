#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

struct SavedInputData {
    bool UseRightStick = false;
};

// What this device remembers of an account: which cards and skins are still marked as new, and what was shown once.
// Every change that a player could miss after a crash is saved at once.
struct DevicePersistentData {
    std::vector<int> cards, seenNews, skins, emotes, seasonChallenges;
    std::vector<int> disabledNotifGroups;
    SavedInputData Input;
    int lastSeenDailyItemsUnixStamp = 0;
    int lastSeenAdEndUnixStamp = 0;
    std::vector<int> currentIcons;
    int highestArenaSeen = -1;
    bool showUnlockedTier = false;   // an arena that the player reached waits to be shown
    bool shownBountysUnlocked = false;
    bool shownQuestDialog = false;
    int seenVIPShardAmount = 0;
    std::vector<uint32_t> seenFriendInvites, cachedFriends;   // player ids
    bool hasNewFriends = false, hasNewRequests = false;

    void Save() const;

    bool HasNewCards() const { return !cards.empty(); }
    bool IsCardNew(int id) const { return Contains(cards, id); }
    void AddNewCard(int id) { Add(cards, id); }
    void ClearNewCard(int id) { Clear(cards, id); }
    bool HasNewSkins() const { return !skins.empty(); }
    bool IsSkinNew(int id) const { return Contains(skins, id); }
    void AddNewSkin(int id) { Add(skins, id); }
    void ClearNewSkin(int id) { Clear(skins, id); }
    bool HasNewEmotes() const { return !emotes.empty(); }
    bool IsEmoteNew(int id) const { return Contains(emotes, id); }
    void AddNewEmote(int id) { Add(emotes, id); }
    void ClearNewEmote(int id) { Clear(emotes, id); }
    bool HasNewSeasonChallenges() const { return !seasonChallenges.empty(); }
    bool IsSeasonChallengeNew(int id) const { return Contains(seasonChallenges, id); }
    void AddNewSeasonChallenge(int id) { Add(seasonChallenges, id); }
    void ClearNewSeasonChallenges(int id) { Clear(seasonChallenges, id); }

private:
    static bool Contains(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }
    void Add(std::vector<int>& ids, int id) {
        if (Contains(ids, id)) return;
        ids.push_back(id);
        Save();
    }
    void Clear(std::vector<int>& ids, int id) {
        if (std::erase(ids, id) > 0) Save();
    }
};
