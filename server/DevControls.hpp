#pragma once
#include "account/records/ApiRecords.hpp"
#include "engine/core/TypeText.hpp"
#include "server/http/HttpMessage.hpp"
#include <functional>
#include <map>
#include <stdexcept>

enum class eFault { None, Fail, Stall, Cut, Garbage, Empty, Huge, Refuse, Drop };

// What a developer or a test wants from the server, in plain words: "fail game/getServers 2". Other parts of
// the server add words of their own.
class DevControls {
public:
    using Words = std::vector<std::string>;
    using Command = std::function<HttpAnswer(const Words& words)>;   // the first word is the command's name

    DevControls();

    void Add(const std::string& name, const std::string& usage, Command run);
    HttpAnswer Run(const std::string& line);   // what a command cannot use is answered with its usage

    // For commands: words that are no such thing throw std::invalid_argument.
    template <class T = int> static T Number(const std::string& word) {
        T number{};
        if (!ParseValue(word, number)) throw std::invalid_argument(word + " is no number");
        return number;
    }
    template <class T> static void ReadJson(const Words& words, size_t first, T& record) {
        ReadJson(words, first, &record, TypeOf<T>());
    }

    static constexpr const char* ANY_OPERATION = "*";
    eFault TakeFault(const std::string& request);   // what this request has to suffer, once
    void Spoil(HttpAnswer& answer, eFault fault) const;

    bool HasCondition() const;   // then every request is refused with them
    SpecialCaseServerResponse conditions;
    int64_t maintenanceStart = -1, newVersionStart = -1;   // unix seconds, -1: none planned

private:
    struct Fault {
        eFault kind;
        int times;
    };
    struct Entry {
        std::string usage;
        Command run;
    };
    static void ReadJson(const Words& words, size_t first, void* record, const TypeInfo& type);
    HttpAnswer SetFault(eFault kind, const Words& words);
    HttpAnswer SetCondition(const Words& words);

    std::map<std::string, Entry> commands;
    std::map<std::string, Fault> faults;   // by request
};
