#pragma once
#include "../common/RecipeLine.hpp"

// What sounds between two moments of a bar, both as shares of it.
struct Event {
    double start, end;
    std::string what;   // empty = a rest
};

// What one part plays in a section: "1 - . 5 | 1 . [5 5] ."
struct Pattern {
    std::vector<std::vector<Event>> bars;   // repeated until the section ends
    const RecipeLine* line = nullptr;
    float growFrom = 1, growTo = 1;   // strength over the section

    void Add(const RecipeLine& line);   // its bars follow those that are there
};
