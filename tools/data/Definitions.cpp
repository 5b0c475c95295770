/*
 * Turns a folder of JSON texts into typed objects, one for each file, under the type that has the
 * file's name. Templates are filled in first, then the texts are checked together, and objects are
 * made when nothing was found. Write gives the objects back as JSON, which CheckRounds puts
 * through the same check with the calendar's dates written in.
 */
#include "Definitions.hpp"
#include "Template.hpp"
#include "definitions/Calendar.hpp"
#include "definitions/DefinitionDate.hpp"
#include "definitions/Definitions.hpp"
#include "engine/core/Json.hpp"
#include <filesystem>

Definitions::Definitions(const std::string& folder, Problems& problems) {
    KivDefinition::Texts texts;
    // Kept apart from `problems`, so that what the caller had gathered before does not stop the
    // loading.
    Problems found;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".json")
            texts[entry.path().stem()] = ReadWithTemplates(entry.path(), found);
    if (found.empty()) found = CheckDefinitions(texts);
    problems.insert(problems.end(), found.begin(), found.end());
    if (!found.empty()) return;
    for (const auto& [name, text] : texts) {
        const TypeInfo& type = *TypeInfo::Find(name);
        files.push_back({&type, type.MakeShared()});
        Json::Read(text, files.back().content.get(), type);
    }
    if (texts.contains("Calendar")) CheckRounds(problems);
}

std::map<std::string, std::string> Definitions::Write() const {
    std::map<std::string, std::string> texts;
    for (const File& file : files)
        texts[std::string(file.type->name)] = Json::Write(file.content.get(), *file.type);
    return texts;
}

// Rounds may get into each other's way where the first one alone is fine.
void Definitions::CheckRounds(Problems& problems) const {
    const auto written = Write();
    KivDefinition::Texts texts(written.begin(), written.end());
    const Calendar calendar = Calendar::TakeFrom(texts);
    calendar.WriteDates(texts, ReadDate(calendar.begins, 0));
    for (const std::string& problem : CheckDefinitions(texts))
        problems.push_back("With the calendar's later rounds: " + problem);
}
