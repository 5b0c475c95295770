// morvane-sounds RECIPES CONTENT [NAME ...]: plays what assets/sounds describes into build/content.
// With names it plays those again and tells how loud they and their parts are.
#include "../common/ContentFiles.hpp"
#include "AudioTable.hpp"
#include "Effect.hpp"
#include "Filters.hpp"
#include <algorithm>
#include <cstdio>

namespace fs = std::filesystem;

constexpr int VERSION = 7;               // raise it when the same recipe gives another sound than before
constexpr float CEILING = -8;            // decibels: several are heard at once
constexpr float CREST = 11;              // decibels from the loudness of an effect to its peaks, about
constexpr float TUNE_LOUDNESS = -18;     // LUFS; effects stand out from the music
constexpr float EFFECT_LOUDNESS = -16;   // of their loudest moment

// Keeps a key file for each sound, a hash of what its recipe says. Run compares these to find what
// has to be played again, Make plays and saves the clips, and Finish brings them to their
// loudness.
class SoundTool {
public:
    SoundTool(const fs::path& recipeFolder, const fs::path& content)
        : recipes(recipeFolder.string()), output(content, "sounds") {}

    void Run(const std::vector<std::string>& wanted) {
        // Checked before any work, so that a mistyped name stops the run at once.
        for (const std::string& name : wanted)
            if (std::ranges::count(recipes.sounds, name, &Recipe::Name) == 0)
                throw std::runtime_error("There is no sound " + name);
        // Goes over all sounds and not just the changed ones, since RemoveOthers at the end has to
        // know the files of both.
        for (const Recipe& sound : recipes.sounds)
            for (const std::string& clip : sound.ClipNames()) output.Keep(File(sound, clip));
        std::vector<const Recipe*> changed;
        // Named sounds are played even if nothing changed. Otherwise the last clip stands for all
        // of its sound, as Make writes them in order.
        for (const Recipe& sound : recipes.sounds)
            if (wanted.empty() ? ReadText(KeyFile(sound)) != Key(sound) ||
                                     !fs::exists(output.content / File(sound, sound.ClipNames().back()))
                               : std::ranges::count(wanted, sound.Name()) > 0)
                changed.push_back(&sound);
        // The longest first, so that no thread is left alone with a tune at the end.
        std::ranges::stable_partition(changed, &Recipe::IsTune);
        const Instruments instruments = recipes.MakeInstruments(changed);
        // The key is written after Make has returned. If Make throws, the old key stays and the
        // next run tries again.
        InParallel(changed.size(), [&](size_t i) {
            Make(*changed[i], instruments, !wanted.empty());
            WriteText(KeyFile(*changed[i]), Key(*changed[i]));
        });
        if (!changed.empty())
            std::printf("played %zu of %zu sounds\n", changed.size(), recipes.sounds.size());
        output.Write("resources/Data/AudioData.json", WriteAudioTable(recipes.sounds));
        output.RemoveOthers();
    }

private:
    // The constants above are not part of the key, so a change to CEILING, for example, reaches
    // finished sounds only when VERSION is raised too.
    std::string Key(const Recipe& sound) const {
        return Hash(recipes.Describe(sound) + std::to_string(VERSION));
    }
    fs::path KeyFile(const Recipe& sound) const { return output.cache / (sound.Name() + ".key"); }
    static std::string File(const Recipe& sound, const std::string& clip) {
        const std::string bundle = sound.IsVoice()           ? "voicecallouts"
                                   : !sound.IsTune()         ? "soundfx"
                                   : sound.head.Has("baked") ? "defaults"
                                                             : "music";
        return "bundles/" + bundle + "/" + clip + ".ogg";
    }

    // Only effects count up the variant, so their clips get 0, 1, 2 and so on.
    void Make(const Recipe& recipe, const Instruments& instruments, bool report) const {
        int variant = 0;
        for (const std::string& clip : recipe.ClipNames()) {
            Sound sound = recipe.IsTune() ? PlayTune(recipe.head, recipe.lines, instruments, report)
                                          : PlayEffect(recipe.head, recipe.lines, instruments, variant++);
            Finish(sound, recipe);
            const fs::path file = output.content / File(recipe, clip);
            // Saved under another name first: a run broken off here leaves no half clip that the
            // next one would find and take for finished.
            SaveVorbis(sound, file.string() + ".part");
            fs::rename(file.string() + ".part", file);
            if (report)
                std::printf("%s: %.2f s, %.1f LUFS, peak %.1f dB\n", clip.c_str(),
                            double(sound.Length()) / RATE, double(Heard(sound, recipe)),
                            double(ToDecibels(sound.Peak())));
        }
    }

    static float Heard(const Sound& sound, const Recipe& recipe) {
        return recipe.IsTune() ? Loudness(sound) : LoudestMoment(sound);
    }

    // Each step below changes the loudness, so scale measures anew every time: heard at -23 with
    // -18 wanted, it adds 5 dB, a factor of about 1.78.
    static void Finish(Sound& sound, const Recipe& recipe) {
        const float wanted =
            recipe.head.Number("loudness", recipe.IsTune() ? TUNE_LOUDNESS : EFFECT_LOUDNESS);
        const float ceiling = recipe.head.Number("ceiling", CEILING);
        const auto scale = [&] { sound.Scale(FromDecibels(wanted - Heard(sound, recipe))); };
        scale();
        if (recipe.IsTune()) {
            Compress(sound, FromDecibels(wanted - 2), 1.3f, recipe.IsLoop());
            scale();
            // A loop keeps its full length, as cutting it would bring the next round in early.
            if (!recipe.IsLoop()) sound.CutSilence();
        } else {
            // By default -16 + 11 = -5 lies above the ceiling, so -8 counts; an effect with
            // loudness -22 gets -11.
            Saturate(sound, FromDecibels(std::min(wanted + CREST, ceiling)));
            scale();
        }
        Limit(sound, FromDecibels(ceiling), recipe.IsLoop());
        scale();   // for that took some of its loudness
        // Limiting comes last because the scaling before it can lift peaks over the ceiling again.
        // The ceiling therefore wins over the wanted loudness.
        Limit(sound, FromDecibels(ceiling), recipe.IsLoop());
    }

    Recipes recipes;
    OutputFolder output;
};

int main(int count, char** arguments) {
    if (count < 3) {
        std::fprintf(stderr, "usage: morvane-sounds RECIPES CONTENT [NAME ...]\n");
        return 2;
    }
    try {
        // With exactly two arguments the range of names is empty, which makes Run look for changed
        // sounds.
        SoundTool(arguments[1], arguments[2]).Run({arguments + 3, arguments + count});
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
