/*
 * Finds names that lead nowhere, in two independent passes. CheckUses goes through the records of
 * the definitions with a UseChecker, which looks up texts, sprites, sounds, tunes and effects by a
 * field's type, by its name or by the record's number. FindMissingNames goes through C++ sources
 * and XML templates with a NameFinder, which first collects in KnownNames what can be named and
 * then compares string literals and attributes with it. Both passes gather what is missing as
 * lines of text; a catalogue that is no JSON object throws instead.
 */
#include "Uses.hpp"
#include "Definitions.hpp"
#include "Records.hpp"
#include "Texts.hpp"
#include "battle/KSpawner.hpp"
#include "content/KivDefinition.hpp"
#include "content/audio/SoundTypes.hpp"
#include "definitions/AbilityDef.hpp"
#include "engine/core/Files.hpp"
#include <cstring>
#include <filesystem>
#include <rapidjson/document.h>
#include <set>

namespace {

// What the classes ask for by the number of the record, which takes the place of #.
struct NamedByNumber {
    // Compared with the exact name of a record's type, so a derived type needs a line of its own.
    std::string_view type;
    std::vector<std::string> texts, pictures;
};
const NamedByNumber NAMED_BY_NUMBER[] = {
    {"AbilityDef", {"ui_ability_name_#", "ui_ability_desc_#"}, {}},
    {"CardDef", {"card_name_#", "card_desc_#"}, {"Icon_#"}},
    {"ArenaDef", {"arena_name_#"}, {"Arena_#", "Arena_SM_#"}},
    {"ChestDef", {"chest_name_#"}, {}},
    {"EmoteDef", {"ui_emote_name_#", "ui_emote_desc_#"}, {"Icon_#"}},
    {"EngineDef", {"engine_name_#"}, {}},
    {"IAPGoldItemDef", {"gold_item_name_#"}, {}},
    {"IAPStarShardItemDef", {"shard_bundle_name_#"}, {}},
    {"PlayerProfileIconDef", {"ui_profile_icon_name_#", "ui_profile_icon_desc_#"}, {"profileicon_#"}},
    {"SeasonDef", {"season_#_name", "season_#_desc", "season_#_chest_desc"}, {"Season_#"}},
    {"SkinDef", {"skin_name_#", "skin_desc_#"}, {"skin_#"}},
};

// Throws for anything but an object at the top, a failed parse included, so the callers can ask
// for members right away.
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

// The numbers that one list of the table of sounds gives out.
std::set<int> AudioIds(const std::string& resources, const char* list, const char* idName) {
    std::set<int> ids;
    const rapidjson::Document audio = ReadJson(resources + "/Data/AudioData.json");
    for (const auto& entry : audio[list].GetArray()) ids.insert(entry[idName].GetInt());
    return ids;
}
std::set<int> SoundIds(const std::string& resources) { return AudioIds(resources, "soundFXData", "soundId"); }

// Keeps references to what the constructor gets, so those have to outlive it. place says where the
// check is just now: Check sets it, and Miss puts it before each problem, as in "CardDef 12: there
// is no picture Icon_12".
class UseChecker {
public:
    UseChecker(const Texts& texts, const std::string& resources, const std::string& effects,
               Problems& problems)
        : texts(texts), resources(resources), effects(effects), sprites(SpriteNames(resources)),
          sounds(SoundIds(resources)), tunes(AudioIds(resources, "musicData", "musicId")),
          problems(problems) {}

    void Check(const Definitions::File& file) {
        place = file.type->name;
        ForEachRecord(file.content.get(), *file.type, [&](const void* record, const TypeInfo& type) {
            if (type.IsA(TypeOf<KivDefinition>())) {
                const int id = static_cast<const KivDefinition*>(record)->id;
                // Records that are no KivDefinition have no id to show; they keep the place of the
                // last one that had it, or the file's type at first.
                place = std::string(type.name) + " " + std::to_string(id);
                const bool isAttack = type.IsA(TypeOf<AbilityDef>()) &&   // which has no name
                                      !static_cast<const AbilityDef*>(record)->activatedFromUi;
                if (!isAttack) CheckNames(type, std::to_string(id));
            }
            ForEachField(record, type,
                         [&](const Field& field, const void* value) { CheckField(field, value); });
        });
    }

private:
    void CheckNames(const TypeInfo& type, const std::string& id) {
        for (const NamedByNumber& named : NAMED_BY_NUMBER) {
            if (named.type != type.name) continue;
            // Replaces the first # only, and a pattern without one would make replace throw. With
            // id 7, "season_#_name" becomes "season_7_name".
            const auto withId = [&](std::string name) { return name.replace(name.find('#'), 1, id); };
            for (const std::string& text : named.texts) NeedText(withId(text));
            for (const std::string& picture : named.pictures) NeedSprite(withId(picture));
        }
    }

    // Decides by the field's type first and, for texts, by the field's name. Types are compared by
    // address, which needs TypeOf to give one object for each type. A sound or tune of 0 and an
    // empty text name nothing and pass.
    void CheckField(const Field& field, const void* value) {
        if (&field.type() == &TypeOf<eSoundFXType>()) {
            const int sound = *static_cast<const int*>(value);
            if (sound && !sounds.contains(sound)) Miss("no sound", std::to_string(sound));
        }
        if (&field.type() == &TypeOf<eMusicType>()) {
            const int tune = *static_cast<const int*>(value);
            if (tune && !tunes.contains(tune)) Miss("no tune", std::to_string(tune));
        }
        // A spawn type has an effect for each side, so both names have to exist.
        if (&field.type() == &TypeOf<eSpawnType>())
            if (const auto type = *static_cast<const eSpawnType*>(value); type != eSpawnType::None)
                for (const bool blue : {true, false}) NeedEffect(KSpawner::GetPrefabName(type, blue));
        if (field.type().kind != eKind::Text) return;
        const auto& text = *static_cast<const std::string*>(value);
        if (text.empty()) return;
        // Without its first letter the ending fits both "token" and "nameToken".
        if (field.name.ends_with("oken")) NeedText(text);
        const bool isAddress = text.find_first_of("./") != text.npos;   // of a picture on the web
        if ((field.name == "icon" && !isAddress) || field.name == "iconName" ||
            field.name.starts_with("uiAbilityIcon"))
            NeedSprite(text);
        if ((field.name == "heroImage" || field.name == "heroBGImage") &&
            !Files::Exists(resources + "/../bundles/dailyrewards/" + text + ".png"))
            Miss("no picture", text);
        if ((field.name == "bgName" || field.name == "overrideTexName") &&
            !Files::Exists(resources + "/../bundles/store/" + text + ".png"))
            Miss("no picture", text);
    }

    void NeedText(const std::string& token) {
        if (!texts.Has(token)) Miss("no English text", token);
    }
    void NeedSprite(const std::string& name) {
        if (!sprites.contains(name)) Miss("no picture", name);
    }
    void NeedEffect(const std::string& name) {
        const std::string file = "/" + name + ".xml", made = resources + "/../bundles/fx";
        if (!Files::Exists(effects + file) && !Files::Exists(made + file)) Miss("no effect", name);
    }
    void Miss(const std::string& what, const std::string& name) {
        problems.push_back(place + ": there is " + what + " " + name);
    }

    const Texts& texts;
    const std::string &resources, &effects;
    const std::set<std::string> sprites;
    const std::set<int> sounds, tunes;
    Problems& problems;
    std::string place;
};

}   // namespace

void CheckUses(const Definitions& definitions, const Texts& texts, const std::string& resources,
               const std::string& effects, Problems& problems) {
    UseChecker checker(texts, resources, effects, problems);
    for (const Definitions::File& file : definitions.files) checker.Check(file);
}

namespace {

constexpr const char* EXCUSE = "// no asset";   // ends a line of code whose text only looks like such a name

// The cast is needed because isalnum is undefined for negative values, which a char can have.
// Braces belong to the name so that one with a placeholder is read whole.
bool IsPartOfName(char c) { return std::isalnum(uint8_t(c)) || std::strchr("_/{}", c); }

// Everything that is found by its name: texts, pictures, packaged files and those of bundles.
class KnownNames {
public:
    // The first word is kept with its separator: "card_name_12" gives "card_", and
    // "Data/AudioData" gives "Data/". A name with neither sign adds no first word.
    void Add(std::string name) {
        if (const size_t end = name.find_first_of("_/"); end != name.npos)
            firstWords.insert(name.substr(0, end + 1));
        names.insert(std::move(name));
    }
    // A file is known by its path below the folder without the extension, so "Data/AudioData.json"
    // becomes "Data/AudioData".
    void AddFiles(const std::string& folder) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
            if (entry.is_regular_file())
                Add(std::filesystem::relative(entry.path(), folder).replace_extension());
    }

    void AddOther(std::string name) { others.insert(std::move(name)); }   // may look like one, and is none

    bool Has(const std::string& name) const { return names.contains(name); }
    // Whether it must be such a name by its first word, and is none. Of names that are completed while the game runs
    // only the beginning is known.
    bool Lacks(std::string_view name, bool goesOn) const {
        // With only "card_name_1" known, "card_name_1" is found and "card_name_x" is lacking,
        // while "hello_all" passes, as nothing known starts with "hello_". A name that ends in a
        // separator, has an opening brace or is followed by a plus is only a beginning:
        // "card_name_" is fine as soon as one known name starts with it.
        const size_t end = name.find_first_of("_/");
        if (others.contains(std::string(name))) return false;
        if (end == name.npos || !firstWords.contains(std::string(name.substr(0, end + 1)))) return false;
        const std::string beginning(name.substr(0, name.find('{')));
        const bool isWhole =
            !goesOn && beginning.size() == name.size() && !std::strchr("_/", beginning.back());
        // In a sorted set the names with this beginning stand together, and lower_bound gives the
        // first of them; if that one does not fit, none does.
        const auto found = names.lower_bound(beginning);
        return found == names.end() || (isWhole ? *found != beginning : !found->starts_with(beginning));
    }

private:
    std::set<std::string> names, firstWords, others;
};

// Calls `found` for each name behind `before`, if what follows it is `after`.
void ForEachBetween(std::string_view text, std::string_view before, std::string_view after,
                    const std::function<void(const std::string&)>& found) {
    // The search goes on right behind `before`, which must not be empty, or it would not move on.
    // A value with other signs in it, like a blank or a dot, is skipped, and an empty value is
    // passed on as an empty name.
    for (size_t at = text.find(before); at != text.npos; at = text.find(before, at)) {
        at += before.size();
        const auto end = std::find_if_not(text.begin() + ptrdiff_t(at), text.end(), IsPartOfName);
        const auto length = size_t(end - text.begin()) - at;
        if (text.substr(at + length).starts_with(after)) found(std::string(text.substr(at, length)));
    }
}

// Looks for what the code and the templates ask for.
class NameFinder {
public:
    NameFinder(const std::string& project, const Texts& texts)
        : texts(texts), sprites(SpriteNames(project + "/build/content/resources")) {
        // All that can be named has to be in known before the first LookThrough, because Lacks
        // judges by the first words gathered here.
        for (const std::string& token : texts.Tokens()) known.Add(token);
        for (const std::string& sprite : sprites) known.Add(sprite);
        known.AddFiles(project + "/build/content/resources");
        known.AddFiles(project + "/assets/resources");   // they may not have been copied yet
        for (const auto& entry : std::filesystem::recursive_directory_iterator(project + "/assets/resources"))
            if (entry.path().extension() == ".xml")
                ForEachBetween(Files::ReadText(entry.path()), " name=\"", "\"",
                               [&](auto& name) { known.AddOther(name); });
        // Files of a bundle are known by their path inside it, without the name of the bundle.
        for (const char* bundles : {"/build/content/bundles", "/assets/bundles"})
            for (const auto& bundle : std::filesystem::directory_iterator(project + bundles))
                if (bundle.is_directory()) known.AddFiles(bundle.path());
    }

    void LookThrough(const std::string& file) {
        path = file;
        if (path.ends_with(".cpp") || path.ends_with(".hpp")) LookThroughCode(Files::ReadText(path));
        if (path.ends_with(".xml")) LookThroughTemplate(Files::ReadText(path));
    }
    void CheckCatalogues(const std::set<int>& sounds, const std::set<int>& voices) {
        // An id in either list is enough, as voices are named by the same enum.
        for (const auto& [name, id] : TypeOf<eSoundFXType>().values)
            if (id != 0 && !sounds.contains(int(id)) && !voices.contains(int(id)))
                missing.push_back("there is no sound " + std::string(name));
        // Multiples of 1000 are skipped, 0 among them: 2000 needs no effect, 2001 does.
        for (const auto& [name, id] : TypeOf<eSpawnType>().values)
            if (id % 1000 != 0 && !known.Has(std::string(name)))   // the others mark blocks
                missing.push_back("there is no effect " + std::string(name));
    }

    Problems missing;

private:
    void LookThroughCode(const std::string& text) {
        const auto isPlus = [&](size_t at) { return at != text.npos && text[at] == '+'; };
        // Each quote is tried as an opening one, closing quotes too. What stands behind a closing
        // quote, as in `"a_b", "c_d"`, is dropped once a sign comes that no name has, here the
        // comma.
        for (size_t open = text.find('"'); open != text.npos; open = text.find('"', open + 1)) {
            size_t close = open + 1;
            while (close < text.size() && IsPartOfName(text[close])) ++close;
            if (text[close] != '"') continue;
            const std::string name = text.substr(open + 1, close - open - 1);
            // Of `"card_name_" + id` the beginning can be checked, but of `id + "_big"` the
            // beginning is unknown, so it is left out. The closing parenthesis is passed over for
            // the sake of `std::string("card_name_") + id`.
            const bool isTail = isPlus(text.find_last_not_of(" \n", open - 1));
            const bool goesOn = isPlus(text.find_first_not_of(") \n", close + 1));
            // The excuse is looked for from this literal to the end of its line, so one comment
            // covers all the names on the line.
            const bool isExcused =
                text.substr(close, text.find('\n', close) - close).find(EXCUSE) != text.npos;
            if (!isTail && !isExcused && known.Lacks(name, goesOn)) Miss("text, picture or file", name);
        }
    }

    void LookThroughTemplate(const std::string& text) {
        // The attribute may be the end of a longer one: "oken" finds both `token="` and
        // `nameToken="`. But "material" does not find `materials="`, as the equals sign has to
        // follow, so both are listed below.
        const auto need = [&](const char* attribute, const char* what, const auto& isThere) {
            ForEachBetween(text, std::string(attribute) + "=\"", "\"", [&](const std::string& name) {
                // The rest is filled in by whoever uses the snippet.
                const bool isWhole = !name.empty() && name.find('{') == name.npos;
                if (isWhole && !isThere(name)) Miss(what, name);
            });
        };
        need("oken", "English text", [&](auto& name) { return texts.Has(name); });
        for (const char* attribute : {"sprite", "spriteName"})
            need(attribute, "picture", [&](auto& name) { return sprites.contains(name); });
        for (const char* attribute : {"texture", "material", "materials", "template"})
            need(attribute, "file", [&](auto& name) { return known.Has(name); });
        // Elsewhere it names a part of the template.
        if (path.find("/Arenas/") != path.npos)
            need("picture", "file", [&](auto& name) { return known.Has(name); });
    }

    void Miss(const char* what, const std::string& name) {
        missing.push_back(path + ": there is no " + what + " " + name);
    }

    const Texts& texts;
    // Kept apart from known, where a text or a file of the same name would make a missing sprite
    // pass.
    const std::set<std::string> sprites;
    KnownNames known;
    std::string path;
};

}   // namespace

Problems FindMissingNames(const std::string& project, const Texts& texts) {
    NameFinder finder(project, texts);
    for (const char* folder : {"/src", "/assets/resources", "/assets/bundles"})
        for (const auto& entry : std::filesystem::recursive_directory_iterator(project + folder))
            if (const std::string path = entry.path(); path.find("/src/engine/") == path.npos)
                finder.LookThrough(path);   // the engine knows no content
    const std::string resources = project + "/build/content/resources";
    finder.CheckCatalogues(SoundIds(resources), AudioIds(resources, "voiceData", "soundId"));
    return finder.missing;
}
