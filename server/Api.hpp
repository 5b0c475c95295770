#pragma once
#include "account/records/ApiRecords.hpp"
#include "engine/core/Json.hpp"
#include "server/DevControls.hpp"
#include <deque>
#include <functional>
#include <map>
#include <string>

class AccountStore;
class ServerClock;
struct Account;

// The operations of the account server by name. An operation gets the record of its request and fills that of
// its answer; `success` is true unless it says otherwise.
class Api {
public:
    Api(const ServerClock& clock, AccountStore& accounts, DevControls& dev)
        : clock(clock), accounts(accounts), dev(dev) {}

    template <class Request, class Response>
    void Add(const std::string& name, std::function<void(const Request& request, Response& response)> run) {
        operations[name] = [this, run = std::move(run)](const std::string& body, int) {
            Request request;
            if (!Json::Read(body, request)) return Refuse("not the expected JSON");
            Response response;
            response.success = true;
            run(request, response);
            return Finish(response);
        };
    }

    // For operations of a player who has logged in. The account has what time has brought, and what they change in it
    // is saved before the answer.
    template <class Request, class Response>
    void AddForPlayer(const std::string& name,
                      std::function<void(Account& account, const Request& request, Response& response)> run) {
        operations[name] = [this, run = std::move(run)](const std::string& body, int repeatedId) {
            Request request;
            if (!Json::Read(body, request)) return Refuse("not the expected JSON");
            Response response;
            return RunForPlayer(request, repeatedId, response, TypeOf<Response>(),
                                [&](Account& account) { run(account, request, response); });
        };
    }

    // A developer's word, "NAME ID WORDS...", that changes one account. False says that the words make no sense.
    using AccountControl = std::function<bool(Account& account, const DevControls::Words& words)>;
    void AddAccountControl(const std::string& name, const std::string& usage, AccountControl change);
    DevControls& Controls() { return dev; }   // for words of other kinds

    bool Has(const std::string& name) const { return operations.contains(name); }
    // A request that is sent again names the id of its first attempt: one that was carried out already is only
    // answered again.
    std::string Run(const std::string& name, const std::string& body, int repeatedId);
    std::string Decline(const std::string& name, const std::string& body);   // in place of running it
    std::string Refuse(const char* reason, const SpecialCaseServerResponse& conditions = {}) const;

    // The last requests of an operation, oldest first: reports too are looked up here.
    const std::deque<std::string>& Received(const std::string& name) { return received[name]; }

private:
    std::string RunForPlayer(const AuthenticatedServerRequest& request, int repeatedId,
                             BaseServerResponse& response, const TypeInfo& type,
                             const std::function<void(Account& account)>& run);
    Ptr<Account> PlayerOf(const AuthenticatedServerRequest& request);   // none without a session
    void CatchUp(const Ptr<Account>& account);
    // The answer as JSON, with what stands in every one.
    template <class Response> std::string Finish(Response& response) const {
        return Finish(response, TypeOf<Response>(), {});
    }
    std::string Finish(BaseServerResponse& response, const TypeInfo& type,
                       const SpecialCaseServerResponse& conditions) const;

    const ServerClock& clock;
    AccountStore& accounts;
    DevControls& dev;
    std::map<std::string, std::function<std::string(const std::string& body, int repeatedId)>> operations;
    std::map<std::string, std::deque<std::string>> received;
};
