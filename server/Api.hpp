#pragma once
#include "account/ApiRecords.hpp"
#include "engine/core/Json.hpp"
#include <deque>
#include <functional>
#include <map>
#include <string>

class ServerClock;

// The operations of the account server by name. An operation gets its request's record and fills its
// answer's.
class Api {
public:
    Api(const ServerClock& clock, const SpecialCaseServerResponse& conditions)
        : clock(clock), conditions(conditions) {}

    template <class Request, class Response>
    void Add(const std::string& name, std::function<void(const Request& request, Response& response)> run) {
        operations[name] = [this, run = std::move(run)](const std::string& body) {
            Request request;
            Response response;
            if (!Json::Read(body, request)) return Refuse("not the expected JSON");
            Begin(response);
            run(request, response);
            return Finish(Json::Write(response));
        };
    }

    bool Has(const std::string& name) const { return operations.contains(name); }
    std::string Run(const std::string& name, const std::string& body);

    // The last requests of an operation, oldest first: reports too are looked up here.
    const std::deque<std::string>& Received(const std::string& name) { return received[name]; }

private:
    void Begin(BaseServerResponse& response) const;
    std::string Finish(std::string json) const;   // adds the conditions
    std::string Refuse(const char* reason) const;

    const ServerClock& clock;
    const SpecialCaseServerResponse& conditions;
    std::map<std::string, std::function<std::string(const std::string& body)>> operations;
    std::map<std::string, std::deque<std::string>> received;
};
