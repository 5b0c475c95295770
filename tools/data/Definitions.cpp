#include "Definitions.hpp"
#include "Template.hpp"
#include "definitions/Definitions.hpp"
#include "engine/core/Json.hpp"
#include <filesystem>

Definitions::Definitions(const std::string& folder, Problems& problems) {
    KivDefinition::Texts texts;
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
}

std::map<std::string, std::string> Definitions::Write() const {
    std::map<std::string, std::string> texts;
    for (const File& file : files)
        texts[std::string(file.type->name)] = Json::Write(file.content.get(), *file.type);
    return texts;
}
