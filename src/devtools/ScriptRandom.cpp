// A player who does anything, at any moment.
#include "devtools/Script.hpp"
#include "devtools/Whereabouts.hpp"
#include "engine/core/Log.hpp"
#include "engine/core/Random.hpp"
#include "engine/core/Settings.hpp"
#include "ui/KivUI.hpp"

using eStep = Script::eStep;

constexpr int STEPS_OF_A_FIGHT = 40;   // on average; a whole match would take them all
constexpr int MOST_LOST_ANSWERS = 5;   // in a row

static Random dice(0);   // its own, so that the game's luck stays what it would be without

template <class List> static auto OneOf(const List& list) {
    return *(std::begin(list) + dice.Range(0, int(std::size(list))));
}
static std::string OneOf(std::initializer_list<const char*> words) {
    return OneOf<std::initializer_list<const char*>>(words);
}

static std::string Words(Vec2 place) {
    return std::to_string(int(place.x)) + ' ' + std::to_string(int(place.y));
}

static Vec2 Anywhere() { return KivUI::cachedSize * Vec2(dice.Range(-0.5f, 0.5f), dice.Range(-0.5f, 0.5f)); }

static Vec2 OnSomething() {
    const std::vector<Vec2> places = Whereabouts::PlacesToTouch();
    return places.empty() ? Anywhere() : OneOf(places);
}

// Three lost answers are all attempts of a request, and five those of the question about it, too. One is only late.
// Refused is what may be: somebody was faster, or the time for it is over.
static std::vector<std::string> Fault() {
    if (dice.Range(0, 5) == 0)
        return {"server refuse " + OneOf({"player/openChest", "player/upgradeCard", "store/purchaseDailyItem",
                                          "store/purchaseGoldItem", "rewardedAds/watchedAdToRushChest",
                                          "seasons/purchaseTierUp", "friends/acceptInvite", "friends/ping"})};
    return {"server " + OneOf({"drop", "fail", "cut", "stall"}) + " * " +
            std::to_string(dice.Range(1, MOST_LOST_ANSWERS + 1))};
}

static std::vector<std::string> Deed() {
    struct Kind {
        int weight;
        std::vector<std::string> (*rows)();
    };
    using Rows = std::vector<std::string>;
    static constexpr Kind KINDS[] = {
        {120, [] { return Rows{"tap " + Words(OnSomething())}; }},
        {15, [] { return Rows{"tap " + Words(Anywhere())}; }},
        {8, [] { return Rows(2, "tap " + Words(OnSomething())); }},
        {20, [] { return Rows{"drag " + Words(OnSomething()) + ' ' + Words(Anywhere()) + " 0.2"}; }},
        {16, [] { return Rows{"key escape"}; }},
        {2,
         [] {
             return Rows{"wheel " + OneOf({"-5", "5"})};
         }},
        {2,
         [] {
             return Rows{"type " + OneOf({"Pip", "[ff0000]x", "日本語", "0000000000000000000000"})};
         }},
        {3,
         [] {
             return Rows{"size " + OneOf({"640x360", "512x384", "840x360", "641x360"})};
         }},
        {3,
         [] {
             return Rows{"focus off", "sleep 0.1", "focus on"};
         }},
        {1,
         [] {
             return Rows{"language " + OneOf({"en", "de", "ru", "ja"})};
         }},
        {12, Fault},
    };
    int total = 0;
    for (const Kind& kind : KINDS) total += kind.weight;
    int drawn = dice.Range(0, total);
    return std::ranges::find_if(KINDS, [&](const Kind& kind) { return (drawn -= kind.weight) < 0; })->rows();
}

// random STEPS [SEED]: taps, drags, goes back, resizes, looks away and changes the language, while the server now and
// then fails, stalls or refuses. It never quits. `--set steps=told` logs each step.
static eStep PlayAtRandom(Script& script, const Script::Line& line) {
    if (line.words.size() > 1) dice.Seed(uint32_t(std::stoul(line.words[1])));
    const int left = std::stoi(line.words[0]);
    std::vector<std::string> rows = Deed();
    if (left == 0)
        rows = {"server faults none"};
    else if (Whereabouts::IsAskedToQuit())
        rows = {"key escape"};
    else if (Whereabouts::IsInFight() && dice.Range(0, STEPS_OF_A_FIGHT) == 0)
        rows = {"server " + Whereabouts::WinningChange()};
    if (Settings::Get("steps") == "told") Log::Info(line.words[0] + ": " + rows[0]);
    script.Then(rows);
    if (left > 0)
        script.Then(
            {"sleep " + OneOf({"0", "0.05", "0.2", "0.4", "0.8"}), "random " + std::to_string(left - 1)});
    return eStep::Done;
}
static const Script::Added RANDOM({"random", 1, PlayAtRandom});
