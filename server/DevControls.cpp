/*
 * Carries out one-line commands and keeps the trouble they order for later requests. Faults are
 * counted for each request name and used up by TakeFault, after which Spoil alters the finished
 * answer. Conditions have no count and stay until "condition none". Run picks the command by its
 * first word and turns what it throws into an answer, so commands may simply throw at words they
 * cannot use.
 */
#include "server/DevControls.hpp"
#include "engine/core/Json.hpp"
#include <iterator>
#include <random>
#include <sstream>

constexpr size_t HUGE_BYTES = 50 * 1024 * 1024;

// Pointers to members, so that one table serves both to set a condition by name and to ask whether
// one is set.
struct Condition {
    const char* name;
    bool SpecialCaseServerResponse::*flag;
    std::string SpecialCaseServerResponse::*detail;   // sent with it
};
static constexpr Condition CONDITIONS[] = {
    {"inMaintenance", &SpecialCaseServerResponse::inMaintenance, nullptr},
    {"highLoad", &SpecialCaseServerResponse::highLoad, nullptr},
    {"versionMismatch", &SpecialCaseServerResponse::versionMismatch,
     &SpecialCaseServerResponse::currentServerVersion},
    {"error", &SpecialCaseServerResponse::error, &SpecialCaseServerResponse::message},
    {"invalidSession", &SpecialCaseServerResponse::invalidSession, nullptr},
    {"banned", &SpecialCaseServerResponse::banned, &SpecialCaseServerResponse::bannedPlayerCode},
};

DevControls::DevControls() {
    struct Kind {
        const char* name;
        eFault fault;
        const char* does;
    };
    const Kind kinds[] = {
        {"fail", eFault::Fail, "status 500"},
        {"stall", eFault::Stall, "no answer"},
        {"cut", eFault::Cut, "half an answer"},
        {"garbage", eFault::Garbage, "noise of the same length"},
        {"empty", eFault::Empty, "an empty answer"},
        {"huge", eFault::Huge, "an answer of 50 MB"},
        {"refuse", eFault::Refuse, "not carried out, and said so"},
        {"drop", eFault::Drop, "not carried out, and the connection ends"},
    };
    for (const Kind& kind : kinds) {
        // The fault is captured by value, because the table of kinds is gone when the constructor
        // ends.
        Add(kind.name, std::string("REQUEST [TIMES]: ") + kind.does,
            [this, fault = kind.fault](const Words& words) { return SetFault(fault, words); });
    }
    Add("faults", "[none]: the requests that have yet to suffer one, or forgets them",
        [this](const Words& words) {
            if (words.size() > 1 && words[1] != "none") return HttpAnswer{.status = 400};
            // Cleared before the list is written, so "faults none" answers with an empty body.
            if (words.size() > 1) faults.clear();
            HttpAnswer answer;
            for (const auto& [request, fault] : faults) answer.body += request + ' ';
            return answer;
        });
    Add("condition", "NAME|none [DETAIL]: refuses every request, as inMaintenance or banned",
        [this](const Words& words) { return SetCondition(words); });
}

void DevControls::Add(const std::string& name, const std::string& usage, Command run) {
    // A name that is added again replaces the earlier command.
    commands[name] = {usage, std::move(run)};
}

HttpAnswer DevControls::Run(const std::string& line) {
    std::istringstream stream(line);
    // Splits at blanks, so JSON with blanks in it arrives as several words, which ReadJson joins
    // again.
    const Words words{std::istream_iterator<std::string>(stream), {}};
    // An empty line finds no command either and gets the help below.
    const auto command = words.empty() ? commands.end() : commands.find(words[0]);
    if (command != commands.end()) {
        HttpAnswer answer;
        try {
            answer = command->second.run(words);
        } catch (const std::invalid_argument& error) {
            // std::invalid_argument is a std::exception as well, so it has to be caught first to
            // become a 400 and not a 500.
            answer = {.status = 400, .body = error.what() + std::string("\n")};
        } catch (const std::exception& error) {
            answer = {.status = 500, .body = error.what()};
        }
        if (answer.status == 400) answer.body += words[0] + ' ' + command->second.usage + '\n';
        return answer;
    }
    HttpAnswer help{.status = 400};
    for (const auto& [name, entry] : commands) help.body += name + ' ' + entry.usage + '\n';
    return help;
}

void DevControls::ReadJson(const Words& words, size_t first, void* record, const TypeInfo& type) {
    std::string json;
    for (size_t i = first; i < words.size(); ++i) json += words[i] + ' ';
    // The whole text is checked before the record is touched: when this throws, the caller's
    // record is as it was.
    const auto remarks = Json::Check(json, type);
    if (!remarks.empty()) throw std::invalid_argument(remarks.front());
    Json::Read(json, record, type);
}

HttpAnswer DevControls::SetFault(eFault kind, const Words& words) {
    if (words.size() < 2 || words.size() > 3) return {.status = 400};
    // Read before the old fault is erased, so a word that is no number leaves that fault in place.
    const int times = words.size() == 3 ? Number(words[2]) : 1;
    faults.erase(words[1]);
    // A request has one fault at a time. "fail game/getServers 2" spoils the next two, and with 0
    // in place of 2 it merely takes back what was ordered. Counts in the map are thus above zero,
    // which TakeFault needs to end at exactly zero.
    if (times > 0) faults[words[1]] = {kind, times};
    return {};
}

HttpAnswer DevControls::SetCondition(const Words& words) {
    if (words.size() < 2) return {.status = 400};
    if (words[1] == "none") {
        conditions = {};
        return {};
    }
    for (const Condition& condition : CONDITIONS) {
        if (words[1] != condition.name) continue;
        // Conditions add up: a second one joins the first until "none" clears them all.
        conditions.*condition.flag = true;
        if (condition.detail && words.size() > 2) conditions.*condition.detail = words[2];
        return {};
    }
    return {.status = 400};
}

bool DevControls::HasCondition() const {
    return std::ranges::any_of(CONDITIONS, [this](auto& condition) { return conditions.*condition.flag; });
}

eFault DevControls::TakeFault(const std::string& request) {
    const auto found = faults.find(request);
    if (found == faults.end()) return eFault::None;
    // Copied first, because erasing the entry makes the iterator invalid.
    const eFault kind = found->second.kind;
    if (--found->second.times == 0) faults.erase(found);
    return kind;
}

void DevControls::Spoil(HttpAnswer& answer, eFault fault) const {
    switch (fault) {
    case eFault::None:
    case eFault::Stall: return;
    case eFault::Fail: answer = {.status = 500}; break;
    // A refusal takes effect earlier, in Server::AnswerOperation; here it gets just the note.
    case eFault::Refuse: break;
    case eFault::Drop:
    // Both end alike for the game. The difference is that a dropped request was declined before,
    // while a cut one was carried out.
    case eFault::Cut: answer.cut = true; break;
    case eFault::Garbage: {
        // Seeded with its default, so the noise is the same each time.
        std::minstd_rand noise;
        for (char& c : answer.body) c = char(noise());
        break;
    }
    case eFault::Empty: answer.body.clear(); break;
    // The size is that of the whole body: an answer of 1,000 bytes gets 52,427,800 blanks to reach
    // 52,428,800.
    case eFault::Huge: answer.body.resize(HUGE_BYTES, ' '); break;   // a text of JSON stays one
    }
    answer.note = "as asked for";
}
