#pragma once
#include "Tune.hpp"

// A head line of a recipe file with the indented lines below it.
struct Recipe {
    RecipeLine head;
    std::vector<RecipeLine> lines;

    const std::string& Name() const { return head.Word(1); }
    bool IsTune() const { return head.Word(0) == "tune"; }
    bool IsVoice() const { return head.Word(0) == "voice"; }
    bool IsLoop() const { return head.Number("loop", IsTune() ? 1 : 0) > 0; }
    // One name for each variant that is made.
    std::vector<std::string> ClipNames() const;
    std::string Text() const;
};

// Everything in assets/sounds/*.sound; README.md there describes the lines.
class Recipes {
public:
    explicit Recipes(const std::string& folder);

    std::vector<Recipe> sounds;   // tunes, effects and the lines of voices
    // All text that decides how it sounds.
    std::string Describe(const Recipe& sound) const;
    // The instruments that these sounds use, tuned to the same loudness.
    Instruments MakeInstruments(const std::vector<const Recipe*>& users) const;

private:
    std::vector<const Recipe*> InstrumentsOf(const Recipe& sound) const;
    void Follow(Recipe& sound) const;
    void AddLine(const RecipeLine& voice, const RecipeLine& line);
    std::map<std::string, Recipe, std::less<>> instruments;
};
