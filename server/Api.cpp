#include "server/Api.hpp"
#include "server/ServerClock.hpp"

constexpr size_t KEPT_REQUESTS = 100;        // of each operation
constexpr size_t LONGEST_KEPT = 64 * 1024;   // bytes; no report is longer

std::string Api::Run(const std::string& name, const std::string& body, int repeatedId) {
    auto& kept = received[name];
    if (body.size() <= LONGEST_KEPT) kept.push_back(body);
    if (kept.size() > KEPT_REQUESTS) kept.pop_front();
    if (dev.HasCondition()) return Refuse("as asked for", dev.conditions);
    return operations[name](body, repeatedId);
}

std::string Api::Finish(BaseServerResponse& response, const TypeInfo& type,
                        const SpecialCaseServerResponse& conditions) const {
    response.serverTime = int(clock.UnixSeconds());
    response.maintenanceStartUnixTime = dev.maintenanceStart;
    response.newVersionStartUnixTime = dev.newVersionStart;
    std::string json = Json::Write(&response, type);
    json.back() = ',';   // both are objects with fields: make them one
    return json.append(Json::Write(conditions), 1);
}

std::string Api::Refuse(const char* reason, const SpecialCaseServerResponse& conditions) const {
    BaseServerResponse response;
    response.errorDesc = reason;
    return Finish(response, TypeOf<BaseServerResponse>(), conditions);
}
