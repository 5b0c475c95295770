// morvane-sounds RECIPES CONTENT [NAME ...]: plays what assets/sounds describes into build/content.
// With names it makes those again and tells how loud they are.
#include "../common/ContentFiles.hpp"
#include "Effect.hpp"
#include "Filters.hpp"
#include <algorithm>
#include <cstdio>
#include <mutex>

namespace fs = std::filesystem;

constexpr int VERSION = 1;            // raise it when the same recipe gives another sound than before
constexpr float CEILING = -2;         // decibels: compression moves the peaks by up to one
constexpr float TUNE_LOUDNESS = -18;  // LUFS; effects stand out from the music
constexpr float EFFECT_LOUDNESS = -16;

struct Job {
    RecipeLine head;
    std::vector<RecipeLine> lines;
    std::string text;   // everything that decides how it sounds

    bool IsTune() const { return head.Word(0) == "tune"; }
    std::string Name() const { return head.Word(1); }
};

class SoundTool {
public:
    SoundTool(const fs::path& recipes, const fs::path& content)
        : target(content / "resources" / "Audio"), cache(content / "cache" / "sounds") {
        fs::create_directories(target / "Music");
        fs::create_directories(target / "SoundFX");
        fs::create_directories(cache);
        std::vector<fs::path> files;
        for (const auto& entry : fs::directory_iterator(recipes))
            if (entry.path().extension() == ".sound") files.push_back(entry.path());
        std::ranges::sort(files);
        for (const fs::path& file : files) Read(file);
        for (auto& [name, instrument] : instruments) instrument.Calibrate();
        for (Job& job : jobs)
            if (job.head.Has("as")) Follow(job);
        for (Job& job : jobs) job.text += instrumentText + std::to_string(VERSION);
    }

    void Run(const std::vector<std::string>& wanted) {
        const FolderLock lock(cache);
        std::vector<const Job*> changed;
        for (const Job& job : jobs) {
            const bool asked = std::ranges::count(wanted, job.Name()) > 0;
            if (asked || (wanted.empty() && ReadText(KeyFile(job)) != Hash(job.text))) changed.push_back(&job);
        }
        // The longest first, so that no thread is left alone with a tune at the end.
        std::ranges::stable_partition(changed, &Job::IsTune);
        InParallel(changed.size(), [&](size_t i) {
            Make(*changed[i], !wanted.empty());
            WriteText(KeyFile(*changed[i]), Hash(changed[i]->text));
        });
        if (!changed.empty()) std::printf("played %zu of %zu sounds\n", changed.size(), jobs.size());
    }

private:
    void Read(const fs::path& path) {
        Instrument* instrument = nullptr;
        for (RecipeLine& line : ReadRecipe(path)) {
            if (line.text[0] == ' ') {
                if (instrument) {
                    instrument->AddLayer(line);
                    instrumentText += line.text;
                } else if (!jobs.empty()) {
                    jobs.back().text += line.text + '\n';
                    jobs.back().lines.push_back(std::move(line));
                } else {
                    line.Fail("belongs to nothing");
                }
                continue;
            }
            instrument = nullptr;
            if (line.Word(0) == "instrument") {
                instrument = &instruments.emplace(line.Word(1), Instrument(ParsePitch(line, line.Text("middle", "c5")))).first->second;
                instrumentText += line.text;
            } else if (line.Word(0) == "tune" || line.Word(0) == "sound") {
                const std::string text = line.text;
                jobs.push_back({std::move(line), {}, text});
            } else {
                line.Fail("unknown: " + line.Word(0));
            }
        }
    }

    // "as=OTHER": the same lines and settings, but for those that it names itself.
    void Follow(Job& job) const {
        const auto other = std::ranges::find(jobs, job.head.Text("as"), &Job::Name);
        if (other == jobs.end()) job.head.Fail("no sound is called " + job.head.Text("as"));
        const std::string own = job.head.text, settings = other->head.text;
        job.head = RecipeLine("sound " + job.Name() + settings.substr(settings.find(' ', 6)) + own.substr(own.find(' ', 6)),
                              job.head.place);
        job.lines = other->lines;
        job.text = job.head.text + other->text;
    }

    fs::path KeyFile(const Job& job) const { return cache / (job.Name() + ".key"); }

    void Make(const Job& job, bool report) const {
        const int variants = int(job.head.Number("variants", 1));
        for (int variant = 0; variant < variants; ++variant) {
            Sound sound = job.IsTune() ? PlayTune(job.head, job.lines, instruments, report)
                                       : PlayEffect(job.head, job.lines, instruments, variant);
            Finish(sound, job);
            const std::string name = job.Name() + (variants > 1 ? "_" + std::to_string(variant + 1) : "");
            const fs::path file = target / (job.IsTune() ? "Music" : "SoundFX") / (name + ".ogg");
            SaveVorbis(sound, file.string() + ".part");
            fs::rename(file.string() + ".part", file);
            if (report)
                std::printf("%-28s %6.2f s  %6.1f LUFS  loudest %6.1f  peak %5.1f dB\n", name.c_str(),
                            double(sound.Length()) / RATE, double(Loudness(sound)), double(LoudestMoment(sound)),
                            double(ToDecibels(sound.Peak())));
        }
    }

    static void Finish(Sound& sound, const Job& job) {
        const bool loop = job.head.Number("loop", job.IsTune() ? 1 : 0) > 0;
        const float wanted = job.head.Number("loudness", job.IsTune() ? TUNE_LOUDNESS : EFFECT_LOUDNESS);
        const auto level = [&] { return job.IsTune() ? Loudness(sound) : LoudestMoment(sound); };
        sound.Scale(FromDecibels(wanted - level()));
        if (job.IsTune()) {
            Compress(sound, FromDecibels(wanted - 2), 1.6f, loop);
            sound.Scale(FromDecibels(wanted - level()));
            if (!loop) sound.CutSilence();
        }
        Limit(sound, FromDecibels(CEILING), loop);
    }

    fs::path target, cache;
    Instruments instruments;
    std::string instrumentText;
    std::vector<Job> jobs;
};

int main(int count, char** arguments) {
    if (count < 3) {
        std::fprintf(stderr, "usage: morvane-sounds RECIPES CONTENT [NAME ...]\n");
        return 2;
    }
    try {
        SoundTool(arguments[1], arguments[2]).Run({arguments + 3, arguments + count});
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
