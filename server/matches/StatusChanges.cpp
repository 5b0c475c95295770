/*
 * Reads a status effect's script into numbers and flags, and merges such sets into one. From
 * splits the text at commas and looks each name up in the two tables; Add walks WORDS again to
 * join the flags. A new number therefore needs its own line in Add, a new flag does not.
 */
#include "server/matches/StatusChanges.hpp"
#include <sstream>

constexpr std::pair<std::string_view, float StatusChanges::*> NUMBERS[] = {
    {"Speed", &StatusChanges::speed}, {"Power", &StatusChanges::power},   {"Rate", &StatusChanges::rate},
    {"Taken", &StatusChanges::taken}, {"Damage", &StatusChanges::damage}, {"Heal", &StatusChanges::healing}};
constexpr std::pair<std::string_view, bool StatusChanges::*> WORDS[] = {{"Stop", &StatusChanges::stops},
                                                                        {"Sleep", &StatusChanges::sleeps},
                                                                        {"Hide", &StatusChanges::hides},
                                                                        {"Pass", &StatusChanges::passes},
                                                                        {"Change", &StatusChanges::changes}};

// Names must match exactly, case included, and unknown ones are skipped. A number's name with
// nothing after it leaves the field as it was.
StatusChanges StatusChanges::From(const std::string& script) {
    StatusChanges changes;
    std::istringstream parts(script);
    for (std::string part; std::getline(parts, part, ',');) {
        std::istringstream words(part);
        std::string name;
        words >> name;
        for (const auto& [known, number] : NUMBERS) {
            if (known == name) words >> changes.*number;
        }
        for (const auto& [known, word] : WORDS) {
            if (known == name) changes.*word = true;
        }
    }
    return changes;
}

// Speed 1.4 and Speed 0.5 make 0.7, and a single Taken 0 keeps the product at 0. The defaults, 1
// and 0, change nothing.
void StatusChanges::Add(const StatusChanges& other) {
    speed *= other.speed;
    power *= other.power;
    rate *= other.rate;
    taken *= other.taken;
    damage += other.damage;
    healing += other.healing;
    for (const auto& [name, word] : WORDS) this->*word |= other.*word;
}
