/*
 * Reads a JSON file and returns it as text after filling up its records from named patterns.
 * ReadWithTemplates parses the file, takes the templates out and hands each list at the top level
 * to PutIn, which finds the template that a record asks for. Complete then copies what the record
 * lacks, going down into objects and lists. What a record holds itself wins over its template.
 */
#include "Template.hpp"
#include "engine/core/Files.hpp"
#include <rapidjson/document.h>
#include <rapidjson/error/en.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

using rapidjson::Value;
using Memory = rapidjson::Document::AllocatorType;

constexpr const char* TEMPLATES = "templates";
constexpr const char* FROM = "from";

static void Complete(Value& record, const Value& pattern, Memory& memory);

// Records of a list are the same when their first values are, like the names of attributes.
static bool IsSame(const Value& a, const Value& b) {
    return a.IsObject() && b.IsObject() && a.MemberCount() > 0 && b.MemberCount() > 0 &&
           a.MemberBegin()->name == b.MemberBegin()->name && a.MemberBegin()->value == b.MemberBegin()->value;
}

// Adds the template's records that the list does not hold yet, behind its own ones. An entry
// counts as held by its first member alone and is not merged any further: with own {"name": "hp",
// "value": 5} and the template's hp 9 and speed 2, hp stays 5 and speed 2 is added.
static void CompleteList(Value& list, const Value& pattern, Memory& memory) {
    for (const Value& entry : pattern.GetArray()) {
        if (!entry.IsObject()) return;   // a list of plain values replaces the template's
        // Asked for anew at each entry, since PushBack may move the elements of the list.
        const auto held = list.GetArray();
        if (std::none_of(held.begin(), held.end(), [&](auto& mine) { return IsSame(mine, entry); }))
            list.PushBack(Value(entry, memory), memory);
    }
}

static void Complete(Value& record, const Value& pattern, Memory& memory) {
    for (const auto& member : pattern.GetObject()) {
        const auto mine = record.FindMember(member.name);
        if (mine == record.MemberEnd())
            record.AddMember(Value(member.name, memory), Value(member.value, memory), memory);
        else if (mine->value.IsObject() && member.value.IsObject())
            Complete(mine->value, member.value, memory);
        else if (mine->value.IsArray() && member.value.IsArray())
            CompleteList(mine->value, member.value, memory);
    }
}

static void PutIn(const Value& templates, Value& records, Memory& memory, const std::string& place,
                  Problems& problems) {
    for (Value& record : records.GetArray()) {
        if (!record.IsObject() || !record.HasMember(FROM)) continue;
        // Copied first, because EraseMember destroys the value that the name comes from.
        const std::string name = record[FROM].GetString();
        record.EraseMember(FROM);
        if (templates.HasMember(name.c_str()))
            Complete(record, templates[name.c_str()], memory);
        else
            problems.push_back(place + ": there is no template " + name);
    }
}

std::string ReadWithTemplates(const std::string& path, Problems& problems) {
    const std::string text = Files::ReadText(path);
    rapidjson::Document file;
    file.Parse(text.c_str());
    if (file.HasParseError() || !file.IsObject()) {
        const auto place = text.begin() + ptrdiff_t(file.GetErrorOffset());
        problems.push_back(
            path + ":" + std::to_string(std::count(text.begin(), place, '\n') + 1) + ": " +
            (file.HasParseError() ? rapidjson::GetParseError_En(file.GetParseError()) : "no object"));
        return "";
    }
    if (std::any_of(text.begin(), text.end(), [](char c) { return c < 0; }))
        problems.push_back(path + ": only ASCII arrives in the game; texts for players are in assets/texts");
    Value templates(rapidjson::kObjectType);
    // Assigning moves a value in rapidjson, while its memory stays with the file's allocator. The
    // emptied member is then erased so that it does not come out in the text.
    if (file.HasMember(TEMPLATES)) templates = file[TEMPLATES];
    file.EraseMember(TEMPLATES);
    for (auto& member : file.GetObject())
        if (member.value.IsArray())
            PutIn(templates, member.value, file.GetAllocator(), path + ": " + member.name.GetString(),
                  problems);
    rapidjson::StringBuffer whole;
    rapidjson::Writer<rapidjson::StringBuffer> writer(whole);
    file.Accept(writer);
    return whole.GetString();
}
