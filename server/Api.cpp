/*
 * Finds an operation by name, runs it on the body of a request and turns the record it fills into
 * the text of the answer. What a player asks for goes through RunForPlayer, which finds the
 * session, brings the account up to date, runs the operation and saves the outcome. While a
 * developer's condition is set, Run turns requests away before they reach their operation. Answers
 * and refusals alike leave through Finish, which stamps them with the server's time.
 */
#include "server/Api.hpp"
#include "server/ServerClock.hpp"
#include "server/accounts/AccountStore.hpp"
#include "server/accounts/PassingTime.hpp"
#include "server/accounts/SeasonOperations.hpp"

constexpr size_t KEPT_REQUESTS = 100;        // of each operation
constexpr size_t LONGEST_KEPT = 64 * 1024;   // bytes; no report is longer

void Api::AddAccountControl(const std::string& name, const std::string& usage, AccountControl change) {
    dev.Add(name, "ID " + usage, [this, change = std::move(change)](const DevControls::Words& words) {
        if (words.size() < 2) return HttpAnswer{.status = 400};
        const Ptr<Account> account = accounts.Find(DevControls::Number<uint32_t>(words[1]));
        if (!account) return HttpAnswer{.status = 404};
        CatchUp(account);
        bool understood = false;
        accounts.Together([&] {
            // The change sees the words after the name and the ID: of "NAME 7 a b" it gets "a" and
            // "b".
            understood = change(*account, {words.begin() + 2, words.end()});
            accounts.Save(account);
        });
        return HttpAnswer{.status = understood ? 200 : 400};
    });
}

Ptr<Account> Api::PlayerOf(const AuthenticatedServerRequest& request) {
    const Ptr<Account> account = accounts.FindLoggedIn(request.playerId, request.authToken);
    // The flag is read and cleared in one go, so the login news is dropped once, at the first
    // request that carries the session.
    if (account && std::exchange(account->isLoginUnheard, false)) {
        ForgetLoginNews(*account);
        accounts.Save(account);
    }
    return account;
}

std::string Api::RunForPlayer(const AuthenticatedServerRequest& request, int repeatedId,
                              BaseServerResponse& response, const TypeInfo& type,
                              const std::function<void(Account& account)>& run) {
    const Ptr<Account> account = PlayerOf(request);
    if (!account) return Refuse("no session", {.invalidSession = true});
    // The network's own copy has the same id; the game's next attempt names that of its first one.
    const int id = repeatedId != 0 ? repeatedId : request.requestId;
    // Id 0 stands for none and never counts as a repeat. If request 7 was answered and the game
    // tries again as request 8 naming 7, the id is 7 and nothing runs twice.
    if (id != 0 && id == account->answered.id) {
        // The kept answer was written before Finish, so a repeat gets the old result with the
        // present time.
        Json::Read(account->answered.answer, &response, type);
        return Finish(response, type, {});
    }
    response.success = true;
    CatchUp(account);
    accounts.Together([&] {
        run(*account);
        accounts.Save(account);
        // If the store has written nothing, no answer is kept, and a repeat runs the operation
        // anew.
        if (!accounts.HasWritten()) return;
        account->answered = {id, Json::Write(&response, type)};
        accounts.Save(account);
    });
    return Finish(response, type, {});
}

// It does not make a request one that has changed something.
void Api::CatchUp(const Ptr<Account>& account) {
    PassTime(*account, clock.UnixSeconds());
    accounts.KeepForNow(account);
}

static void Keep(std::deque<std::string>& kept, const std::string& body) {
    if (body.size() <= LONGEST_KEPT) kept.push_back(body);
    if (kept.size() > KEPT_REQUESTS) kept.pop_front();
}

std::string Api::Run(const std::string& name, const std::string& body, int repeatedId) {
    if (dev.HasCondition()) return Decline(name, body);
    // Kept before it runs, so that a request whose operation throws can still be looked up.
    Keep(received[name], body);
    // The caller has to ask Has first: an unknown name would add an empty function here, and
    // calling that throws std::bad_function_call.
    return operations[name](body, repeatedId);
}

std::string Api::Decline(const std::string& name, const std::string& body) {
    Keep(received[name], body);
    return Refuse("as asked for", dev.conditions);
}

std::string Api::Finish(BaseServerResponse& response, const TypeInfo& type,
                        const SpecialCaseServerResponse& conditions) const {
    response.serverTime = clock.UnixSeconds();
    response.maintenanceStartUnixTime = dev.maintenanceStart;
    response.newVersionStartUnixTime = dev.newVersionStart;
    std::string json = Json::Write(&response, type);
    json.back() = ',';   // both are objects with fields: make them one
    // From {"a":1} and {"b":2} comes {"a":1,"b":2}: the last brace has become the comma, and
    // copying from position 1 leaves out the second opening brace.
    return json.append(Json::Write(conditions), 1);
}

std::string Api::Refuse(const char* reason, const SpecialCaseServerResponse& conditions) const {
    BaseServerResponse response;
    response.errorDesc = reason;
    return Finish(response, TypeOf<BaseServerResponse>(), conditions);
}
