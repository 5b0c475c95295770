#pragma once
#include "account/PlayerClientData.hpp"
#include <memory>
#include <unordered_map>

struct sqlite3;

// What the last match has brought its player.
struct MatchGain {
    int64_t softCurrency = 0;
    int crowns = 0;
};

// A player as the server knows them. The game gets `player` at login.
struct Account {
    std::string guid;         // identity of the device
    std::string platformId;   // "google:..." when linked to a games service
    int64_t lastChestId = 0;
    int64_t lastSeenUnix = 0;   // for what time has brought since
    PlayerClientData player;
    MatchGain lastMatch;
    int winningStreak = 0;   // matches won since the last one that was not
};

// All accounts in one file. What Save has written is still there when the program is killed in the next moment.
class AccountStore {
public:
    explicit AccountStore(const std::string& folder);   // throws when another server uses it
    ~AccountStore();

    Ptr<Account> Find(uint32_t id);
    Ptr<Account> FindByGuid(const std::string& guid);
    Ptr<Account> FindByPlatformId(const std::string& platformId);

    uint32_t NextId();
    void Save(const Ptr<Account>& account);   // writes what has changed

private:
    struct Loaded {
        Ptr<Account> account;
        std::string saved;   // its JSON in the file
    };
    Ptr<Account> FindBy(const char* text, const std::string& value);

    std::unique_ptr<sqlite3, int (*)(sqlite3*)> database;
    std::unordered_map<uint32_t, Loaded> loaded;
};
