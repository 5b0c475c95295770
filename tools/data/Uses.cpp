#include "Uses.hpp"
#include "Definitions.hpp"
#include "Records.hpp"
#include "Texts.hpp"
#include "battle/KSpawner.hpp"
#include "content/KivDefinition.hpp"
#include "content/audio/SoundTypes.hpp"
#include "engine/core/Files.hpp"
#include <filesystem>
#include <rapidjson/document.h>
#include <set>

namespace {

// What the classes ask for by the number of the record, which takes the place of #.
struct NamedByNumber {
    std::string_view type;
    std::vector<std::string> texts, pictures;
};
const NamedByNumber NAMED_BY_NUMBER[] = {
    {"CardDef", {"card_name_#", "card_desc_#"}, {"Icon_#"}},
    {"ArenaDef", {"arena_name_#"}, {"Arena_#", "Arena_SM_#"}},
    {"ChestDef", {"chest_name_#"}, {}},
    {"EmoteDef", {"ui_emote_name_#", "ui_emote_desc_#"}, {"Icon_#"}},
    {"EngineDef", {"engine_name_#"}, {}},
    {"PlayerProfileIconDef", {"ui_profile_icon_name_#", "ui_profile_icon_desc_#"}, {"profileicon_#"}},
    {"SeasonDef", {"season_#_name", "season_#_desc", "season_#_chest_desc"}, {"Season_#"}},
    {"SkinDef", {"skin_name_#", "skin_desc_#"}, {"skin_#"}},
};

rapidjson::Document ReadJson(const std::string& path) {
    rapidjson::Document json;
    json.Parse(Files::ReadText(path).c_str());
    if (!json.IsObject()) throw std::runtime_error(path + " is no JSON object");
    return json;
}

std::set<std::string> SpriteNames(const std::string& resources) {
    std::set<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(resources + "/Atlases"))
        if (entry.path().extension() == ".atlas") {
            const rapidjson::Document atlas = ReadJson(entry.path());
            for (const auto& sprite : atlas["sprites"].GetObject()) names.insert(sprite.name.GetString());
        }
    return names;
}

std::set<int> SoundIds(const std::string& resources) {
    std::set<int> ids;
    const rapidjson::Document audio = ReadJson(resources + "/Data/AudioData.json");
    for (const auto& sound : audio["soundFXData"].GetArray()) ids.insert(sound["soundId"].GetInt());
    return ids;
}

class UseChecker {
public:
    UseChecker(const Texts& texts, const std::string& resources, const std::string& effects,
               Problems& problems)
        : texts(texts), resources(resources), effects(effects), sprites(SpriteNames(resources)),
          sounds(SoundIds(resources)), problems(problems) {}

    void Check(const Definitions::File& file) {
        place = file.type->name;
        ForEachRecord(file.content.get(), *file.type, [&](const void* record, const TypeInfo& type) {
            if (type.IsA(TypeOf<KivDefinition>())) {
                const int id = static_cast<const KivDefinition*>(record)->id;
                place = std::string(type.name) + " " + std::to_string(id);
                CheckNames(type, std::to_string(id));
            }
            ForEachField(record, type,
                         [&](const Field& field, const void* value) { CheckField(field, value); });
        });
    }

private:
    void CheckNames(const TypeInfo& type, const std::string& id) {
        for (const NamedByNumber& named : NAMED_BY_NUMBER) {
            if (named.type != type.name) continue;
            const auto withId = [&](std::string name) { return name.replace(name.find('#'), 1, id); };
            for (const std::string& text : named.texts) NeedText(withId(text));
            for (const std::string& picture : named.pictures) NeedSprite(withId(picture));
        }
    }

    void CheckField(const Field& field, const void* value) {
        if (&field.type() == &TypeOf<eSoundFXType>()) {
            const int sound = *static_cast<const int*>(value);
            if (sound && !sounds.contains(sound)) Miss("no sound", std::to_string(sound));
        }
        if (&field.type() == &TypeOf<eSpawnType>())
            if (const auto type = *static_cast<const eSpawnType*>(value); type != eSpawnType::None)
                for (const bool blue : {true, false}) NeedEffect(KSpawner::GetPrefabName(type, blue));
        if (field.type().kind != eKind::Text) return;
        const auto& text = *static_cast<const std::string*>(value);
        if (text.empty()) return;
        if (field.name.ends_with("oken")) NeedText(text);
        if (field.name == "icon" || field.name == "iconName" || field.name.starts_with("uiAbilityIcon"))
            NeedSprite(text);
        if (field.name == "skeletonDataPath" && !Files::Exists(resources + "/" + text + ".skeleton"))
            Miss("no skeleton", text);
    }

    void NeedText(const std::string& token) {
        if (!texts.Has(token)) Miss("no English text", token);
    }
    void NeedSprite(const std::string& name) {
        if (!sprites.contains(name)) Miss("no picture", name);
    }
    void NeedEffect(const std::string& name) {
        if (!Files::Exists(effects + "/" + name + ".xml")) Miss("no effect", name);
    }
    void Miss(const std::string& what, const std::string& name) {
        problems.push_back(place + ": there is " + what + " " + name);
    }

    const Texts& texts;
    const std::string &resources, &effects;
    const std::set<std::string> sprites;
    const std::set<int> sounds;
    Problems& problems;
    std::string place;
};

}   // namespace

void CheckUses(const Definitions& definitions, const Texts& texts, const std::string& resources,
               const std::string& effects, Problems& problems) {
    UseChecker checker(texts, resources, effects, problems);
    for (const Definitions::File& file : definitions.files) checker.Check(file);
}

// Calls `found` for what stands between `before` and `after`.
static void ForEachBetween(std::string_view text, std::string_view before, std::string_view after,
                           const std::function<void(const std::string&)>& found) {
    for (size_t at = text.find(before); at != text.npos; at = text.find(before, at)) {
        at += before.size();
        const size_t end = text.find('"', at);
        if (text.substr(std::min(end, text.size())).starts_with(after))
            found(std::string(text.substr(at, end - at)));
    }
}

Problems FindMissingTexts(const std::string& project, const Texts& texts) {
    Problems missing;
    for (const char* folder : {"src", "assets/resources"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(project + "/" + folder)) {
            const std::string path = entry.path();
            const auto need = [&](const std::string& token) {
                const bool filledIn = token.empty() || token[0] == '{';   // by whoever uses the snippet
                if (!filledIn && !texts.Has(token))
                    missing.push_back(path + ": there is no English text " + token);
            };
            if (path.ends_with(".cpp")) {
                const std::string text = Files::ReadText(path);
                // Names that go on behind the quotes are built from numbers.
                ForEachBetween(text, "GetText(\"", "\")", need);
                ForEachBetween(text, "GetTextPT(\"", "\")", need);
            } else if (path.ends_with(".xml")) {
                ForEachBetween(Files::ReadText(path), "oken=\"", "\"", need);
            }
        }
    }
    return missing;
}
