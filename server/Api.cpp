#include "server/Api.hpp"
#include "server/ServerClock.hpp"

constexpr size_t KEPT_REQUESTS = 100;   // of each operation

std::string Api::Run(const std::string& name, const std::string& body) {
    auto& kept = received[name];
    kept.push_back(body);
    if (kept.size() > KEPT_REQUESTS) kept.pop_front();
    return operations[name](body);
}

void Api::Begin(BaseServerResponse& response) const {
    response.success = true;
    response.serverTime = int(clock.UnixSeconds());
}

std::string Api::Finish(std::string json) const {
    const std::string more = Json::Write(conditions);   // both are objects with fields: make them one
    json.back() = ',';
    return json.append(more, 1);
}

std::string Api::Refuse(const char* reason) const {
    BaseServerResponse response;
    Begin(response);
    response.success = false;
    response.errorDesc = reason;
    return Finish(Json::Write(response));
}
