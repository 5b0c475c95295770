#include "server/Api.hpp"
#include "server/ServerClock.hpp"

constexpr size_t KEPT_REQUESTS = 100;   // of each operation

std::string Api::Run(const std::string& name, const std::string& body) {
    auto& kept = received[name];
    kept.push_back(body);
    if (kept.size() > KEPT_REQUESTS) kept.pop_front();
    return operations[name](body);
}

Ptr<Account> Api::FindPlayer(const AuthenticatedServerRequest& request) {
    const Ptr<Account> account = accounts.Find(request.playerId);
    const bool isTheirs =
        account && !request.authToken.empty() && account->player.authToken == request.authToken;
    return isTheirs ? account : nullptr;
}

void Api::Begin(BaseServerResponse& response) const {
    response.success = true;
    response.serverTime = int(clock.UnixSeconds());
    response.maintenanceStartUnixTime = dev.maintenanceStart;
    response.newVersionStartUnixTime = dev.newVersionStart;
}

std::string Api::Finish(std::string json, const SpecialCaseServerResponse& special) const {
    const std::string more = Json::Write(special);   // both are objects with fields: make them one
    json.back() = ',';
    return json.append(more, 1);
}

std::string Api::Refuse(const char* reason) const {
    BaseServerResponse response;
    Begin(response);
    response.success = false;
    response.errorDesc = reason;
    return Finish(Json::Write(response), dev.conditions);
}

std::string Api::EndSession() const {
    BaseServerResponse response;
    Begin(response);
    response.success = false;
    SpecialCaseServerResponse special = dev.conditions;
    special.invalidSession = true;
    return Finish(Json::Write(response), special);
}
