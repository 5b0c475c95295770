#pragma once
#include "engine/core/Ptr.hpp"
#include <algorithm>
#include <climits>
#include <cstdint>
#include <string>
#include <vector>

class NewsDef;
enum class eCardType;
enum class eKivLocalNotifCategoryType;
struct PlayerScheduledOfferData;

struct SavedInputData {
    bool UseRightStick = false;
};

// A piece of news that the player wants to be told about when its time comes.
struct PersistentNewsNotif {
    PersistentNewsNotif() = default;
    explicit PersistentNewsNotif(const NewsDef& news);

    int notifId = 0;
    int64_t notifDateTicks = 0;   // 100 ns since the year 1, UTC
    int newsDefId = 0;

    Ptr<NewsDef> Def() const;
    std::string Title() const;   // these two only while there is a definition
    std::string Body() const;
    int SecondsRemaining() const;   // negative once the time has passed
};

// As far as a player knows how their matches have ended, and where they have led.
struct KnownMatches {
    uint32_t playerId = 0;   // 0: of nobody
    int wins = 0, losses = 0, draws = 0;
    std::string server;          // each counts its players from 1
    int highestTier = INT_MAX;   // of arenas; a file that does not tell it leaves nothing to announce
};

// What this device remembers of an account: which cards and skins are still marked as new, and what was shown once.
// Every change that a player could miss after a crash is saved at once.
struct DevicePersistentData {
    std::vector<int> cards, seenNews, skins, emotes, seasonChallenges;
    std::vector<eKivLocalNotifCategoryType> disabledNotifGroups;
    SavedInputData Input;
    std::vector<Ptr<PersistentNewsNotif>> persistentNews;
    int64_t lastSeenDailyItemsUnixStamp = 0;
    int64_t lastSeenAdEndUnixStamp = 0;
    std::vector<int> currentIcons;   // profile pictures that were seen here
    int highestArenaSeen = -1;
    bool showUnlockedTier = false;   // an arena that the player reached waits to be shown
    bool shownBountysUnlocked = false;
    bool shownQuestDialog = false;
    int seenVIPShardAmount = 0;
    std::vector<uint32_t> seenFriendInvites, cachedFriends;   // player ids
    bool hasNewFriends = false, hasNewRequests = false;
    KnownMatches knownMatches;   // while the account may have counted more

    std::vector<int> eventOffers, timedOffers;   // seen since the game was started; not saved

    void Save();

    bool HasNewCards() const { return !cards.empty(); }
    bool HasNewCardsOfType(eCardType type) const;
    bool IsCardNew(int id) const { return Has(cards, id); }
    void AddNewCard(int id) { Add(cards, id); }
    void ClearNewCard(int id) { Clear(cards, id); }
    bool HasNewSkins() const { return !skins.empty(); }
    bool IsSkinNew(int id) const { return Has(skins, id); }
    void AddNewSkin(int id) { Add(skins, id); }
    void ClearNewSkin(int id) { Clear(skins, id); }
    bool HasNewEmotes() const { return !emotes.empty(); }
    bool IsEmoteNew(int id) const { return Has(emotes, id); }
    void AddNewEmote(int id) { Add(emotes, id); }
    void ClearNewEmote(int id) { Clear(emotes, id); }
    bool HasNewSeasonChallenges() const { return !seasonChallenges.empty(); }
    bool IsSeasonChallengeNew(int id) const { return Has(seasonChallenges, id); }
    void AddNewSeasonChallenge(int id) { Add(seasonChallenges, id); }
    void ClearNewSeasonChallenges(int id) { Clear(seasonChallenges, id); }

    bool HasNews() const;
    bool IsNewsNew(int id) const { return !Has(seenNews, id); }
    void SeenNewsItems();                               // all that there are now
    void AddPersistentNewsNotif(const NewsDef& news);   // the caller saves
    void DropOldNews();                                 // of those

    void AddNewDailyItemSeenStamp(int64_t stamp);
    void AddNewAdSeenStamp(int64_t stamp);

    bool IsNotifGroupEnabled(eKivLocalNotifCategoryType category) const {
        return !Has(disabledNotifGroups, category);
    }
    void SetNotifGroupDisabled(bool disable, eKivLocalNotifCategoryType category);

    bool HasSeenScheduledOffer(const PlayerScheduledOfferData& offer) const;
    void SetOfferSeen(const PlayerScheduledOfferData& offer);

    // Players that were noticed here. Who changes these lists saves.
    bool HasSeenFriendInviteFrom(uint32_t playerId) const { return Has(seenFriendInvites, playerId); }
    void AddNewFriendInvite(uint32_t playerId) { Note(seenFriendInvites, playerId); }
    void RemoveInviteFromFriend(uint32_t playerId) { std::erase(seenFriendInvites, playerId); }
    bool IsFriendsWith(uint32_t playerId) const { return Has(cachedFriends, playerId); }
    void AddCachedFriend(uint32_t playerId) { Note(cachedFriends, playerId); }
    void RemoveCachedFriend(uint32_t playerId) { std::erase(cachedFriends, playerId); }

private:
    template <class T> static bool Has(const std::vector<T>& ids, T id) {
        return std::ranges::find(ids, id) != ids.end();
    }
    template <class T> static bool Note(std::vector<T>& ids, T id) {   // whether it was absent
        if (Has(ids, id)) return false;
        ids.push_back(id);
        return true;
    }
    template <class T> void Add(std::vector<T>& ids, T id) {
        if (Note(ids, id)) Save();
    }
    template <class T> void Clear(std::vector<T>& ids, T id) {
        if (std::erase(ids, id) > 0) Save();
    }
};
