/*
 * Indexes the arenas by tier number and answers questions about tiers from that index. OnEnabled
 * fills it, so a lookup before then finds no tier.
 */
#include "definitions/ArenaDataFile.hpp"
#include "content/KivLoc.hpp"
#include "core/Formatted.hpp"
#include "core/ListExtensions.hpp"
#include "core/StringExtensions.hpp"
#include "engine/core/Record.hpp"
#include <stdexcept>

KV_RECORD(ArenaDataFile, void, winLimitRefreshHours, winLimit, arenas)

void ArenaDataFile::OnEnabled() {
    RebuildDefs();
    for (const auto& arena : arenas) {
        // try_emplace keeps the earlier arena and reports false for a repeated tier, which stops
        // the loading here.
        if (!byTierNumber.try_emplace(arena->tierNumber, arena).second)
            throw std::runtime_error(Formatted("Two arenas have tier {0}", arena->tierNumber));
        arena->SetReleaseTimes();
    }
}

Ptr<ArenaDef> ArenaDataFile::GetArenaForTierNumber(int tierNumber) const {
    return ValueOrDefault(byTierNumber, tierNumber);
}

bool ArenaDataFile::IsMaxArena(int tierNumber, DateTime now) const {
    // A gap ends the road: with tiers 1, 2 and 4, tier 2 is the highest.
    const auto next = GetArenaForTierNumber(tierNumber + 1);
    return !next || !next->enabled || !next->IsAvailable(now);
}

std::string ArenaDataFile::TextWithArena(const char* token, int tierNumber) const {
    // For an unknown tier the number is still filled in and the name becomes empty.
    const auto arena = GetArenaForTierNumber(tierNumber);
    return Replaced(TextWith(token, "{TIER}", std::to_string(tierNumber)), "{ARENANAME}",
                    arena ? arena->Name() : "");
}
