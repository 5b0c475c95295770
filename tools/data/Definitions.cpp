#include "Definitions.hpp"
#include "engine/core/Files.hpp"
#include <filesystem>
#include <rapidjson/document.h>
#include <rapidjson/error/en.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>
#include <set>

using rapidjson::Value;
using Memory = rapidjson::Document::AllocatorType;

constexpr const char* TEMPLATES = "templates";
constexpr const char* FROM = "from";

static void Complete(Value& value, const Value& pattern, Memory& memory);

// Records of a list are the same when their first values are, like the names of attributes.
static bool IsSame(const Value& a, const Value& b) {
    return a.IsObject() && b.IsObject() && a.MemberCount() > 0 && b.MemberCount() > 0 &&
           a.MemberBegin()->name == b.MemberBegin()->name && a.MemberBegin()->value == b.MemberBegin()->value;
}

static void CompleteList(Value& list, const Value& pattern, Memory& memory) {
    for (const Value& entry : pattern.GetArray()) {
        if (!entry.IsObject()) return;   // a list of plain values replaces the template's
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

namespace {

class DefinitionFile {
public:
    DefinitionFile(std::string path, Problems& problems) : path(std::move(path)), problems(problems) {}

    std::string Read() {
        const std::string text = Files::ReadText(path);
        file.Parse(text.c_str());
        if (file.HasParseError()) {
            const auto place = text.begin() + ptrdiff_t(file.GetErrorOffset());
            return Refuse("line " + std::to_string(std::count(text.begin(), place, '\n') + 1),
                          rapidjson::GetParseError_En(file.GetParseError()));
        }
        if (!file.IsObject()) return Refuse("line 1", "a file is one object");
        if (std::any_of(text.begin(), text.end(), [](char c) { return c < 0; }))
            Refuse("whole file", "only ASCII arrives in the game; texts for players are in assets/texts");
        FillFromTemplates();
        for (const auto& member : file.GetObject())
            if (member.value.IsArray()) CheckIds(member.name.GetString(), member.value);
        rapidjson::StringBuffer compact;
        rapidjson::Writer<rapidjson::StringBuffer> writer(compact);
        file.Accept(writer);
        return compact.GetString();
    }

private:
    std::string Refuse(const std::string& place, const std::string& why) {
        problems.push_back(path + ": " + place + ": " + why);
        return "";
    }

    void FillFromTemplates() {
        Value templates(rapidjson::kObjectType);
        if (file.HasMember(TEMPLATES)) templates = file[TEMPLATES];
        file.EraseMember(TEMPLATES);
        for (auto& member : file.GetObject()) {
            if (!member.value.IsArray()) continue;
            for (Value& record : member.value.GetArray()) {
                if (!record.IsObject() || !record.HasMember(FROM)) continue;
                const std::string name = record[FROM].GetString();
                record.EraseMember(FROM);
                if (templates.HasMember(name.c_str()))
                    Complete(record, templates[name.c_str()], file.GetAllocator());
                else
                    Refuse(member.name.GetString(), "there is no template " + name);
            }
        }
    }

    void CheckIds(const std::string& list, const Value& records) {
        std::set<int> seen;
        for (const Value& record : records.GetArray()) {
            if (!record.IsObject() || !record.HasMember("id")) continue;
            const int id = record["id"].GetInt();
            if (!seen.insert(id).second) Refuse(list, "two records with id " + std::to_string(id));
        }
    }

    std::string path;
    Problems& problems;
    rapidjson::Document file;
};

}   // namespace

std::map<std::string, std::string> ReadDefinitions(const std::string& folder, Problems& problems) {
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".json")
            files[entry.path().stem()] = DefinitionFile(entry.path(), problems).Read();
    return files;
}
