/*
 * Rewrites definition texts so that lists of dated records come again around the current day.
 * WriteDates works out the page of the day, parses each file that a cycle names, and has
 * WriteRounds replace the list by copies for the rounds that touch the page before, this page and
 * the next. Round makes one such copy, with its dates moved and its ids raised. The texts are
 * replaced only after every cycle has succeeded, so an exception leaves them as they were.
 */
#include "definitions/Calendar.hpp"
#include "core/Formatted.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/NewsDef.hpp"
#include "engine/core/Json.hpp"
#include "engine/core/Record.hpp"
#include <cmath>
#include <map>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

KV_RECORD(CalendarCycle, void, file, list, days, firstId, idStep, namedBy)
KV_RECORD(Calendar, void, begins, pageDays, cycles)

using rapidjson::Value;

constexpr int64_t DAY = 86400;       // seconds
constexpr size_t DAY_LETTERS = 10;   // 2026-01-31

namespace {

// Makes the records of one round out of those of the first.
struct Round {
    const std::vector<CalendarCycle>& cycles;
    const CalendarCycle& cycle;
    int number;   // from 0 on
    TimeSpan later;
    rapidjson::Document::AllocatorType& memory;

    // Works on a deep copy, because the same first record is the pattern for all later rounds too.
    Value Of(const Value& first) const {
        Value record(first, memory);
        if (record.HasMember("id")) Raise(record["id"], cycle);
        Move(record);
        return record;
    }

private:
    // Walks through nested arrays and objects, so dates and named ids are found at any depth. An
    // object with year, month and day is moved as one date and not searched further. Other values
    // stay.
    void Move(Value& value) const {
        if (value.IsString()) MoveText(value);
        if (value.IsArray())
            for (Value& entry : value.GetArray()) Move(entry);
        if (!value.IsObject()) return;
        if (value.HasMember("year") && value.HasMember("month") && value.HasMember("day"))
            return MoveParts(value);
        for (auto& field : value.GetObject()) {
            // A field can name a record of another list in the same file. It rises by the idStep
            // of that list's cycle, but by the round number of this one.
            for (const CalendarCycle& named : cycles)
                if (named.file == cycle.file && std::ranges::count(named.namedBy, field.name.GetString()))
                    Raise(field.value, named);
            Move(field.value);
        }
    }

    void MoveText(Value& value) const {
        const std::string text = value.GetString(), day = text.substr(0, DAY_LETTERS);
        if (!IsDay(text) && !IsDate(text)) return;
        // Only the day is replaced, and what follows it in the text is kept. Seven days after
        // 2026-01-31 gives 2026-02-07.
        const std::string moved = (ReadDate(day, 0) + later).ToText().substr(0, DAY_LETTERS);
        value.SetString((moved + text.substr(DAY_LETTERS)).c_str(), memory);
    }

    void MoveParts(Value& date) const {
        const SerializableDateTime first{date["year"].GetInt(), Month(date["month"].GetInt()),
                                         date["day"].GetInt()};
        if (!first.Valid()) return;
        // stoi stops at the first character that is no digit, so 2026-02-07 gives 2026 from the
        // start, 2 from position 5 and 7 from position 8.
        const std::string moved = (first.ToDateTime() + later).ToText();
        date["year"] = std::stoi(moved);
        date["month"] = std::stoi(moved.substr(5));
        date["day"] = std::stoi(moved.substr(8));
    }

    // A number that players see is a text.
    void Raise(Value& id, const CalendarCycle& of) const {
        const int first = id.IsString() ? std::atoi(id.GetString()) : id.IsInt() ? id.GetInt() : -1;
        if (first < of.firstId) return;
        // With firstId 100 and idStep 50, id 120 becomes 220 in round 2, while 99 stays 99 in
        // every round.
        const int raised = first + number * of.idStep;
        if (id.IsString())
            id.SetString(std::to_string(raised).c_str(), memory);
        else
            id = raised;
    }
};

}   // namespace

// Records without an id repeat in all rounds. Otherwise the id must be below firstId + idStep:
// with 100 and 50, a record 150 would clash with record 100 in round 1, so it throws.
static bool Repeats(const Value& record, const CalendarCycle& cycle) {
    if (!record.HasMember("id")) return true;
    const int id = record["id"].GetInt(), end = cycle.firstId + cycle.idStep;
    if (id >= end)
        throw std::runtime_error(
            Formatted("{0}: {1} {2}: the calendar needs ids from {3} on for later rounds", cycle.file,
                      cycle.list, id, end));
    return id >= cycle.firstId;
}

static void WriteRounds(const Calendar& calendar, const CalendarCycle& cycle, int page,
                        rapidjson::Document& file) {
    const auto list = file.FindMember(cycle.list.c_str());
    if (list == file.MemberEnd() || !list->value.IsArray())
        throw std::runtime_error(Formatted("Calendar: {0} has no list {1}", cycle.file, cycle.list));

    // A clock that stands before the first page finds that one, moved back.
    const int pagesBack = std::min(page, 0), pageStart = (page - pagesBack) * calendar.pageDays;
    const int days = cycle.days > 0 ? cycle.days : calendar.pageDays;
    // Pages of 28 days and rounds of 7 put page 2 at day 56. The three pages span days 28 to 111,
    // which are rounds 4 to 15. Before page 1 there is nothing to show, hence the max with 0.
    const int first = std::max(pageStart - calendar.pageDays, 0) / days;
    const int last = (pageStart + 2 * calendar.pageDays - 1) / days;

    auto& memory = file.GetAllocator();
    Value records(rapidjson::kArrayType);
    for (int number = first; number <= last; ++number) {
        // For page -1 the rounds are those of page 0, and pagesBack takes one page off their
        // dates.
        const TimeSpan later = TimeSpan::FromSeconds(DAY * (number * days + pagesBack * calendar.pageDays));
        const Round round{calendar.cycles, cycle, number, later, memory};
        for (const Value& record : list->value.GetArray()) {
            if (Repeats(record, cycle))
                records.PushBack(round.Of(record), memory);
            else if (number == first)
                records.PushBack(Value(record, memory), memory);
        }
    }
    // Assigned after the loop, which still reads the first records from the old list. RapidJSON
    // moves the array here instead of copying it.
    list->value = records;
}

// Extracting removes the entry from the texts. Without one, the calendar has no cycles and
// WriteDates changes nothing.
Calendar Calendar::TakeFrom(KivDefinition::Texts& texts) {
    Calendar calendar;
    if (const auto text = texts.extract("Calendar")) Json::Read(text.mapped(), calendar);
    return calendar;
}

int Calendar::PageOf(DateTime time) const {
    // floor rounds down below zero as well: half a day before the beginning is page -1, where a
    // plain cast would give 0.
    return pageDays > 0 ? int(std::floor((time - ReadDate(begins, 0)).TotalDays() / pageDays)) : 0;
}

void Calendar::WriteDates(KivDefinition::Texts& texts, DateTime now) const {
    std::map<std::string, rapidjson::Document> files;
    for (const CalendarCycle& cycle : cycles) {
        if (!texts.contains(cycle.file)) continue;
        rapidjson::Document& file = files[cycle.file];
        // Cycles of the same file share one document, so a second one adds to the changes of the
        // first. Only a new entry is null and gets parsed. A text that fails to parse leaves it
        // null, and the next line throws.
        if (file.IsNull()) file.Parse(texts[cycle.file].c_str());
        if (!file.IsObject()) throw std::runtime_error(cycle.file + " is no JSON object");
        WriteRounds(*this, cycle, PageOf(now), file);
    }
    for (const auto& [name, file] : files) {
        rapidjson::StringBuffer text;
        rapidjson::Writer<rapidjson::StringBuffer> writer(text);
        file.Accept(writer);
        texts[name] = text.GetString();
    }
}
