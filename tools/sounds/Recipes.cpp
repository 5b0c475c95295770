/*
 * Reads the `.sound` files of a folder into a list of sounds and a map of instruments, then tells
 * what a sound needs. Lines that begin with a space belong to the head above them; those below a
 * voice become sounds of their own. Borrowing through `as=` waits until the files are all read.
 * Descriptions and finished instruments both rest on one search for instrument names among the
 * words of `play` and `part` lines.
 */
#include "Recipes.hpp"
#include "Harmony.hpp"
#include <algorithm>
#include <filesystem>
#include <optional>
#include <sstream>

// What heroes say, in the order of their RuvududoVoiceType, and the least seconds until they say it again.
constexpr std::pair<std::string_view, float> HERO_LINES[] = {
    {"KO", 1},        {"FinalKO", 1},   {"Spawn", 1},     {"Move", 6},      {"Ability_1", 1},
    {"Ability_2", 1}, {"Ability_3", 1}, {"Attack", 5},    {"TapAttack", 6}, {"TakeDamage", 4},
    {"Victory", 1},   {"Equiped", 1},   {"MatchFound", 1}};
constexpr int FIRST_VOICE = 10000, VOICES_OF_A_LINE = 100;   // voices are numbered so, plus the hero's number

// One variant keeps the bare name; `variants=3` gives Name_1, Name_2 and Name_3, and 0 gives no
// names at all.
std::vector<std::string> Recipe::ClipNames() const {
    const int variants = int(head.Number("variants", 1));
    if (variants == 1) return {Name()};
    std::vector<std::string> names;
    for (int i = 1; i <= variants; ++i) names.push_back(Name() + '_' + std::to_string(i));
    return names;
}

std::string Recipe::Text() const {
    std::string text = head.text;
    for (const RecipeLine& line : lines) text += '\n' + line.text;
    return text;
}

Recipes::Recipes(const std::string& folder) {
    std::vector<std::string> files;
    for (const auto& entry : std::filesystem::directory_iterator(folder))
        if (entry.path().extension() == ".sound") files.push_back(entry.path().string());
    // A folder is listed in no fixed order. Sorting settles the order of `sounds`, and which of
    // two instruments with the same name supplies the head, since emplace keeps the first.
    std::ranges::sort(files);
    for (const std::string& file : files) {
        // AddLine grows `sounds` and may leave this pointing at memory that was given up. No
        // indented line uses it then, because `voice` takes those lines until another head sets
        // the pointer anew.
        Recipe* recipe = nullptr;
        std::optional<RecipeLine> voice;
        for (RecipeLine& line : ReadRecipe(file)) {
            if (line.text[0] != ' ') voice.reset();
            if (voice) {
                AddLine(*voice, line);
            } else if (line.text[0] == ' ') {
                if (!recipe) line.Fail("belongs to nothing");
                recipe->lines.push_back(std::move(line));
            } else if (line.Word(0) == "instrument") {
                const std::string name = line.Word(1);
                recipe = &instruments.emplace(name, Recipe{std::move(line), {}}).first->second;
            } else if (line.Word(0) == "tune" || line.Word(0) == "sound") {
                recipe = &sounds.emplace_back(Recipe{std::move(line), {}});
            } else if (line.Word(0) == "voice") {
                voice = std::move(line);
            } else {
                line.Fail("unknown: " + line.Word(0));
            }
        }
    }
    // Only now can a sound follow one from a later file. Chains resolve in the order of `sounds`,
    // so one that itself follows another has to come before its followers.
    for (Recipe& sound : sounds)
        if (sound.head.Has("as")) Follow(sound);
}

// "Spawn hei@0>5 ya@8>4" of the voice Isaura becomes a sound of its own, Isaura_Spawn. Lines that heroes don't have name
// their own `id=`.
void Recipes::AddLine(const RecipeLine& voice, const RecipeLine& line) {
    const auto known = std::ranges::find(HERO_LINES, line.Word(0), [](auto& known) { return known.first; });
    const bool isHeroLine = known != std::end(HERO_LINES);
    if (!isHeroLine && !line.Has("id")) line.Fail("heroes never say this: " + line.Word(0));
    // Ability_1 stands at place 4, so with `hero=7` its number is 10000 + 100 * 4 + 7 = 10407.
    // Hero numbers have to stay below 100 to keep clear of the next line's.
    const auto id = isHeroLine
                        ? FIRST_VOICE + VOICES_OF_A_LINE * (known - HERO_LINES) + int(voice.Number("hero", 0))
                        : int(line.Number("id", 0));
    std::ostringstream head;
    head << "voice " << voice.Word(1) << '_' << line.Word(0) << " id=" << id
         << " gap=" << (isHeroLine ? known->second : 0)
         << voice.text.substr(voice.text.find(' ', voice.text.find(' ') + 1));
    // The words to say start at the first space after the name, or after `id=` where a line has
    // its own number; what stands between name and `id=` is left out.
    const size_t lastOfHead = isHeroLine ? line.text.find(line.Word(0)) : line.text.find("id=");
    const std::string words = line.text.substr(std::min(line.text.find(' ', lastOfHead), line.text.size()));
    sounds.push_back({RecipeLine(head.str(), voice.place), {RecipeLine("say" + words, line.place)}});
}

// "as=OTHER": the same lines and settings, but for those that it names itself.
void Recipes::Follow(Recipe& sound) const {
    const auto other = std::ranges::find(sounds, sound.head.Text("as"), &Recipe::Name);
    if (other == sounds.end()) sound.head.Fail("no sound is called " + sound.head.Text("as"));
    const auto settings = [](const RecipeLine& head) {
        return head.text.substr(head.text.find(' ', head.text.find(' ') + 1));
    };
    sound.lines = other->lines;
    // Its own settings go last, which counts on the later of two equal ones winning: a borrowed
    // `gain=3` stays in the text before its own `gain=2`.
    sound.head =
        RecipeLine("sound " + sound.Name() + settings(other->head) + settings(sound.head), sound.head.place);
}

std::vector<const Recipe*> Recipes::InstrumentsOf(const Recipe& sound) const {
    std::vector<const Recipe*> used;
    for (const RecipeLine& line : sound.lines) {
        if (line.Word(0) != "play" && line.Word(0) != "part") continue;
        for (size_t i = 1; i < line.Count(); ++i) {
            const std::string& word = line.Word(i);
            // In `lead:harp` the name begins after the colon. Without a colon find gives npos, and
            // npos + 1 wraps to 0, so the whole word is looked up.
            const auto found = instruments.find(std::string_view(word).substr(word.find(':') + 1));
            if (found != instruments.end()) used.push_back(&found->second);
        }
    }
    return used;
}

// The text of instruments is part of it, so a change to one alters the description of the sounds
// that play it.
std::string Recipes::Describe(const Recipe& sound) const {
    std::string text = sound.Text();
    for (const Recipe* instrument : InstrumentsOf(sound)) text += '\n' + instrument->Text();
    return text;
}

Instruments Recipes::MakeInstruments(const std::vector<const Recipe*>& users) const {
    Instruments made;
    for (const Recipe* user : users)
        for (const Recipe* recipe : InstrumentsOf(*user)) {
            if (made.contains(recipe->Name())) continue;
            const RecipeLine& head = recipe->head;
            Instrument instrument(ParsePitch(head, head.Text("middle", "c5")));
            for (const RecipeLine& line : recipe->lines) instrument.Add(line);
            instrument.Calibrate();
            made.emplace(recipe->Name(), std::move(instrument));
        }
    return made;
}
