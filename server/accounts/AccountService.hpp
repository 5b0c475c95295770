#pragma once
#include "engine/core/Ptr.hpp"
#include "server/accounts/NewAccount.hpp"
#include <functional>

class AccountStore;
class Api;
class ServerClock;
enum class eKivLocLanguage;
struct Account;
struct LoadPlayerResponse;
struct PlayerClientData;

// Logins, and the account operations that the start-up and the home page need.
class AccountService {
public:
    AccountService(AccountStore& accounts, const ServerClock& clock, eNewAccount newAccounts)
        : accounts(accounts), clock(clock), newAccounts(newAccounts) {}

    void AddTo(Api& api);
    std::function<void(PlayerClientData& sent)> onLogin;   // may add to what the game gets

private:
    void AddLogins(Api& api);
    void AddPlayerOperations(Api& api);
    void LogIn(const std::string& guid, const std::string& platformId, eKivLocLanguage language,
               LoadPlayerResponse& response);
    Ptr<Account> MakeAccount(const std::string& guid, const std::string& platformId, eNewAccount kind);

    AccountStore& accounts;
    const ServerClock& clock;
    eNewAccount newAccounts;
};
