#pragma once
#include "account/records/PlayerClientData.hpp"
#include "engine/core/DateTime.hpp"
#include <functional>
#include <memory>
#include <stdexcept>
#include <unordered_map>

struct sqlite3;

// What a match has brought its player.
struct MatchPrizes {
    int64_t newChestId = 0;   // 0: none
    int64_t softCurrency = 0;
    int crowns = 0;
    int seasonPoints = 0;
    bool maxGoldReached = false;
};

// The last request of a session that has changed any account. A game that did not get the answer sends it again, or
// asks what became of it.
struct AnsweredRequest {
    int id = 0;   // of its first attempt
    std::string answer;
};

// Something that is counted anew every so many hours.
struct PeriodCount {
    int64_t period = 0;
    int count = 0;

    int& At(int64_t nowUnix, int hours) {
        const int64_t current = nowUnix / 3600 / std::max(hours, 1);
        if (std::exchange(period, current) != current) count = 0;
        return count;
    }
};

// What the store remembers of a player.
struct StoreLedger {
    std::vector<std::string> orders;      // that have paid, the latest last
    std::vector<Ptr<RewardData>> goods;   // of the latest of them: a game may have missed several in a row
    int dollarsSpent = 0, largestPurchase = 0;
    int64_t firstSeenUnix = 0;
    std::vector<int> eventOffers;   // each comes once
    int64_t limitedShopBeginUnix = 0;
    std::vector<int> limitedItems;   // bought in that shop, once for each piece
};

// A player as the server knows them. The game gets `player` at login.
struct Account {
    std::string guid;         // identity of the device
    std::string platformId;   // "google:..." when linked to a games service
    int64_t lastChestId = 0;
    int64_t lastSeenUnix = 0;   // for what time has brought since
    // No request of this session has come yet: its login may have to tell all again.
    bool isLoginUnheard = false;
    PlayerClientData player;
    AnsweredRequest answered;
    int announcedSeasonId = 0;
    int64_t bonusDay = 0;   // since 1970, of the last visit that counts for daily bonuses; 0: none yet
    MatchPrizes lastMatch;
    StoreLedger store;
    PeriodCount paidWins, dailyCrowns;
    int64_t lastDailyChestUnix = 0;
    std::vector<int> specialChestsWon;
    int winningStreak = 0;   // matches won since the last one that was not

    // The time of the operation or match result at hand: PassTime runs before each.
    DateTime Now() const { return DateTime::FromUnixSeconds(lastSeenUnix); }
};

// The file takes nothing more: the disk is full, say.
struct CannotSave : std::runtime_error {
    using runtime_error::runtime_error;
};

// All accounts in one file. What Save has written is still there when the program is killed in the next moment.
class AccountStore {
public:
    explicit AccountStore(const std::string& folder);   // throws when another server uses it
    ~AccountStore();

    Ptr<Account> Find(uint32_t id);
    Ptr<Account> FindLoggedIn(uint32_t id, std::string_view authToken);   // none after another login
    // The first two throw for an account that is there and cannot be read: its player must not pass for a new one.
    Ptr<Account> FindByGuid(const std::string& guid);
    Ptr<Account> FindByPlatformId(const std::string& platformId);
    Ptr<Account> FindByFacebookId(const std::string& facebookId);
    Ptr<Account> FindByPlayerCode(const std::string& playerCode);
    std::vector<Ptr<Account>> All();   // there are few on one machine

    uint32_t NextId();
    void Save(const Ptr<Account>& account);   // writes what has changed
    // What can be reckoned again after a new start is written with the next change.
    void KeepForNow(const Ptr<Account>& account);

    // All that is saved meanwhile is kept or, when an exception leaves, forgotten.
    void Together(const std::function<void()>& change);
    bool HasWritten() const { return hasWritten; }   // in this change so far

private:
    struct Loaded {
        Ptr<Account> account;
        std::string saved;   // its JSON, as the file has it or will have it with the next change
    };
    Ptr<Account> FindBy(const char* text, const std::string& value);

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> database;
    std::unordered_map<uint32_t, Loaded> loaded;
    bool hasWritten = false;
};
