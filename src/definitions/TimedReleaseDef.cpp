/*
 * Turns three date texts into the stage that a piece of content has reached, and into a countdown
 * to its release. SetReleaseTimes has to run before the state or the countdown is asked for, as
 * both use the parsed dates. ErrorCheck reads the texts itself and does not depend on that.
 */
#include "definitions/TimedReleaseDef.hpp"
#include "account/KivApiServer.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/StringExtensions.hpp"
#include "core/TimeSpanExtensions.hpp"
#include "definitions/DefinitionDate.hpp"
#include "engine/core/Record.hpp"

KV_RECORD(TimedReleaseDef, KivDefinition, mysteryDateString, lockedDateString, availableDateString)

void TimedReleaseDef::SetReleaseTimes() {
    try {
        mysteryDate = ReadDate(mysteryDateString);
        lockedDate = ReadDate(lockedDateString);
        availableDate = ReadDate(availableDateString);
    } catch (const std::exception& problem) {
        // Puts the definition's own text in front, so that the message tells whose date is bad.
        throw std::runtime_error(Formatted("{0}: {1}", KivDefinition::ToString(), problem.what()));
    }
}

eTimedReleaseState TimedReleaseDef::CurrentReleaseState(DateTime now) const {
    // The first date still ahead decides, so a stage begins exactly at its date. With dates on
    // days 1, 5 and 10, day 4 is Mystery, day 5 Locked and day 10 Available.
    if (now < mysteryDate) return eTimedReleaseState::NotAvailable;
    if (now < lockedDate) return eTimedReleaseState::Mystery;
    if (now < availableDate) return eTimedReleaseState::Locked;
    return eTimedReleaseState::Available;
}

TimeSpan TimedReleaseDef::AvailableInTimeSpan() const { return KivApiServer::GetTimeSpanLeft(availableDate); }

std::string TimedReleaseDef::AvailableInString() const {
    const TimeSpan left = AvailableInTimeSpan();
    if (left.ms < 0) return "";
    return TextWith("ui_common_available_in_time", "{TIME}", ToDayLeftTimeString(left));
}

std::vector<std::string> TimedReleaseDef::ErrorCheck() const {
    const auto mystery = DateTime::FromText(mysteryDateString), locked = DateTime::FromText(lockedDateString),
               available = DateTime::FromText(availableDateString);
    if (!mystery || !locked || !available) return {"a release date is none like 2026-01-31 18:30:00"};
    // Equal dates are allowed and skip a stage: if mystery and locked coincide, the content is
    // never a mystery.
    if (*mystery > *locked || *locked > *available)
        return {"the release dates are out of order: mystery, locked, available"};
    return {};
}
