#pragma once
#include "engine/core/Random.hpp"

class Match;

// How well somebody plays.
struct Skill {
    const char* name;
    float pause;           // seconds between two deeds
    bool knows = true;     // which card, ability or enemy can be tapped now; else any place will do
    bool isGood = false;   // as good as the computer at full strength
};

constexpr Skill SKILLS[] = {{"touches nothing", 10000},
                            {"at random", 1, false},
                            {"slow with hints", 5},
                            {"follows hints", 1.5f},
                            {"plays sensibly", 0, true, true}};

// Plays team 0 as somebody with little skill does.
class Learner {
public:
    Learner(const Skill& skill, uint32_t seed) : skill(skill), random(seed) { Rest(); }
    void Play(Match& match);   // once a step

private:
    void Rest() { untilNextDeed = skill.pause * random.Range(0.5f, 1.5f); }
    bool Act(Match& match, int deed);

    const Skill& skill;
    Random random;
    float untilNextDeed = 0;
};
