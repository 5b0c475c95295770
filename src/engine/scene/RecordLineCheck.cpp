/*
 * Reads source files as text and reports fields that are declared but not in the record of their
 * class. A line is cut into words, the class it belongs to is followed from line to line, and
 * names that end like a bound field are looked up among the recorded ones. The result is the
 * number of names that were not found.
 */
#include "engine/core/Files.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Type.hpp"
#include "engine/scene/TemplateCheck.hpp"
#include <algorithm>
#include <filesystem>
#include <sstream>

static bool IsOfName(char c) { return std::isalnum(uint8_t(c)) || c == '_'; }

// Names, and each other sign by itself.
static std::vector<std::string> Words(std::string_view line) {
    line = line.substr(0, line.find("//"));
    std::vector<std::string> words;
    for (size_t i = 0; i < line.size(); ++i) {
        if (line[i] == ' ') continue;
        // A sign joins the word before it only if both are of a name: "Ref<A_1>" gives Ref, <, A_1
        // and >.
        if (i == 0 || !IsOfName(line[i]) || !IsOfName(line[i - 1])) words.emplace_back();
        words.back() += line[i];
    }
    return words;
}

// Fields of a base are not looked at here.
static bool HasField(const TypeInfo& type, std::string_view name) {
    return std::ranges::any_of(type.fields, [&](const Field& field) { return field.name == name; });
}

// Relies on the formatter: a class begins and ends at the left margin, and its fields stand one step in.
static int CheckFile(const std::string& path) {
    int faults = 0;
    const TypeInfo* type = nullptr;
    std::string ending;   // of the bound fields in the declaration that is being read
    std::istringstream text(Files::ReadText(path));
    for (std::string line; std::getline(text, line);) {
        const auto words = Words(line);
        const bool opensClass = line.starts_with("class ") || line.starts_with("struct ");
        // A semicolon marks a mere declaration, which opens nothing.
        if (opensClass && line.find(';') == line.npos) type = TypeInfo::Find(words[1]);
        if (line.starts_with("}")) type = nullptr;
        if (!type) continue;
        // "Ref<Button> Ok_Button, No_Button;" has Button as its third word, so both names end in
        // "_Button" and are looked up. The ending outlasts the line, for declarations that go on.
        if (line.starts_with("    Ref<") && words.size() > 2) ending = "_" + words[2];
        for (const std::string& word : words) {
            if (word == ";" || word == "(") ending.clear();
            if (ending.empty() || !word.ends_with(ending) || HasField(*type, word)) continue;
            Log::Error(path + ": " + word + " is missing from the record line of " + std::string(type->name));
            ++faults;
        }
    }
    return faults;
}

int CheckRecordLines(const std::string& sourceFolder) {
    int faults = 0;
    std::error_code none;
    for (const auto& file : std::filesystem::recursive_directory_iterator(sourceFolder, none))
        if (file.path().extension() == ".hpp" || file.path().extension() == ".cpp")
            faults += CheckFile(file.path());
    return faults;
}
