#pragma once
#include "content/KivDefinition.hpp"
#include "engine/core/DateTime.hpp"

// One list of a definition file whose records come again and again. They are written with the dates of their first round.
struct CalendarCycle {
    std::string file, list;
    int days = 0;      // of a round; 0: as many as a page has
    int firstId = 0;   // records with lower ids come once
    int idStep = 0;    // from a record to itself in the next round
    // Fields of the file's repeated records that hold such ids, and rise with them.
    std::vector<std::string> namedBy;
};

// Keeps dated content from running out: the server writes the rounds around its own day into the definitions that it
// hands out. They change only when a page is turned, so that games keep their copy for long.
struct Calendar {
    std::string begins;   // the day on which the first page and all first rounds do
    int pageDays = 0;
    std::vector<CalendarCycle> cycles;

    static Calendar TakeFrom(KivDefinition::Texts& texts);   // games never see it

    int PageOf(DateTime time) const;
    // Writes the rounds of that page, the one before and the one after. Throws std::runtime_error for a record whose id
    // would be that of another one.
    void WriteDates(KivDefinition::Texts& texts, DateTime now) const;
};
