#include "Definitions.hpp"
#include "Records.hpp"
#include "Template.hpp"
#include "content/KivDefinition.hpp"
#include "definitions/Definitions.hpp"
#include "engine/core/Json.hpp"
#include <filesystem>
#include <set>

std::string DefinitionFile::Write() const { return Json::Write(content.get(), *type); }

std::vector<DefinitionFile> ReadDefinitions(const std::string& folder, Problems& problems) {
    std::vector<DefinitionFile> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder)) {
        if (entry.path().extension() != ".json") continue;
        const std::string path = entry.path(), name = entry.path().stem();
        const TypeInfo* type = TypeInfo::Find(name);
        if (!type || !type->make) {
            problems.push_back(path + ": the game has no class " + name);
            continue;
        }
        const std::string text = ReadWithTemplates(path, problems);
        if (text.empty()) continue;
        for (const std::string& remark : Json::Check(text, *type)) problems.push_back(path + ": " + remark);
        files.push_back({path, type, type->MakeShared()});
        Json::Read(text, files.back().content.get(), *type);
    }
    std::sort(files.begin(), files.end(), [](auto& a, auto& b) { return a.path < b.path; });
    return files;
}

static void CheckRecords(const DefinitionFile& file, Problems& problems) {
    std::set<std::pair<const TypeInfo*, int>> seen;
    ForEachRecord(file.content.get(), *file.type, [&](const void* record, const TypeInfo& type) {
        if (!type.IsA(TypeOf<KivDefinition>())) return;
        const auto& def = *static_cast<const KivDefinition*>(record);
        const std::string place = file.path + ": " + std::string(type.name) + " " + std::to_string(def.id) +
                                  " (" + def.niceName + "): ";
        if (!seen.insert({&type, def.id}).second) problems.push_back(place + "another one has this id");
        if (!def.enabled) return;
        for (const std::string& problem : def.ErrorCheck()) problems.push_back(place + problem);
    });
}

void CheckRules(const std::vector<DefinitionFile>& files, Problems& problems) {
    KivDefinition::Texts texts;
    for (const DefinitionFile& file : files) texts[std::string(file.type->name)] = file.Write();
    try {
        LoadJSONDefs(texts);
    } catch (const std::exception& error) {
        problems.push_back(error.what());
        return;
    }
    for (const DefinitionFile& file : files) CheckRecords(file, problems);
}
