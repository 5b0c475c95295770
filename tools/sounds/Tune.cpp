/*
 * Turns the lines of a tune recipe into a finished stereo sound. The constructor of Player sorts
 * the lines into parts, which point to their instruments, and sections, which hold chords and the
 * pattern of each part. Play walks the sections in playing order but only gathers timed notes in
 * the parts; Mix then renders one part after the other, adds them up and closes or cuts the end.
 * One random generator with a fixed seed serves all the small variations, so the order in which
 * notes are gathered decides what each one draws.
 */
#include "Tune.hpp"
#include "Filters.hpp"
#include "Harmony.hpp"
#include "Pattern.hpp"
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <random>

// Points into the caller's map of instruments, which has to outlive the part. Its notes pile up
// over the whole tune, timed from the tune's start.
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
            // The next line dereferences what was found, so this relies on Fail not returning.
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

struct Section {
    std::vector<std::vector<Chord>> chords;    // of each bar; several share it equally
    std::map<std::string, Pattern> patterns;   // by part
    float strength = 1;                        // of all its notes
};

class Player {
public:
    // The order of the lines matters: a pattern needs a section above it and a part that is
    // already known. At tempo 120 with 4 beats, a bar lasts 60 / 120 * 4 = 2 seconds.
    Player(const RecipeLine& head, const std::vector<RecipeLine>& lines, const Instruments& instruments)
        : head(head), key(head), barSeconds(60 / head.Number("tempo", 120) * head.Number("beats", 4)),
          beats(head.Number("beats", 4)), swing(head.Number("swing", 0)) {
        Section* section = nullptr;
        for (const RecipeLine& line : lines) {
            if (line.Word(0) == "part") {
                // With a name used twice, the second part is built and checked, but emplace keeps
                // the first.
                parts.emplace(line.Word(1), Part(line, instruments));
            } else if (line.Word(0) == "section") {
                // A std::map does not move its entries, so this pointer holds while more sections
                // come. A name used again goes on with the same section: its bars are appended,
                // its strength is replaced.
                section = &sections[line.Word(1)];
                section->strength = line.Number("strength", 1);
                for (size_t i = 2; i < line.Count(); ++i) {
                    std::vector<Chord>& bar = section->chords.emplace_back();
                    for (const std::string& name : Split(line.Word(i), ',')) bar.emplace_back(line, name);
                }
            } else {
                if (!section || !parts.contains(line.Word(0))) line.Fail("no part is called " + line.Word(0));
                section->patterns[line.Word(0)].Add(line);
            }
        }
    }

    Sound Play(bool report) {
        double time = 0;
        for (const std::string& name : Split(head.Text("play", "A"), ',')) {
            const auto section = sections.find(name);
            if (section == sections.end()) head.Fail("no section is called " + name);
            // The constructor let in only patterns of known parts, so parts.at finds each of them.
            for (const auto& [part, pattern] : section->second.patterns)
                PlayPattern(section->second, pattern, parts.at(part), time);
            time += barSeconds * double(section->second.chords.size());
        }
        return Mix(size_t(std::lround(time * RATE)), report);
    }

private:
    // Swing makes the second half of each beat come late.
    double Swung(double share) const {
        // At swing 0 the middle stays 0.5 and nothing moves. At swing 0.34 it is 0.67: with 4
        // beats, share 0.375 is beat 1.5 and comes out as 1.67 / 4. The 1e-6 keeps a beat that
        // rounding left just short of a whole number from counting to the beat before.
        const double beat = share * beats, whole = std::floor(beat + 1e-6), rest = beat - whole,
                     middle = 0.5 + swing / 2;
        return (whole + (rest < 0.5 ? rest * middle / 0.5 : middle + (rest - 0.5) * (1 - middle) / 0.5)) /
               beats;
    }

    void PlayPattern(const Section& section, const Pattern& pattern, Part& part, double time) {
        const size_t count = section.chords.size();
        const float loose = part.line.Number("loose", 4) / 1000;   // seconds
        const float hold = part.line.Number("hold", 0.95f);        // share of its time that a note is held
        for (size_t bar = 0; bar < count; ++bar) {
            const std::vector<Chord>& chords = section.chords[bar];
            // A pattern shorter than the section starts over: with 2 bars of pattern, bar 5 plays
            // bars[1].
            for (const Event& event : pattern.bars[bar % pattern.bars.size()]) {
                if (event.what.empty()) continue;
                // With two chords in the bar, a start of 0.5 gives index 1. The 1e-6 makes up for
                // rounding just below a change of chord, and the minimum keeps the index inside
                // the bar.
                const Chord& chord =
                    chords[std::min(size_t(event.start * double(chords.size()) + 1e-6), chords.size() - 1)];
                const double start = Swung(event.start), end = Swung(event.end);
                // Counted over the section and not the pattern, so that a growth goes on while the
                // pattern repeats.
                const float progress = (float(bar) + float(event.start)) / float(count);
                const double beat = event.start * beats;
                // The first note of a bar gets 0.78 + 0.06 = 0.84, one on another beat 0.78, one
                // between beats 0.71. This looks at the time before swing, as swung notes would
                // miss the test for whole beats.
                const float stress = event.start < 0.01                         ? 0.06f
                                     : std::abs(beat - std::round(beat)) < 0.01 ? 0.0f
                                                                                : -0.07f;
                Note note;
                note.length = float((end - start) * barSeconds) * hold;
                note.strength = section.strength * (0.78f + stress + 0.04f * Chance()) *
                                std::lerp(pattern.growFrom, pattern.growTo, progress);
                // Looseness can pull a note at the very start below zero, and Mix turns the time
                // into an unsigned sample index, hence the maximum.
                Play(part, *pattern.line, chord, event.what, note,
                     std::max(0.0, time + (double(bar) + start) * barSeconds + loose * Chance()));
            }
        }
    }

    void Play(Part& part, const RecipeLine& line, const Chord& chord, const std::string& what, Note note,
              double time) {
        const float strum = part.line.Number("strum", 0);   // seconds from one note of a chord to the next
        // Declared outside the loop, so the strum runs on through all words of the event: at 0.02,
        // the notes of "1+5" start 0.02 seconds apart.
        double at = time;
        for (std::string word : Split(what, '+')) {
            // A copy for each word, so that in "1!+5" only the first note gets louder.
            Note one = note;
            int octaves = 0;
            // Marks come off from the end and add up: "5>>" goes up two octaves. One character is
            // left in any case, so the word never becomes empty here.
            for (; word.size() > 1 && std::string_view("!?<>'").find(word.back()) != std::string_view::npos;
                 word.pop_back()) {
                const char mark = word.back();
                if (mark == '!') one.strength *= 1.22f;
                if (mark == '?') one.strength *= 0.7f;
                if (mark == '\'') one.length *= 0.45f;
                if (mark == '>') ++octaves;
                if (mark == '<') --octaves;
            }
            // Clamps after the marks have worked: 0.84 * 1.22 = 1.02 becomes 1. Each note draws
            // its own seed, even within one chord.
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
                for (const int pitch : chord.Pitches(part.from)) add(part.instrument, pitch);
            } else if (std::isdigit(word[0])) {
                // The marks are gone by now, so "1<" asks for the bass as well.
                const bool bass = word == "1" && part.line.Has("bass");
                add(part.instrument,
                    bass ? Chord::Above(chord.bass, part.from) : chord.Step(std::stoi(word), part.from, key));
            } else {
                add(part.instrument, int(ParsePitch(line, word)));
            }
        }
    }

    Sound Mix(size_t length, bool report) {
        const size_t whole = length + Samples(4);   // for what rings on after the last bar
        Sound mix(whole), send(whole);
        for (auto& [name, part] : parts) {
            Sound track(whole);
            for (const Part::Played& played : part.notes)
                played.instrument->Play(played.note, track, size_t(played.time * RATE));
            // Filters run only when their setting is above 0. Each side gets a filter of its own,
            // so nothing left over from one side reaches the other.
            if (const float high = part.line.Number("high", 0); high > 0)
                for (auto* side : {&track.left, &track.right}) Biquad::HighPass(high).Run(*side);
            if (const float low = part.line.Number("low", 0); low > 0)
                for (auto* side : {&track.left, &track.right}) Biquad::LowPass(low).Run(*side);
            const float pan = part.line.Number("pan", 0);
            // Pan only takes away from the far side: 0.5 gives left 0.5 and right 1, times the
            // level.
            const float left = part.level * std::min(1.0f, 1 - pan),
                        right = part.level * std::min(1.0f, 1 + pan);
            mix.Add(track, 0, left, right);
            if (report) {
                // Measures the part at its level but before pan. The scaling is undone because the
                // level is already in the factors for the send below.
                track.Scale(part.level);
                std::printf("%s, %s: %.1f LUFS\n", head.Word(1).c_str(), name.c_str(),
                            double(Loudness(track)));
                track.Scale(1 / part.level);
            }
            const float room = part.line.Number("room", 0.2f);
            send.Add(track, 0, left * room, right * room);
        }
        // One room serves the whole tune: the parts only differ in how much they sent to it.
        Room room;
        room.seconds = head.Number("room", 1.6f);
        mix.Add(room.Around(send), 0, 1, 1);
        // A tune loops unless told otherwise, and CloseLoop gets the mix with its ringing end
        // still on.
        if (head.Number("loop", 1) > 0)
            mix.CloseLoop(length);
        else
            mix.Resize(length);   // what follows enters on the next beat
        return mix;
    }

    // Between -1 and 1. An extra draw anywhere shifts all later ones, and so the timing, strength
    // and seeds of the notes that follow.
    float Chance() { return float(random()) / float(std::minstd_rand::max()) * 2 - 1; }

    const RecipeLine& head;
    const Key key;
    const double barSeconds;
    const float beats, swing;
    std::map<std::string, Part> parts;
    std::map<std::string, Section> sections;
    std::minstd_rand random{20};
};

// Each call has its own player and generator, so the same lines give the same notes, whichever
// other tunes are being played on other threads.
Sound PlayTune(const RecipeLine& head, const std::vector<RecipeLine>& lines, const Instruments& instruments,
               bool report) {
    return Player(head, lines, instruments).Play(report);
}
