#include "definitions/ArenaDataFile.hpp"
#include "core/Formatted.hpp"
#include "engine/core/Record.hpp"
#include <stdexcept>

KV_RECORD(ArenaDataFile, void, winLimitRefreshHours, winLimit, arenas)

void ArenaDataFile::OnEnabled() {
    RebuildDefs();
    for (const auto& arena : arenas) {
        if (!byTierNumber.try_emplace(arena->tierNumber, arena).second)
            throw std::runtime_error(Formatted("Two arenas have tier {0}", arena->tierNumber));
        arena->SetReleaseTimes();
    }
}

Ptr<ArenaDef> ArenaDataFile::GetArenaForTierNumber(int tierNumber, bool* maxArena) const {
    const auto at = [&](int tier) {
        const auto found = byTierNumber.find(tier);
        return found == byTierNumber.end() ? nullptr : found->second;
    };
    if (maxArena) {
        const auto next = at(tierNumber + 1);
        *maxArena = !next || !next->enabled || !next->IsAvailable();
    }
    return at(tierNumber);
}
