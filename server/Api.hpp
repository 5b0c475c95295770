#pragma once
#include "account/ApiRecords.hpp"
#include "engine/core/Json.hpp"
#include "server/DevControls.hpp"
#include "server/accounts/AccountStore.hpp"
#include <deque>
#include <functional>
#include <map>
#include <string>

class ServerClock;

// The operations of the account server by name. An operation gets the record of its request and fills that of
// its answer; `success` is true unless it says otherwise.
class Api {
public:
    Api(const ServerClock& clock, AccountStore& accounts, const DevControls& dev)
        : clock(clock), accounts(accounts), dev(dev) {}

    template <class Request, class Response>
    void Add(const std::string& name, std::function<void(const Request& request, Response& response)> run) {
        operations[name] = [this, run = std::move(run)](const std::string& body) {
            Request request;
            if (!Json::Read(body, request)) return Refuse("not the expected JSON");
            Response response;
            Begin(response);
            run(request, response);
            return Finish(Json::Write(response), dev.conditions);
        };
    }

    // For operations of a player who has logged in. What they change in the account is saved before the answer.
    template <class Request, class Response>
    void AddForPlayer(const std::string& name,
                      std::function<void(Account& account, const Request& request, Response& response)> run) {
        operations[name] = [this, run = std::move(run)](const std::string& body) {
            Request request;
            if (!Json::Read(body, request)) return Refuse("not the expected JSON");
            const Ptr<Account> account = FindPlayer(request);
            if (!account) return EndSession();
            Response response;
            Begin(response);
            run(*account, request, response);
            accounts.Save(account);
            return Finish(Json::Write(response), dev.conditions);
        };
    }

    bool Has(const std::string& name) const { return operations.contains(name); }
    std::string Run(const std::string& name, const std::string& body);

    // The last requests of an operation, oldest first: reports too are looked up here.
    const std::deque<std::string>& Received(const std::string& name) { return received[name]; }

private:
    Ptr<Account> FindPlayer(const AuthenticatedServerRequest& request);
    void Begin(BaseServerResponse& response) const;
    std::string Finish(std::string json, const SpecialCaseServerResponse& conditions) const;
    std::string Refuse(const char* reason) const;
    std::string EndSession() const;

    const ServerClock& clock;
    AccountStore& accounts;
    const DevControls& dev;
    std::map<std::string, std::function<std::string(const std::string& body)>> operations;
    std::map<std::string, std::deque<std::string>> received;
};
