#pragma once
#include "content/KivDefinition.hpp"
#include "engine/core/DateTime.hpp"

enum class eTimedReleaseState { Available, Locked, Mystery, NotAvailable };

// Content that comes in stages: it shows as a mystery, then locked with a countdown, then everybody can have it.
class TimedReleaseDef : public KivDefinition {
public:
    // When each stage begins, 2026-01-31 18:30:00 in UTC. Without a date the stage has always been reached.
    std::string mysteryDateString;
    std::string lockedDateString;
    std::string availableDateString;

    virtual void SetReleaseTimes();   // its file calls it once; throws on a text that is no date

    eTimedReleaseState CurrentReleaseState(DateTime now) const;
    bool IsAvailable(DateTime now) const { return CurrentReleaseState(now) == eTimedReleaseState::Available; }
    bool IsLocked(DateTime now) const { return CurrentReleaseState(now) == eTimedReleaseState::Locked; }
    bool IsMystery(DateTime now) const { return CurrentReleaseState(now) == eTimedReleaseState::Mystery; }
    bool IsNotAvailable(DateTime now) const {
        return CurrentReleaseState(now) == eTimedReleaseState::NotAvailable;
    }

    TimeSpan AvailableInTimeSpan() const;    // by the server's clock; negative once it is available
    std::string AvailableInString() const;   // the countdown; empty once it is available

    std::vector<std::string> ErrorCheck() const override;

private:
    DateTime mysteryDate, lockedDate, availableDate;
};
