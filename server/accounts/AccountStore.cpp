/*
 * Keeps each account as JSON in a row of an SQLite table, and in memory once it was read, so that
 * later searches give the same object. Searches by other values first find an id, which Find turns
 * into the account. Callers change that object and hand it to Save, which writes it if its JSON
 * differs from the text last kept. Together puts several saves into one transaction. When a write
 * fails, the copy in memory is forgotten and the next search reads the file again.
 */
#include "server/accounts/AccountStore.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include <filesystem>
#include <sqlite3.h>
#include <stdexcept>

KV_RECORD(MatchPrizes, void, newChestId, softCurrency, crowns, seasonPoints, maxGoldReached)
KV_RECORD(PeriodCount, void, period, count)
KV_RECORD(AnsweredRequest, void, id, answer)
KV_RECORD(Account, void, guid, platformId, isLoginUnheard, lastChestId, lastSeenUnix, announcedSeasonId,
          bonusDay, answered, lastMatch, paidWins, dailyCrowns, lastDailyChestUnix, specialChestsWon,
          winningStreak, store, player)
KV_RECORD(StoreLedger, void, orders, goods, dollarsSpent, largestPurchase, firstSeenUnix, eventOffers,
          limitedShopBeginUnix, limitedItems)

static std::string Problem(const std::string& file, int result, const std::string& reason) {
    // Extended result codes are not switched on, so SQLite reports the plain codes that these
    // cases name.
    switch (result) {
    case SQLITE_BUSY:
        return "Another server uses " + file + ". End it, or choose another folder with --data.";
    case SQLITE_NOTADB:
    case SQLITE_CORRUPT:
        return file + " is damaged (" + reason +
               "). Put a good copy in its place, or move it away to begin anew.";
    case SQLITE_CANTOPEN:
    case SQLITE_READONLY:
    case SQLITE_IOERR:
    case SQLITE_FULL:
        return file + " cannot be written (" + reason +
               "). See to its rights and to free space, or choose another folder with --data.";
    default: return file + ": " + reason;
    }
}

// One statement with its values. Any failure throws: an account that cannot be saved must not seem saved.
class Query {
public:
    Query(sqlite3* database, const char* text) : database(database) {
        // If this throws, the destructor does not run. Nothing leaks, because SQLite leaves the
        // statement null when it cannot prepare it.
        Check(sqlite3_prepare_v2(database, text, -1, &statement, nullptr));
    }
    // A copy would finalize the same statement a second time.
    Query(const Query&) = delete;
    ~Query() { sqlite3_finalize(statement); }

    Query& With(const std::string& value) {
        // Parameters count from 1, so the first With raises values from 0 to 1 and binds ?1.
        // SQLITE_TRANSIENT makes SQLite copy the text, which may be a temporary.
        Check(sqlite3_bind_text(statement, ++values, value.data(), int(value.size()), SQLITE_TRANSIENT));
        return *this;
    }
    Query& With(int64_t value) {
        Check(sqlite3_bind_int64(statement, ++values, value));
        return *this;
    }
    // True while there is a row to read. A statement without rows, such as an INSERT, is carried
    // out by its first call and gives false.
    bool Next() {
        const int result = sqlite3_step(statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Check(result);
        return result == SQLITE_ROW;
    }
    int64_t Number(int column) const { return sqlite3_column_int64(statement, column); }
    std::string Text(int column) const {
        // The text is asked for before its length: SQLite may convert the value for it, which can
        // change the number of bytes.
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        return std::string(text, size_t(sqlite3_column_bytes(statement, column)));
    }

private:
    void Check(int result) {
        if (result == SQLITE_OK) return;
        const char* file = sqlite3_db_filename(database, "main");
        const std::string problem = Problem(file ? file : "", result, sqlite3_errmsg(database));
        // These get a type of their own, so that a caller can tell a file that takes no more from
        // other failures.
        if (result == SQLITE_FULL || result == SQLITE_IOERR || result == SQLITE_READONLY)
            throw CannotSave(problem);
        throw std::runtime_error(problem);
    }

    sqlite3* database;
    sqlite3_stmt* statement = nullptr;
    int values = 0;
};

constexpr int LAST_ONE_ENDS_MS = 5000;   // a server whose game was killed may still be there

static sqlite3* Open(const std::string& folder) {
    std::error_code ignored;   // opening says it better
    std::filesystem::create_directories(folder, ignored);
    const std::string file = folder + "/accounts.db";
    sqlite3* database = nullptr;
    if (const int result = sqlite3_open(file.c_str(), &database); result != SQLITE_OK) {
        // Even a failed open usually leaves a handle that has to be closed. The reason is
        // therefore taken from the result and not from the handle.
        sqlite3_close(database);
        throw std::runtime_error(Problem(file, result, sqlite3_errstr(result)));
    }
    // A locked file is tried again for up to this long before SQLITE_BUSY comes back.
    sqlite3_busy_timeout(database, LAST_ONE_ENDS_MS);
    return database;
}

// Two cards that have changed their numbers with the second version of the file.
static void SwapDragonAndSnow(PlayerClientData& player) {
    const auto swap = [](int& cardDefId) {
        constexpr int SNOW = 21, DRAGON = 32;
        // The sum is 53: 21 becomes 53 - 21 = 32, and 32 becomes 21. Doing it twice undoes it, so
        // it may run only once for each file.
        if (cardDefId == SNOW || cardDefId == DRAGON) cardDefId = SNOW + DRAGON - cardDefId;
    };
    for (const auto& card : player.cards) swap(card->cardDefId);
    for (const auto& team : player.teams) std::ranges::for_each(team->equippedCardsDefIds, swap);
    // Other kinds of reward use defId for something that is not a card.
    for (const auto& offer : player.dailyStoreData->items)
        if (offer->reward->rewardType == eRewardType::Card) swap(offer->reward->defId);
}

static void BringUpToDate(AccountStore& accounts, sqlite3* database) {
    Query version(database, "PRAGMA user_version");
    // A new file has version 0 too. It goes through the change without accounts and just gets its
    // number.
    if (version.Next() && version.Number(0) > 0) return;
    // The accounts and the version are committed as one. If the program ended between them, the
    // next start would swap the cards back.
    accounts.Together([&] {
        for (const auto& account : accounts.All()) {
            SwapDragonAndSnow(account->player);
            accounts.Save(account);
        }
        Query(database, "PRAGMA user_version = 1").Next();
    });
}

AccountStore::AccountStore(const std::string& folder) : database(Open(folder), sqlite3_close) {
    // The order matters: with exclusive locking set first, WAL needs no shared memory, and the
    // lock is held until the database is closed. The index on platformId leaves out empty ones,
    // since many accounts may be unlinked.
    for (const char* text : {
             "PRAGMA locking_mode = EXCLUSIVE",
             "PRAGMA journal_mode = WAL",
             "CREATE TABLE IF NOT EXISTS account "
             "(id INTEGER PRIMARY KEY, guid TEXT UNIQUE NOT NULL, platformId TEXT NOT NULL, data TEXT NOT "
             "NULL)",
             "CREATE UNIQUE INDEX IF NOT EXISTS linked ON account (platformId) WHERE platformId != ''",
         }) {
        Query(database.get(), text).Next();
    }
    // Before BringUpToDate, so that a damaged file is reported and not written to. The 1 ends the
    // check at the first problem.
    Query check(database.get(), "PRAGMA quick_check(1)");
    if (check.Next() && check.Text(0) != "ok")
        throw std::runtime_error(Problem(folder + "/accounts.db", SQLITE_CORRUPT, check.Text(0)));
    BringUpToDate(*this, database.get());
}

AccountStore::~AccountStore() = default;

Ptr<Account> AccountStore::Find(uint32_t id) {
    if (const auto known = loaded.find(id); known != loaded.end()) return known->second.account;
    Query query(database.get(), "SELECT data FROM account WHERE id = ?");
    if (!query.With(id).Next()) return nullptr;
    std::string data = query.Text(0);
    const Ptr<Account> account = Json::Make<Account>(data);
    // The id in the JSON must be that of the row: Save goes by it and would otherwise write over
    // another account.
    if (!account || account->player.id != id) return nullptr;
    loaded[id] = {account, std::move(data)};
    return account;
}

Ptr<Account> AccountStore::FindLoggedIn(uint32_t id, std::string_view authToken) {
    // Without this, an empty token would match an account whose own token is empty.
    const Ptr<Account> account = authToken.empty() ? nullptr : Find(id);
    return account && account->player.authToken == authToken ? account : nullptr;
}

Ptr<Account> AccountStore::FindByGuid(const std::string& guid) {
    return FindBy("SELECT id FROM account WHERE guid = ?", guid);
}

Ptr<Account> AccountStore::FindByPlatformId(const std::string& platformId) {
    return FindBy("SELECT id FROM account WHERE platformId = ?", platformId);
}

Ptr<Account> AccountStore::FindByFacebookId(const std::string& facebookId) {
    // json_extract fails on text that is not JSON, and one damaged row would end the search for
    // everyone. There is no index for this, so it may read the whole table.
    return FindBy("SELECT id FROM account WHERE json_valid(data) AND json_extract(data, "
                  "'$.player.facebookData.facebookId') = ?",
                  facebookId);
}

Ptr<Account> AccountStore::FindByPlayerCode(const std::string& playerCode) {
    // In capitals, however it was typed.
    return FindBy(
        "SELECT id FROM account WHERE json_valid(data) AND json_extract(data, '$.player.playerCode') = ?",
        UpperCase(playerCode));
}

std::vector<Ptr<Account>> AccountStore::All() {
    std::vector<Ptr<Account>> all;
    for (Query query(database.get(), "SELECT id FROM account ORDER BY id"); query.Next();) {
        // An account that cannot be read is passed over and does not stop the others.
        if (const auto account = Find(uint32_t(query.Number(0)))) all.push_back(account);
    }
    return all;
}

Ptr<Account> AccountStore::FindBy(const char* text, const std::string& value) {
    // All unlinked accounts have an empty platformId, so an empty value would find one of them at
    // random.
    if (value.empty()) return nullptr;
    Query query(database.get(), text);
    if (!query.With(value).Next()) return nullptr;
    const auto id = uint32_t(query.Number(0));
    if (const Ptr<Account> account = Find(id)) return account;
    throw std::runtime_error("Account " + std::to_string(id) + " in " +
                             sqlite3_db_filename(database.get(), "main") + " cannot be read");
}

uint32_t AccountStore::NextId() {
    // An empty table has no maximum and gives 1; ids 1, 2 and 5 give 6. Rows saved earlier in an
    // open transaction count too.
    Query query(database.get(), "SELECT coalesce(max(id), 0) + 1 FROM account");
    query.Next();
    return uint32_t(query.Number(0));
}

void AccountStore::Save(const Ptr<Account>& account) {
    const uint32_t id = account->player.id;
    std::string data = Json::Write(*account);
    // For a new account this makes an entry with empty text, which no JSON equals, so it is
    // written.
    if (data == loaded[id].saved) return;
    try {
        // Only an equal id turns this into an update. A guid or platformId that belongs to another
        // account breaks a unique index and throws.
        Query(database.get(), "INSERT INTO account VALUES (?1, ?2, ?3, ?4) "
                              "ON CONFLICT (id) DO UPDATE SET guid = ?2, platformId = ?3, data = ?4")
            .With(id)
            .With(account->guid)
            .With(account->platformId)
            .With(data)
            .Next();
    } catch (...) {
        loaded.erase(id);   // the file's version counts
        throw;
    }
    loaded[id] = {account, std::move(data)};
    hasWritten = true;
}

void AccountStore::KeepForNow(const Ptr<Account>& account) {
    // With this text kept as saved, a Save without further changes writes nothing. The next real
    // difference writes the whole account, this part included.
    loaded[account->player.id] = {account, Json::Write(*account)};
}

void AccountStore::Together(const std::function<void()>& change) {
    // SQLite does not nest BEGIN, so change must not call Together itself.
    Query(database.get(), "BEGIN").Next();
    hasWritten = false;
    try {
        change();
        // Inside the try, so that a commit that fails is rolled back like any other failure.
        Query(database.get(), "COMMIT").Next();
    } catch (...) {
        // All accounts go, since it is not noted which of them were changed. Pointers that callers
        // still hold are no longer the store's objects.
        loaded.clear();                                                        // the file's version counts
        sqlite3_exec(database.get(), "ROLLBACK", nullptr, nullptr, nullptr);   // unless the failure was one
        throw;
    }
}
