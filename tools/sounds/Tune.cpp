#include "Tune.hpp"
#include "Filters.hpp"
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <numeric>
#include <optional>
#include <random>
#include <sstream>

static std::vector<std::string> Split(const std::string& text, char at) {
    std::vector<std::string> parts;
    std::istringstream in(text);
    for (std::string part; std::getline(in, part, at);) parts.push_back(part);
    return parts;
}

// Reads a letter with its # or b from the front of the name.
static std::optional<int> TakePitchClass(std::string_view& name) {
    constexpr int CLASSES[] = {9, 11, 0, 2, 4, 5, 7};
    if (name.empty()) return {};
    const int letter = std::tolower(name[0]) - 'a';
    if (letter < 0 || letter > 6) return {};
    int value = CLASSES[letter];
    name.remove_prefix(1);
    for (; !name.empty() && (name[0] == '#' || name[0] == 'b'); name.remove_prefix(1))
        value += name[0] == '#' ? 1 : -1;
    return value;
}

float ParsePitch(const RecipeLine& line, std::string_view name) {
    std::string_view rest = name;
    const auto pitchClass = TakePitchClass(rest);
    if (!pitchClass || rest.size() != 1 || !std::isdigit(rest[0]))
        line.Fail("not a note: " + std::string(name));
    return float(*pitchClass + 12 * (rest[0] - '0' + 1));
}

// The notes that belong to a key.
struct Key {
    explicit Key(const RecipeLine& line) {
        const std::string name = line.Text("key", "C");
        std::string_view rest = name;
        const auto root = TakePitchClass(rest);
        if (!root) line.Fail("no key: " + name);
        constexpr int MAJOR[] = {0, 2, 4, 5, 7, 9, 11}, MINOR[] = {0, 2, 3, 5, 7, 8, 10},
                      DORIAN[] = {0, 2, 3, 5, 7, 9, 10};
        for (int i = 0; i < 7; ++i)
            holds[size_t(*root + 12 +
                         (rest == "m"        ? MINOR
                          : rest == "dorian" ? DORIAN
                                             : MAJOR)[i]) %
                  12] = true;
    }
    std::array<bool, 12> holds{};
};

struct Chord {
    int root = 0, bass = 0;
    std::vector<int> tones;   // half tones above the root: first, third, fifth and perhaps seventh

    Chord(const RecipeLine& line, const std::string& name) {
        static const std::map<std::string, std::vector<int>, std::less<>> KINDS{
            {"", {0, 4, 7}},       {"m", {0, 3, 7}},       {"7", {0, 4, 7, 10}},    {"maj7", {0, 4, 7, 11}},
            {"m7", {0, 3, 7, 10}}, {"sus4", {0, 5, 7}},    {"sus2", {0, 2, 7}},     {"5", {0, 7, 7}},
            {"dim", {0, 3, 6}},    {"dim7", {0, 3, 6, 9}}, {"m7b5", {0, 3, 6, 10}}, {"6", {0, 4, 7, 9}},
            {"m6", {0, 3, 7, 9}},  {"aug", {0, 4, 8}},     {"add9", {0, 4, 7, 14}}, {"7sus4", {0, 5, 7, 10}},
            {"m9", {0, 3, 7, 14}}};
        const size_t slash = name.find('/');
        std::string_view rest = std::string_view(name).substr(0, slash);
        const auto first = TakePitchClass(rest);
        const auto kind = KINDS.find(rest);
        if (!first || kind == KINDS.end()) line.Fail("no chord: " + name);
        root = bass = *first;
        tones = kind->second;
        if (slash == std::string::npos) return;
        rest = std::string_view(name).substr(slash + 1);
        const auto low = TakePitchClass(rest);
        if (!low || !rest.empty()) line.Fail("no chord: " + name);
        bass = *low;
    }

    // The lowest such pitch that is not below `from`.
    static int Above(int pitchClass, int from) { return from + ((pitchClass - from) % 12 + 12) % 12; }

    int Degree(int degree, int from, const Key& key) const {
        const int octave = (degree - 1) / 7, step = (degree - 1) % 7;
        const int start = Above(root, from) + 12 * octave;
        if (step % 2 == 0 && size_t(step / 2) < tones.size()) return start + tones[size_t(step / 2)];
        constexpr int USUAL[] = {0, 2, 4, 5, 7, 9, 10}, OTHER[] = {0, 1, 3, 6, 8, 8, 11};
        const bool usual = key.holds[size_t(root + 24 + USUAL[step]) % 12];
        return start + (usual ? USUAL : OTHER)[step];
    }
};

struct Part {
    const Instrument* instrument = nullptr;         // none for a kit
    std::map<std::string, const Instrument*> kit;   // drums by the name in the pattern
    RecipeLine line;
    float level;
    int from;   // chord tones lie at or above this pitch
    struct Played {
        double time;   // seconds
        const Instrument* instrument;
        Note note;
    };
    std::vector<Played> notes;

    Part(const RecipeLine& partLine, const Instruments& instruments) : line(partLine) {
        const auto find = [&](const std::string& name) {
            const auto found = instruments.find(name);
            if (found == instruments.end()) line.Fail("no instrument is called " + name);
            return &found->second;
        };
        level = FromDecibels(line.Number("level", 0));
        from = int(ParsePitch(line, line.Text("from", "c4")));
        if (line.Word(2) != "kit") {
            instrument = find(line.Word(2));
            return;
        }
        for (size_t i = 3; i < line.Count(); ++i) {   // k:Kick
            const auto drum = Split(line.Word(i), ':');
            if (drum.size() != 2) line.Fail("a drum is LETTER:INSTRUMENT");
            kit[drum[0]] = find(drum[1]);
        }
    }
};

// What sounds between two moments of a bar, both as shares of it.
struct Event {
    double start, end;
    std::string what;   // empty = a rest
};

// One bar of a pattern: its words share the bar equally, and those in [brackets] share one word's time.
class Bar {
public:
    Bar(const RecipeLine& line, std::string_view text) : line(line), text(text) {
        Read(0, 1);
        if (!this->text.empty()) line.Fail("too many ] in this bar");
    }
    std::vector<Event> events;

private:
    struct Word {
        std::string_view text;
        bool group;
    };
    std::vector<Word> TakeWords() {
        std::vector<Word> words;
        size_t i = 0;
        while (i < text.size()) {
            if (text[i] == ' ') {
                ++i;
                continue;
            }
            size_t end = i;
            if (text[i] == '[') {
                for (int depth = 0; end < text.size();) {
                    depth += text[end] == '[' ? 1 : text[end] == ']' ? -1 : 0;
                    ++end;
                    if (depth == 0) break;
                }
                words.push_back({text.substr(i + 1, end - i - 2), true});
            } else {
                end = std::min(text.find_first_of(" [", i), text.size());
                words.push_back({text.substr(i, end - i), false});
            }
            i = end;
        }
        text = {};
        return words;
    }
    void Read(double start, double end) {
        const std::vector<Word> words = TakeWords();
        const double share = (end - start) / double(std::max<size_t>(words.size(), 1));
        for (size_t i = 0; i < words.size(); ++i) {
            const double from = start + share * double(i), to = from + share;
            if (words[i].group) {
                text = words[i].text;
                Read(from, to);
            } else if (words[i].text == "-") {
                if (events.empty()) line.Fail("nothing to hold at the start of a bar");
                events.back().end = to;
            } else {
                events.push_back({from, to, words[i].text == "." ? "" : std::string(words[i].text)});
            }
        }
    }

    const RecipeLine& line;
    std::string_view text;
};

struct Section {
    std::vector<std::vector<Chord>> chords;   // of each bar; several share it equally
    struct Pattern {
        std::vector<std::vector<Event>> bars;
        const RecipeLine* line = nullptr;
        float growFrom = 1, growTo = 1;
    };
    std::map<std::string, Pattern> patterns;   // by part
};

class Player {
public:
    Player(const RecipeLine& head, const std::vector<RecipeLine>& lines, const Instruments& instruments)
        : head(head), key(head), barSeconds(60 / head.Number("tempo", 120) * head.Number("beats", 4)),
          beats(head.Number("beats", 4)), swing(head.Number("swing", 0)) {
        Section* section = nullptr;
        for (const RecipeLine& line : lines) {
            if (line.Word(0) == "part") {
                parts.emplace(line.Word(1), Part(line, instruments));
            } else if (line.Word(0) == "section") {
                section = &sections[line.Word(1)];
                for (size_t i = 2; i < line.Count(); ++i) {
                    std::vector<Chord>& bar = section->chords.emplace_back();
                    for (const std::string& name : Split(line.Word(i), ',')) bar.emplace_back(line, name);
                }
            } else {
                if (!section || !parts.contains(line.Word(0))) line.Fail("no part is called " + line.Word(0));
                ReadPattern(line, section->patterns[line.Word(0)]);
            }
        }
    }

    Sound Play(bool report) {
        double time = 0;
        for (const std::string& name : Split(head.Text("play", "A"), ',')) {
            const auto section = sections.find(name);
            if (section == sections.end()) head.Fail("no section is called " + name);
            for (const auto& [part, pattern] : section->second.patterns)
                PlayPattern(section->second, pattern, parts.at(part), time);
            time += barSeconds * double(section->second.chords.size());
        }
        return Mix(size_t(std::lround(time * RATE)), report);
    }

private:
    static void ReadPattern(const RecipeLine& line, Section::Pattern& pattern) {
        pattern.line = &line;
        if (const std::vector<float> grow = line.Numbers("grow"); grow.size() == 2)
            pattern.growFrom = grow[0], pattern.growTo = grow[1];
        std::string text;
        for (size_t i = 1; i < line.Count(); ++i) text += line.Word(i) + ' ';
        for (const std::string& bar : Split(text, '|')) {
            if (bar.find_first_not_of(' ') == std::string::npos) continue;
            if (bar.find('%') != std::string::npos) {   // the bar before it once more
                if (pattern.bars.empty()) line.Fail("nothing to repeat");
                pattern.bars.push_back(pattern.bars.back());
            } else {
                pattern.bars.push_back(Bar(line, bar).events);
            }
        }
    }

    // Swing makes the second half of each beat come late.
    double Swung(double share) const {
        const double beat = share * beats, whole = std::floor(beat + 1e-6), rest = beat - whole,
                     middle = 0.5 + swing / 2;
        return (whole + (rest < 0.5 ? rest * middle / 0.5 : middle + (rest - 0.5) * (1 - middle) / 0.5)) /
               beats;
    }

    void PlayPattern(const Section& section, const Section::Pattern& pattern, Part& part, double time) {
        const size_t count = section.chords.size();
        const float loose = part.line.Number("loose", 4) / 1000;   // seconds
        const float hold = part.line.Number("hold", 0.95f);        // share of its time that a note is held
        for (size_t bar = 0; bar < count; ++bar) {
            const std::vector<Chord>& chords = section.chords[bar];
            for (const Event& event : pattern.bars[bar % pattern.bars.size()]) {
                if (event.what.empty()) continue;
                const Chord& chord =
                    chords[std::min(size_t(event.start * double(chords.size()) + 1e-6), chords.size() - 1)];
                const double start = Swung(event.start), end = Swung(event.end);
                const float progress = (float(bar) + float(event.start)) / float(count);
                const double beat = event.start * beats;
                const float stress = event.start < 0.01                         ? 0.06f
                                     : std::abs(beat - std::round(beat)) < 0.01 ? 0.0f
                                                                                : -0.07f;
                Note note;
                note.length = float((end - start) * barSeconds) * hold;
                note.strength = (0.78f + stress + 0.04f * Chance()) *
                                std::lerp(pattern.growFrom, pattern.growTo, progress);
                Play(part, *pattern.line, chord, event.what, note,
                     std::max(0.0, time + (double(bar) + start) * barSeconds + loose * Chance()));
            }
        }
    }

    void Play(Part& part, const RecipeLine& line, const Chord& chord, const std::string& what, Note note,
              double time) {
        const float strum = part.line.Number("strum", 0);   // seconds from one note of a chord to the next
        double at = time;
        for (std::string word : Split(what, '+')) {
            Note one = note;
            int octaves = 0;
            for (; word.size() > 1 && std::string_view("!?<>'").find(word.back()) != std::string_view::npos;
                 word.pop_back()) {
                const char mark = word.back();
                if (mark == '!') one.strength *= 1.22f;
                if (mark == '?') one.strength *= 0.7f;
                if (mark == '\'') one.length *= 0.45f;
                if (mark == '>') ++octaves;
                if (mark == '<') --octaves;
            }
            const auto add = [&](const Instrument* instrument, int pitch) {
                one.pitch = float(pitch + 12 * octaves);
                one.seed = uint32_t(random());
                one.strength = std::clamp(one.strength, 0.05f, 1.0f);
                part.notes.push_back({at, instrument, one});
                at += strum;
            };
            if (!part.instrument) {
                const auto drum = part.kit.find(word);
                if (drum == part.kit.end()) line.Fail("no drum is called " + word);
                add(drum->second, 60);
            } else if (word == "*") {
                std::vector<int> pitches;
                for (const int tone : chord.tones)
                    pitches.push_back(Chord::Above(chord.root + tone, part.from));
                std::ranges::sort(pitches);
                pitches.erase(std::ranges::unique(pitches).begin(), pitches.end());
                for (const int pitch : pitches) add(part.instrument, pitch);
            } else if (std::isdigit(word[0])) {
                const int degree = std::stoi(word);
                add(part.instrument, degree == 1 && part.line.Has("bass")
                                         ? Chord::Above(chord.bass, part.from)
                                         : chord.Degree(degree, part.from, key));
            } else {
                add(part.instrument, int(ParsePitch(line, word)));
            }
        }
    }

    Sound Mix(size_t length, bool report) {
        Sound mix(length), send(length);
        for (auto& [name, part] : parts) {
            Sound track(length);
            for (const Part::Played& played : part.notes)
                played.instrument->Play(played.note, track, size_t(played.time * RATE));
            if (const float high = part.line.Number("high", 0); high > 0)
                for (auto* side : {&track.left, &track.right}) Biquad::HighPass(high).Run(*side);
            if (const float low = part.line.Number("low", 0); low > 0)
                for (auto* side : {&track.left, &track.right}) Biquad::LowPass(low).Run(*side);
            const float pan = part.line.Number("pan", 0);
            const float left = part.level * std::min(1.0f, 1 - pan),
                        right = part.level * std::min(1.0f, 1 + pan);
            if (const std::vector<float> echo = part.line.Numbers("echo"); echo.size() == 2)
                AddEcho(track, echo[0], echo[1]);
            mix.Add(track, 0, left, right);
            if (report) {
                track.Scale(part.level);
                std::printf("%s, %s: %.1f LUFS\n", head.Word(1).c_str(), name.c_str(),
                            double(Loudness(track)));
                track.Scale(1 / part.level);
            }
            const float room = part.line.Number("room", 0.2f);
            send.Add(track, 0, left * room, right * room);
        }
        Room room;
        room.seconds = head.Number("room", 1.6f);
        mix.Add(room.Around(send), 0, 1, 1);
        if (head.Number("loop", 1) > 0) mix.CloseLoop(length);
        return mix;
    }

    // Repeats on alternating sides, so many beats apart.
    void AddEcho(Sound& track, float echoBeats, float share) const {
        const size_t distance = Samples(float(barSeconds) / beats * echoBeats);
        Sound echo = track;
        for (float gain = share; gain > 0.04f; gain *= share) {
            std::swap(echo.left, echo.right);
            echo.left.insert(echo.left.begin(), distance, 0.0f);
            echo.right.insert(echo.right.begin(), distance, 0.0f);
            track.Add(echo, 0, gain * 0.9f, gain * 0.6f);
        }
    }

    float Chance() { return float(random()) / float(std::minstd_rand::max()) * 2 - 1; }

    const RecipeLine& head;
    const Key key;
    const double barSeconds;
    const float beats, swing;
    std::map<std::string, Part> parts;
    std::map<std::string, Section> sections;
    std::minstd_rand random{20};
};

Sound PlayTune(const RecipeLine& head, const std::vector<RecipeLine>& lines, const Instruments& instruments,
               bool report) {
    return Player(head, lines, instruments).Play(report);
}
