#include "server/matches/StatusChanges.hpp"
#include <sstream>

StatusChanges StatusChanges::From(const std::string& script) {
    StatusChanges changes;
    std::istringstream words(script);   // a comma after a number ends it
    for (std::string name; words >> name; words.ignore(1)) {
        if (name == "Stop") changes.stops = true;
        if (name == "Sleep") changes.sleeps = true;
        if (changes.Holds()) continue;
        float* number = name == "Speed"    ? &changes.speed
                        : name == "Power"  ? &changes.power
                        : name == "Rate"   ? &changes.rate
                        : name == "Taken"  ? &changes.taken
                        : name == "Damage" ? &changes.damage
                        : name == "Heal"   ? &changes.healing
                                           : nullptr;
        if (!number || !(words >> *number)) break;
    }
    return changes;
}

void StatusChanges::Add(const StatusChanges& other) {
    speed *= other.speed;
    power *= other.power;
    rate *= other.rate;
    taken *= other.taken;
    damage += other.damage;
    healing += other.healing;
    stops |= other.stops;
    sleeps |= other.sleeps;
}
