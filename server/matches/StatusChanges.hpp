#pragma once
#include <string>

// What a status effect changes, as its script says: "Taken 0, Speed 1.4, Hide".
struct StatusChanges {
    float speed = 1, power = 1, rate = 1, taken = 1;   // factors
    float damage = 0, healing = 0;                     // each second
    bool stops = false;
    bool sleeps = false;    // stops until hurt
    bool hides = false;     // enemies neither see the unit nor aim at it
    bool passes = false;    // through everybody, and nobody aims at it
    bool changes = false;   // into its other form

    static StatusChanges From(const std::string& script);
    void Add(const StatusChanges& other);
    bool Holds() const { return stops || sleeps; }
};
